/*
 * Turns short recipes into samples and measures them: pitch by counting upward passes through
 * zero, time by the number of samples, loudness by the highest one. There are 22050 samples to a
 * second, so the count over that many is the pitch in hertz. The last test feeds wrong recipes and
 * compares the whole message.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "tools/pack/sound_recipe.h"

namespace pack {
namespace {

std::vector<int16_t> Make(const std::string& recipe) { return MakeSound({"s.sound", recipe}); }

// How often the wave passes zero upwards, which is its pitch when it is a plain one.
int Rounds(const std::vector<int16_t>& samples, size_t from, size_t to) {
  int rounds = 0;
  // A sample of exactly zero counts as the upper side: -3, 0, 5 is one passage. Silence gives
  // none.
  for (size_t i = from + 1; i < to; ++i) rounds += samples[i - 1] < 0 && samples[i] >= 0;
  return rounds;
}

TEST(Sound, PlaysNotesInTimeAndTune) {
  const auto tune = Make("tempo 60\nvoice a sine sustain 1 release 0.01\na A4 A5 -:0.5 440>880:1  # up\n");
  // At tempo 60 a beat is a second: 1 + 1 + 0.5 + 1 makes 3.5, and the tolerance covers the
  // release of 0.01 seconds, about 220 samples.
  EXPECT_NEAR(tune.size(), 3.5 * 22050, 300);
  EXPECT_NEAR(Rounds(tune, 0, 22050), 440, 3);
  EXPECT_NEAR(Rounds(tune, 22050, 44100), 880, 3);
  EXPECT_EQ(Rounds(tune, 45000, 55000), 0);
  // A slide in equal musical steps from 440 to 880 averages 440 / ln 2, about 635. An even rise in
  // hertz would give 660.
  EXPECT_NEAR(Rounds(tune, 55125, 77175), 635, 8);
}

TEST(Sound, PluckedStringsAreInTuneAndPhrasesAreSpeltOut) {
  const auto tune = Make("phrase up A3 A4\nvoice a string decay 0.9 low 300\na =up\n");
  // Half a second of A3 at 220 hertz has 110 rounds. Each window starts 5000 samples into its
  // note, past the pluck.
  EXPECT_NEAR(Rounds(tune, 5000, 16025), 110, 1);
  EXPECT_NEAR(Rounds(tune, 27050, 38075), 220, 1);
}

TEST(Sound, ALoopKeepsItsLengthAndItsEnd) {
  // The note starts at 0.9 seconds and rings on past the length of 1. Without loop the rest is cut
  // off; with it the rest is laid over the beginning, where 10000 samples of A4 hold about 199
  // rounds.
  const std::string notes = "voice a sine decay 2\na at 0.9 A4\n";
  const auto cut = Make("length 1\n" + notes), loop = Make("length 1\nloop\n" + notes);
  EXPECT_EQ(cut.size(), 22050u);
  EXPECT_EQ(loop.size(), 22050u);
  EXPECT_EQ(Rounds(cut, 0, 10000), 0);
  EXPECT_GT(Rounds(loop, 0, 10000), 150);
}

TEST(Sound, LoudOnesAreTurnedDownWithoutBeingCut) {
  const auto loud = Make("voice a sine volume 5 sustain 1\na (A4 A4 A4)\n");
  int most = 0, flat = 0;
  for (int sample : loud) most = std::max(most, std::abs(sample));
  // Cutting the wave would leave long runs at the highest value; turning it down leaves few
  // samples there.
  for (int sample : loud) flat += std::abs(sample) == most;
  EXPECT_NEAR(most, 0.89 * 32767, 40);
  EXPECT_LT(flat, 200);
}

TEST(Sound, TellsMistakesWithTheirLine) {
  struct Case {
    const char* recipe;
    const char* message;
  };
  for (const Case& c : {
           Case{"", "s.sound:1: no notes"},
           Case{"voice a sin\na A4", "s.sound:1: 'sin' is no wave\ns.sound:2: no voice is called 'a'"},
           Case{"voice a sine loudness 3\n", "s.sound:1: a voice has no 'loudness'"},
           Case{"voice a sine decay -1\n", "s.sound:1: '-1' is not from 0 to 20"},
           Case{"voice a sine\na (A4 C5", "s.sound:2: the line ends too early"},
           Case{"voice a sine\na =up", "s.sound:2: no phrase is called 'up'"},
           Case{"voice a sine\na A4\na x9999 A4:1", "s.sound:3: longer than three minutes"},
       }) {
    SCOPED_TRACE(c.recipe);
    try {
      Make(c.recipe);
      ADD_FAILURE() << "no mistake found";
    } catch (const engine::ContentError& error) {
      EXPECT_STREQ(error.what(), c.message);
    }
  }
}

}  // namespace
}  // namespace pack
