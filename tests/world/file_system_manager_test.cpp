#include "world/layout/file_system_manager.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/assets/files.h"

namespace {

class Records : public testing::Test {
 protected:
  Records() {
    std::filesystem::create_directories(folder_);
    std::filesystem::current_path(folder_);
  }
  ~Records() override {
    std::filesystem::current_path("/");
    std::filesystem::remove_all(folder_);
  }

 private:
  std::string folder_ = testing::TempDir() + "records_" + std::to_string(::getpid());
};

using FileType = FileSystemManager::FileType;

}  // namespace

TEST_F(Records, ALayoutComesBackFromEveryKindOfFile) {
  FileSystemManager& files = FileSystemManager::GetInstance();
  MapInfo map;
  map.MapMeshLength = "60";
  RegionSaveInfo& region = map.SaveRegionInfo.emplace_back();
  region.RegionName = "酒吧 <&\"> \U0001F3B2";
  region.Look = true;
  region.AreaMeshData = {{1, -2, 3, " a "}, {}};
  region.MapItemData.emplace_back().StartPosition = "1.25,0,-3";
  const engine::Json before = map;

  EXPECT_TRUE(files.SerializeObjectToJson(map, "Map7"));
  files.SaveConfig(map, FileType::FILE_XML, "Map7");
  files.SaveConfig(map, FileType::FILE_BINARY, "Map7");
  files.SaveConfig(map, FileType::FILE_STREAM, "Map7");

  EXPECT_TRUE(engine::ReadFile("Assets/Resources/Stage/Map7.json")->starts_with("\xff\xfe{"));
  const auto path = [](FileType type) { return FileSystemManager::GetPath(type, "Map7"); };
  EXPECT_EQ(engine::Json(files.DecodeStreamToObject<MapInfo>(path(FileType::FILE_JSON))), before);
  EXPECT_EQ(engine::Json(files.DeserializeXMLToObject<MapInfo>(path(FileType::FILE_XML))), before);
  EXPECT_EQ(engine::Json(files.DeserializeBinaryToObject<MapInfo>(path(FileType::FILE_BINARY))), before);
  EXPECT_FALSE(std::filesystem::exists(path(FileType::FILE_STREAM)));
  EXPECT_THROW(files.DecodeStreamToObject<MapInfo>("missing.json"), std::system_error);
}

TEST_F(Records, WhatATextLeavesOutKeepsItsDefault) {
  engine::ReplaceFile("texts/a.json",
                      R"({"SaveRegionInfo":[{"RegionName":null,"MapItemData":[{"ModelType":7,"RelationID":null}]}]})");
  const MapInfo map = FileSystemManager::GetInstance().DecodeStreamToObject<MapInfo>("texts/a.json");
  EXPECT_EQ(map.SaveRegionInfo.at(0).RegionName, "");
  EXPECT_FALSE(map.SaveRegionInfo[0].Look);
  EXPECT_EQ(map.SaveRegionInfo[0].MapItemData.at(0).ModelType, 7);
}
