/*
 * Gives each frame test a running engine in a fresh folder, collects the log, and stops the engine
 * afterwards. Frames pass when a test calls Step. Assets come from memory: Provide puts one into
 * the manager's cache under the path by which it will be asked for. UseTables turns short lines
 * into JSON, hands that to ProvideTables and then has the tables loaded.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <sstream>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "engine/json.h"
#include "engine/names.h"
#include "engine/scenes.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/tables/excel_data_helper.h"
#include "tests/support/fresh_folder.h"

// The engine without content; a test hands over the assets it needs.
class FrameTest : public testing::Test {
 protected:
  using AssetManager = Pellmora::Asset::AssetManager;

  FrameTest() {
    engine::Engine::Start({folder_ + "/streaming", folder_ + "/persistent", folder_ + "/data", folder_ + "/temporary"});
    GameConfigs::LoadAssetMode = AssetLoadMode::LocalAssetBundler;
    AssetManager::Instance().InitMode(AssetLoadMode::LocalAssetBundler, -1, 0);
    engine::SetLogSink([this](engine::LogLevel, std::string_view text) { log.emplace_back(text); });
  }
  ~FrameTest() override {
    // The sink refers to this fixture, so it is taken away before the log it writes to is
    // destroyed.
    engine::SetLogSink({});
    engine::Engine::Stop();
  }

  static void Step(float seconds, float frame = 0.05f) {
    // Half a frame of slack absorbs rounding: 0.1 seconds in frames of 0.05 make two frames, even
    // if the subtraction leaves a tiny rest. Half a frame or less makes none.
    for (float left = seconds; left > frame / 2; left -= frame) engine::Engine::Frame(frame);
  }
  template <class T>
  static Asset<T> Provide(const std::string& path, std::shared_ptr<T> asset) {
    AssetManager::Instance().pushCache(path, Asset<T>(asset));
    return asset;
  }
  // JSON as in the packed table asset.
  static void ProvideTables(const std::string& json) {
    const std::string path = GameConfigs::GetExcelPath("ExcelAsset");
    // Removes what an earlier call left under this path, so a test can replace its tables.
    AssetManager::Instance().UnloadBundle(path);
    Provide(path, std::make_shared<engine::TextAsset>("ExcelAsset", json));
  }
  // "SceneArea 201 area_id=bar earnTime=08_00": table, row id, cells without blanks.
  static void UseTables(const std::vector<std::string>& rows) {
    std::map<std::string, engine::Json> tables;
    for (const std::string& line : rows) {
      std::istringstream words(line);
      std::string table, id, cell;
      words >> table >> id;
      // Keys and values run in parallel and both begin with the id. The example line above gets
      // the keys id, area_id and earnTime with the values 201, bar and 08_00.
      engine::Json row{{"id", id}, {"keys", {"id"}}, {"values", {id}}};
      while (words >> cell) {
        // The first equals sign divides the cell, so the value may contain more of them. A cell
        // without one would become both key and value.
        const size_t equals = cell.find('=');
        row["keys"].push_back(cell.substr(0, equals));
        row["values"].push_back(cell.substr(equals + 1));
      }
      tables[table].push_back(row);
    }
    // Starts as an array, so that an empty list of rows is written as [] and not as null.
    engine::Json all = engine::Json::array();
    for (const auto& [name, list] : tables) all.push_back({{"filename", name}, {"rows", list}});
    ProvideTables(all.dump());
    ExcelDataHelper::Instance().LoadExcelAsset();
  }
  static void ChangeScene(const std::string& name) {
    const Asset<Template> tree = std::make_shared<Template>(engine::NewTemplateObject(name));
    const Asset<engine::SceneAsset> scene = std::make_shared<engine::SceneAsset>(name, tree);
    // Load gets nothing but the name, so the scene must be shared under it beforehand.
    engine::ShareAsset(scene);
    engine::Scenes::Load(name);
    Step(0.1f);
  }
  // Lines written since the last call.
  std::vector<std::string> TakeLog() { return std::exchange(log, {}); }

  std::vector<std::string> log;

 private:
  std::string folder_ = FreshFolder();
};
