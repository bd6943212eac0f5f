/*
 * Plays clips by name from the table AudioLoad fills. Both play methods go through Find, which
 * gives null before Init and for empty or unknown names.
 */
#include "frame/sound/audio_play.h"

#include "engine/sound/audio.h"
#include "frame/sound/audio_load.h"

std::map<std::string, AudioClipInfos>* AudioPlay::clipInfos = nullptr;

// Keeps the map's address, not a copy, so clips that finish loading later are seen here too.
void AudioPlay::Init() { clipInfos = &AudioLoad::clipInfoList; }

const AudioClipInfos* AudioPlay::Find(const std::string& clipName) {
  if (clipName.empty() || !clipInfos) return nullptr;
  const auto found = clipInfos->find(clipName);
  return found == clipInfos->end() ? nullptr : &found->second;
}

void AudioPlay::PlayAudio(engine::Ref<engine::AudioSource> source, const std::string& clipName) {
  const AudioClipInfos* info = Find(clipName);
  if (!info || !source) return;
  source->Stop();
  source->SetClip(info->audioClip);
  // A '1' anywhere in the text means looping: "1" and "10" loop, "0" and the empty text do not.
  source->SetLoop(info->loop.find('1') != std::string::npos);
  source->Play();
}

void AudioPlay::StopAudio(engine::Ref<engine::AudioSource> source) {
  if (source) source->Stop();
}

void AudioPlay::PlayAudioOneShot(const std::string& clipName, engine::Vec3 position) {
  if (const AudioClipInfos* info = Find(clipName)) engine::Audio::PlayAt(info->audioClip, position);
}
