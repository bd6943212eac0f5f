/*
 * Saves a map layout through the FileSystemManager singleton and loads it back, then loads a
 * hand-written text with gaps. Tests run in a fresh working directory, so the relative paths used
 * for writing and reading meet there. Layouts are compared by their JSON form.
 */
#include "world/layout/file_system_manager.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/files.h"
#include "tests/support/fresh_folder.h"

namespace {

class Records : public testing::Test {
 protected:
  Records() { std::filesystem::current_path(FreshFolder()); }
  ~Records() override { std::filesystem::current_path("/"); }
};

using FileType = FileSystemManager::FileType;

}  // namespace

TEST_F(Records, ALayoutComesBackFromItsFile) {
  FileSystemManager& files = FileSystemManager::GetInstance();
  MapInfo map;
  map.MapMeshLength = "60";
  RegionSaveInfo& region = map.SaveRegionInfo.emplace_back();
  // The name mixes Chinese, markup characters and U+1F3B2, which takes two units in UTF-16.
  region.RegionName = "酒吧 <&\"> \U0001F3B2";
  region.Look = true;
  region.AreaMeshData = {{1, -2, 3, " a "}, {}};
  region.MapItemData.emplace_back().StartPosition = "1.25,0,-3";
  const engine::Json before = map;

  EXPECT_TRUE(files.SerializeObjectToJson(map, "Map7"));

  // FF FE is the byte order mark of little-endian UTF-16; the brace has to follow it directly.
  EXPECT_TRUE(engine::ReadFile("Assets/Resources/Stage/Map7.json")->starts_with("\xff\xfe{"));
  EXPECT_EQ(engine::Json(files.DecodeStreamToObject<MapInfo>(FileSystemManager::GetPath(FileType::FILE_JSON, "Map7"))),
            before);
  EXPECT_THROW(files.DecodeStreamToObject<MapInfo>("missing.json"), std::system_error);
}

TEST_F(Records, WhatATextLeavesOutKeepsItsDefault) {
  // RegionName is null and Look is absent; both end up with their defaults.
  engine::ReplaceFile("texts/a.json",
                      R"({"SaveRegionInfo":[{"RegionName":null,"MapItemData":[{"ModelType":7,"RelationID":null}]}]})");
  const MapInfo map = FileSystemManager::GetInstance().DecodeStreamToObject<MapInfo>("texts/a.json");
  EXPECT_EQ(map.SaveRegionInfo.at(0).RegionName, "");
  EXPECT_FALSE(map.SaveRegionInfo[0].Look);
  EXPECT_EQ(map.SaveRegionInfo[0].MapItemData.at(0).ModelType, 7);
}
