/*
 * Declares the loader that fills a static clip table, together with the sheet and column names it
 * reads; Init fills the table and OnDispose empties it.
 */
#pragma once

#include <map>
#include <string>

#include "frame/sound/audio_clip_infos.h"

// Loads the sounds of the characters, once for each map scene.
class AudioLoad {
 public:
  static constexpr const char* File_Name = "ClipsInfos";
  struct Property {
    static constexpr const char* id = "id";
    static constexpr const char* name = "audio_name";
    static constexpr const char* age = "age";
    static constexpr const char* sex = "sex";
    static constexpr const char* loop = "play_fun";
  };

  static void Init();
  static std::string GetValue(const std::string& prop, const std::string& id);
  // Only the entries go: the map itself stays, so the pointer AudioPlay holds remains valid.
  static void OnDispose() { clipInfoList.clear(); }

  static std::map<std::string, AudioClipInfos> clipInfoList;  // by audio name

 private:
  static void Load(const std::string& name);
};
