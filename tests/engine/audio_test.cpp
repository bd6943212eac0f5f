/*
 * Checks which voices the engine's audio holds while time passes, without sending sound to a
 * device. Each test starts the engine with one source on an object, and Run advances it in frames
 * of a tenth of a second. Audio::Voices then tells what is playing, how loud and from which side.
 */
#include "engine/sound/audio.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/world.h"

namespace engine {
namespace {

Asset<AudioClip> Clip(float seconds) {
  return std::make_shared<AudioClip>("clip", std::vector<int16_t>(static_cast<size_t>(seconds * AudioClip::kRate)));
}

class AudioTest : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Start({});
    object = NewObject("speaker");
    source = object->Add<AudioSource>();
  }
  // Half is added before the cast because the product may fall just short of a whole number, which
  // would lose a frame.
  static void Run(float seconds) {
    for (int frame = 0; frame < static_cast<int>(seconds * 10 + 0.5f); ++frame) Engine::Frame(0.1f);
  }
  Ref<Object> object;
  Ref<AudioSource> source;
};

TEST_F(AudioTest, EndsAfterTheClipUnlessItLoops) {
  source->Play();
  EXPECT_FALSE(source->Playing()) << "no clip";
  source->SetClip(Clip(1));
  source->Play();
  Run(0.5f);
  EXPECT_TRUE(source->Playing());
  ASSERT_EQ(Audio::Voices().size(), 1u);
  // Starting again gives the voice a new number, which tells a restart from a sound that simply
  // goes on.
  const uint64_t first = Audio::Voices()[0].number;
  source->Play();
  EXPECT_NE(Audio::Voices()[0].number, first);
  // 1.1 seconds have passed since the first start but only 0.6 since the second, so the one-second
  // clip still plays.
  Run(0.6f);
  EXPECT_TRUE(source->Playing()) << "from the start again";
  Run(0.5f);
  EXPECT_FALSE(source->Playing());

  source->SetLoop(true);
  source->Play();
  Run(100);
  EXPECT_TRUE(source->Playing());
  object->SetActive(false);
  EXPECT_FALSE(source->Playing());
  source->Play();
  EXPECT_TRUE(Audio::Voices().empty()) << "hidden";
}

TEST_F(AudioTest, VolumeFollowsThePlaceAndTheListener) {
  Ref<Object> ears = NewObject("ears");
  ears->Add<AudioListener>();
  ears->SetPosition({10, 0, 0});
  object->SetPosition({15, 0, 0});
  source->SetClip(Clip(1));
  source->SetDistance(20);
  source->SetVolume(0.8f);
  source->Play();
  Audio::SetVolume(0.5f);
  struct Case {
    const char* name;
    float spatial;
    bool ignores;
    float volume, pan;
  };
  // Everywhere: 0.8 * 0.5 = 0.4. By its place: the source is 5 metres away of 20, which leaves
  // 0.75, so 0.4 * 0.75 = 0.3, and it lies to the right. Music skips the listener's 0.5 and stays
  // at 0.8.
  for (const Case& c :
       {Case{"everywhere", 0, false, 0.4f, 0}, {"by its place", 1, false, 0.3f, 1}, {"music", 0, true, 0.8f, 0}}) {
    SCOPED_TRACE(c.name);
    source->SetSpatial(c.spatial);
    source->SetIgnoreListenerVolume(c.ignores);
    const Voice voice = Audio::Voices().at(0);
    EXPECT_NEAR(voice.volume, c.volume, 1e-5f);
    EXPECT_NEAR(voice.pan, c.pan, 1e-5f);
  }
}

TEST_F(AudioTest, OneShotsInTheWorldLeaveNothingBehind) {
  const size_t roots = Roots().size();
  Audio::PlayAt(Clip(0.3f), {1, 2, 3});
  // Without a clip no voice starts, so the count below stays at one.
  Audio::PlayAt(nullptr, {1, 2, 3});
  EXPECT_EQ(Audio::Voices().size(), 1u);
  Run(0.5f);
  EXPECT_TRUE(Audio::Voices().empty());
  EXPECT_EQ(Roots().size(), roots);
}

}  // namespace
}  // namespace engine
