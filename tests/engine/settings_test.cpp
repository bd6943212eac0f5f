/*
 * Checks how settings survive restarts, damaged files, unreadable paths and failed writes. Each
 * test works in a folder of its own; Restart starts the engine again on the same folder, so what
 * is read afterwards has come from the disk. The fixture counts logged errors, which lets a test
 * tell a reported problem from a silent one.
 */
#include "engine/assets/settings.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/engine.h"
#include "engine/log.h"
#include "tests/support/fresh_folder.h"

namespace engine {
namespace {

class SettingsTest : public testing::Test {
 protected:
  void SetUp() override {
    // The sink holds a pointer to this fixture, so TearDown has to remove it before the fixture is
    // gone.
    SetLogSink([this](LogLevel level, std::string_view) { errors += level == LogLevel::Error; });
    Restart();
  }
  void TearDown() override { SetLogSink({}); }
  void Restart() { Engine::Start({.streaming = "", .persistent = folder, .data = "", .temporary = ""}); }
  static std::string Read(const std::string& path) {
    std::ifstream in(path);
    return {std::istreambuf_iterator<char>(in), {}};
  }
  // The stream is a temporary, closed at the end of the statement, so the text is on disk before a
  // Restart.
  void Write(const std::string& text) const { std::ofstream(file) << text; }

  // file is built from folder, so folder must be declared first.
  const std::string folder = FreshFolder(), file = folder + "/settings.json";
  int errors = 0;
};

TEST_F(SettingsTest, KeepsValuesOfEachKindBetweenRuns) {
  EXPECT_EQ(Settings::Int("count", 7), 7);
  Settings::SetInt("count", -3);
  // A line break, quotes and characters of several bytes all need to come back unchanged.
  Settings::SetText("name", "名字\n\"x\"");
  Settings::SetText("gone", "");
  EXPECT_FALSE(std::filesystem::exists(file)) << "gathered until the end of the frame";
  Engine::Frame(0.1f);
  struct stat info {};
  ASSERT_EQ(stat(file.c_str(), &info), 0);
  EXPECT_EQ(info.st_mode & 0777, 0600u);
  // No frame and no Save follow, so Stop has to write this change.
  Settings::Delete("gone");
  Engine::Stop();

  Restart();
  EXPECT_EQ(Settings::Int("count"), -3);
  EXPECT_EQ(Settings::Text("name"), "名字\n\"x\"");
  EXPECT_FALSE(Settings::Has("gone"));
  // A value of another kind gives the fallback and isn't reported as an error.
  EXPECT_EQ(Settings::Text("count", "none"), "none") << "another kind";
  EXPECT_EQ(Settings::Int("name", 5), 5);
  EXPECT_EQ(errors, 0);
}

TEST_F(SettingsTest, SetsADamagedFileAside) {
  // The first text is cut off in the middle, the second is valid JSON but not an object.
  const std::string damaged[] = {R"({"name": "secret)", "[1, 2]"};
  for (const std::string& text : damaged) {
    Write(text);
    Restart();
    EXPECT_FALSE(Settings::Has("name"));
    Settings::SetInt("fresh", 1);
    Settings::Save();
  }
  EXPECT_EQ(Read(file + ".broken"), damaged[0]);
  // The second damaged file gets a name of its own, so the first one isn't overwritten.
  EXPECT_EQ(Read(file + ".broken2"), damaged[1]);
  EXPECT_EQ(errors, 2);
  Restart();
  EXPECT_EQ(Settings::Int("fresh"), 1);
}

TEST_F(SettingsTest, WhatCantBeReadNowIsNotDamaged) {
  // A folder in the file's place makes reading fail without saying anything about the contents.
  // Neither the start nor a later Save may move or replace it.
  std::filesystem::create_directory(file);
  EXPECT_THROW(Restart(), std::system_error);
  Settings::SetInt("fresh", 1);
  Settings::Save();
  EXPECT_TRUE(std::filesystem::is_directory(file));
  EXPECT_EQ(errors, 0);
}

TEST_F(SettingsTest, AFullDiskLosesNothing) {
  Settings::SetText("old", "kept");
  Settings::Save();
  const std::string before = Read(file);

  // Going over the file size limit raises this signal, which would end the process; ignored, the
  // write just fails.
  signal(SIGXFSZ, SIG_IGN);
  rlimit all{};
  getrlimit(RLIMIT_FSIZE, &all);
  // Only the soft limit is lowered, so it can be raised again afterwards.
  const rlimit few{100, all.rlim_max};
  setrlimit(RLIMIT_FSIZE, &few);
  Settings::SetText("new", std::string(1000, 'x'));
  for (int frame = 0; frame < 10; ++frame) Engine::Frame(0.1f);
  EXPECT_EQ(errors, 1) << "said once, not every frame";
  EXPECT_EQ(Read(file), before);

  setrlimit(RLIMIT_FSIZE, &all);
  // The new value stayed in memory through the failed writes and is saved once there is room.
  Settings::Save();
  Restart();
  EXPECT_EQ(Settings::Text("old"), "kept");
  EXPECT_EQ(Settings::Text("new").size(), 1000u);
}

TEST_F(SettingsTest, ARunThatDiedWhileSavingLeavesTheOldValues) {
  Settings::SetInt("count", 1);
  Settings::Save();
  // A half-written file as left by a save that was cut short. It must not be read at the start,
  // nor be in the way of the next save.
  std::ofstream(file + ".new") << R"({"cou)";
  Restart();
  EXPECT_EQ(Settings::Int("count"), 1);
  Settings::SetInt("count", 2);
  Settings::Save();
  Restart();
  EXPECT_EQ(Settings::Int("count"), 2);
  EXPECT_EQ(errors, 0);
}

}  // namespace
}  // namespace engine
