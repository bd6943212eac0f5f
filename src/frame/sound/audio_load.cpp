/*
 * Fills the shared clip table from the sheet's rows, starts an asynchronous load for each named
 * clip, then gives the table to AudioPlay. Entries hold their texts at once; the clips arrive
 * later through the callback in Load.
 */
#include "frame/sound/audio_load.h"

#include "engine/sound/audio_clip.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/log_util.h"
#include "frame/sound/audio_play.h"
#include "frame/tables/row.h"

std::map<std::string, AudioClipInfos> AudioLoad::clipInfoList;

void AudioLoad::Init() {
  clipInfoList.clear();
  const std::vector<Row> rows = Rows(File_Name);
  if (rows.empty()) return LogUtil::W("pName table null");
  for (const Row& row : rows) {
    AudioClipInfos info;
    info.age = row.Text(Property::age);
    info.sex = row.Text(Property::sex);
    info.loop = row.Text(Property::loop);
    info.clip_name = row.Text(Property::name);
    // Stored before Load because the callback only fills entries it can find. A repeated name
    // replaces the earlier row.
    clipInfoList[info.clip_name] = info;
    Load(info.clip_name);
  }
  AudioPlay::Init();
}

void AudioLoad::Load(const std::string& name) {
  if (name.empty()) return;
  const auto loaded = [](engine::Asset<engine::AudioClip> clip) {
    if (!clip) return LogUtil::W("not load success");
    // Matched by the clip's own name, which must equal the audio_name column. A clip that arrives
    // after OnDispose finds no entry and is not stored.
    if (const auto info = clipInfoList.find(clip->Name()); info != clipInfoList.end()) info->second.audioClip = clip;
  };
  Pellmora::Asset::AssetManager::Instance().LoadAssetAsync<engine::AudioClip>(GameConfigs::GetAudioPath(name), loaded);
}

std::string AudioLoad::GetValue(const std::string& prop, const std::string& id) {
  return Row(File_Name, id).Text(prop);
}
