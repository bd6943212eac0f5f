/*
 * Plays silent clips through the sound classes and reads the outcome from the engine's list of
 * voices, not from the classes themselves. Clips are provided under the path that GameConfigs
 * builds from their name, so code that asks by name finds them. Their length matters, because Step
 * moves time on and a voice ends with its clip unless it loops.
 */
#include <algorithm>

#include "engine/assets/template_reader.h"
#include "engine/sound/audio.h"
#include "frame/sound/audio_load.h"
#include "frame/sound/audio_mannager.h"
#include "frame/sound/audio_play.h"
#include "frame/tables/excel_data_helper.h"
#include "tests/frame/frame_test.h"

namespace {

using engine::Audio;
using engine::AudioClip;
using engine::AudioSource;

class Sound : public FrameTest {
 protected:
  // The samples are all zero; their number, the rate times the seconds, sets how long a voice
  // lasts.
  static Asset<AudioClip> Clip(const std::string& name, int seconds = 10) {
    return Provide(GameConfigs::GetAudioPath(name),
                   std::make_shared<AudioClip>(name, std::vector<int16_t>(AudioClip::kRate * seconds)));
  }
  // Each name is followed by a space, so "wheel " stands for exactly one voice and a second one
  // would show up as "wheel wheel ".
  static std::string Playing() {
    std::string names;
    for (const engine::Voice& voice : Audio::Voices()) names += voice.clip->Name() + " ";
    return names;
  }
  static long Count(const std::string& name) {
    return std::ranges::count_if(Audio::Voices(), [&](const engine::Voice& v) { return v.clip->Name() == name; });
  }
  AudioMannager& sounds = AudioMannager::Instance();
};

}  // namespace

TEST_F(Sound, TheEleventhSoundCutsTheFirst) {
  const auto first = Clip("first"), more = Clip("more"), last = Clip("last");
  sounds._PlaySound(first);
  // Together with the first sound this makes ten voices, the most that sound at once.
  for (int i = 0; i < 9; ++i) sounds._PlaySound(more);
  EXPECT_EQ(Count("first"), 1);
  sounds._PlaySound(last);
  EXPECT_EQ(Count("first"), 0);
  EXPECT_EQ(Count("more"), 9);
  EXPECT_EQ(Count("last"), 1);
}

TEST_F(Sound, AMiniGameSilencesTheMainGame) {
  Clip("ui_button_click");
  const auto wheel = Clip("wheel");
  sounds.PlayLoopSound(wheel, true, true);
  AudioMannager::MiniGameOpen = true;
  // The click is dropped while the flag is set, so the wheel remains the one voice. The same clip
  // is heard below when it is asked for with false, which shows that it was available all along.
  sounds.ButtonClick();
  EXPECT_EQ(Playing(), "wheel ");
  sounds.PlayLoopSound(wheel, false, false);  // what has begun can end
  EXPECT_EQ(Playing(), "");
  sounds.PlaySound("ui_button_click", false);
  EXPECT_EQ(Count("ui_button_click"), 1);
}

TEST_F(Sound, ALoopKeepsItsChannel) {
  // The clip lasts one second and the step three, so a voice that is still there must be looping.
  // The second start adds no second voice.
  const auto wheel = Clip("wheel", 1);
  sounds.PlayLoopSound(wheel, true, true);
  sounds.PlayLoopSound(wheel, true, true);
  Step(3);
  EXPECT_EQ(Playing(), "wheel ");
  sounds.PlayLoopSound(wheel, false, false);
  EXPECT_EQ(Playing(), "");
}

TEST_F(Sound, PiecesOfMusicFollowEachOther) {
  const auto day = Clip("day", 2), night = Clip("night", 3);
  engine::ShareAsset(day);
  engine::ShareAsset(night);
  const auto scene =
      engine::ReadTemplate(R"(<node name="Music"><AudioMannager musicList="day;night"/></node>)", "Music");
  engine::Instantiate(scene->Root());
  for (const char* piece : {"day ", "night ", "day "}) {
    EXPECT_EQ(Playing(), piece);
    // With pieces of 2 and 3 seconds, the checks at 0, 2.6 and 5.2 seconds fall into the first,
    // the second and the first again.
    Step(2.6f);
  }
}

TEST_F(Sound, CharactersPlayTheClipsOfTheTable) {
  // Both rows name a clip, but one is provided below for "bus_sound" alone.
  ProvideTables(R"([{"filename": "ClipsInfos", "rows": [
    {"id": "1", "keys": ["audio_name", "play_fun", "age", "sex"], "values": ["bus_sound", "10", "", ""]},
    {"id": "2", "keys": ["audio_name", "play_fun", "age", "sex"], "values": ["eat", "0", "", ""]}]}])");
  ExcelDataHelper::Instance().LoadExcelAsset();
  Clip("bus_sound", 1);
  AudioLoad::Init();
  Step(0.2f);
  const Ref<AudioSource> bus = engine::NewObject("Bus")->Add<AudioSource>();
  AudioPlay::PlayAudio(bus, "unknown");
  EXPECT_FALSE(bus->Playing());
  AudioPlay::PlayAudio(bus, "bus_sound");
  Step(3);
  EXPECT_TRUE(bus->Playing());  // "10" holds a 1, so it loops
  // Asking for a sound without a clip still ends the loop that was playing on this source.
  AudioPlay::PlayAudio(bus, "eat");
  EXPECT_FALSE(bus->Playing());  // its clip is missing
}
