#include "frame/sound/audio_load.h"

#include "engine/sound/audio_clip.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/log_util.h"
#include "frame/sound/audio_play.h"
#include "frame/tables/excel_data_helper.h"

std::map<std::string, AudioClipInfos> AudioLoad::clipInfoList;

void AudioLoad::Init() {
  clipInfoList.clear();
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  TableData* table = tables.GetTable(File_Name);
  if (!table) return LogUtil::W("pName table null");
  for (const RowData& row : table->rowList) {
    AudioClipInfos info;
    info.age = tables.GetValue(&row, Property::age);
    info.sex = tables.GetValue(&row, Property::sex);
    info.loop = tables.GetValue(&row, Property::loop);
    info.clip_name = tables.GetValue(&row, Property::name);
    clipInfoList[info.clip_name] = info;
    Load(info.clip_name);
  }
  AudioPlay::Init();
}

void AudioLoad::Load(const std::string& name) {
  if (name.empty()) return;
  const auto loaded = [](engine::Asset<engine::AudioClip> clip) {
    if (!clip) return LogUtil::W("not load success");
    if (const auto info = clipInfoList.find(clip->Name()); info != clipInfoList.end()) info->second.audioClip = clip;
  };
  Pellmora::Asset::AssetManager::Instance().LoadAssetAsync<engine::AudioClip>(GameConfigs::GetAudioPath(name), loaded);
}

std::string AudioLoad::GetValue(const std::string& prop, const std::string& id) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  return tables.GetValue(tables.GetRow(File_Name, id), prop);
}
