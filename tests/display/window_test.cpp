/*
 * Feeds made-up SDL events through the display and checks what the engine's input reports, then
 * checks how engine sounds reach SDL_mixer. For input, Happen queues an event, lets the display
 * take it and opens an input frame; the test reads the state and closes the frame before the next
 * event. For sound, the engine decides what plays, and Sounds::Play brings the mixer's channels in
 * line with it.
 */
#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include "display/sounds.h"
#include "engine/input/input.h"
#include "engine/sound/audio.h"
#include "tests/display/picture.h"

using engine::Input;
using engine::Key;
using engine::Vec2;

namespace {

class WindowTest : public PictureTest {
 protected:
  static SDL_Event Event(Uint32 type) {
    SDL_Event event{};
    event.type = type;
    return event;
  }
  // Leaves the input frame open, so that the caller can read what was pressed or typed in it.
  // EndInputFrame must come before the next call.
  void Happen(SDL_Event event) {
    SDL_PushEvent(&event);
    display_.TakeInput();
    engine::BeginInputFrame();
  }
};

}  // namespace

TEST_F(WindowTest, TellsTheEngineWhatThePlayerDoes) {
  SDL_Event press = Event(SDL_MOUSEBUTTONDOWN);
  press.button.button = SDL_BUTTON_RIGHT;
  press.button.x = 20;
  press.button.y = 30;
  Happen(press);
  EXPECT_TRUE(Input::PointerDown(1));
  // SDL counts y from the top, the engine from the bottom.
  EXPECT_EQ(Input::PointerPosition(), Vec2(20, kHeight - 30));
  engine::EndInputFrame();

  SDL_Event wheel = Event(SDL_MOUSEWHEEL);
  wheel.wheel.preciseY = -2;
  Happen(wheel);
  EXPECT_EQ(Input::Wheel(), -2);
  engine::EndInputFrame();

  SDL_Event finger = Event(SDL_FINGERDOWN);
  finger.tfinger.fingerId = 7;
  // SDL gives finger positions as fractions of the window, so 0.25 from the top becomes 0.75 of
  // the height from the bottom.
  finger.tfinger.x = 0.5f;
  finger.tfinger.y = 0.25f;
  Happen(finger);
  ASSERT_EQ(Input::TouchCount(), 1);
  EXPECT_EQ(Input::GetTouch(0).position, Vec2(kWidth * 0.5f, kHeight * 0.75f));
  engine::EndInputFrame();

  struct Case {
    SDL_Scancode code;
    Key key;
  };
  // Takes both ends of the letters and digits. SDL's scancodes put 0 after 9, so digits cannot be
  // mapped by a plain offset from 0.
  for (const Case& c : {Case{SDL_SCANCODE_A, Key::A},
                        {SDL_SCANCODE_Z, Key::Z},
                        {SDL_SCANCODE_0, Key::Digit0},
                        {SDL_SCANCODE_9, Key::Digit9},
                        {SDL_SCANCODE_F12, Key::F12},
                        {SDL_SCANCODE_KP_ENTER, Key::Enter},
                        {SDL_SCANCODE_LEFT, Key::Left}}) {
    SDL_Event key = Event(SDL_KEYDOWN);
    key.key.keysym.scancode = c.code;
    Happen(key);
    EXPECT_TRUE(Input::KeyDown(c.key)) << SDL_GetScancodeName(c.code);
    engine::EndInputFrame();
  }

  SDL_Event text = Event(SDL_TEXTINPUT);
  SDL_strlcpy(text.text.text, "赌", sizeof text.text.text);
  Happen(text);
  EXPECT_EQ(Input::Typed(), "赌");

  Happen(Event(SDL_QUIT));
  EXPECT_FALSE(engine::Engine::Running());
}

TEST(Sounds, PlayWhatTheListenerHears) {
  // SDL reads the driver's name when audio is opened, so it has to be set before Sounds is made.
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  engine::Engine::Start({});
  display::Sounds sounds;
  const auto source = engine::NewObject("Source")->Add<engine::AudioSource>();
  const auto clip = [](int samples) {
    return std::make_shared<engine::AudioClip>("clip", std::vector<int16_t>(static_cast<size_t>(samples), 1000));
  };
  source->SetClip(clip(engine::AudioClip::kRate));
  source->SetLoop(true);
  source->SetVolume(0.5f);
  source->Play();
  engine::Audio::PlayAt(clip(engine::AudioClip::kRate / 2), {});
  // A clip without samples must not take up a channel, which leaves two of the three sounds.
  engine::Audio::PlayAt(clip(0), {});
  sounds.Play();
  EXPECT_EQ(Mix_Playing(-1), 2);
  // A volume of -1 only asks. The looping source has channel 0 at half volume.
  EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME / 2);
  // The mixer fades in real time, which engine frames do not advance, so this waits and calls Play
  // a second time before counting.
  const auto later = [&] {
    for (int round = 0; round < 2; ++round) {
      sounds.Play();
      SDL_Delay(200);  // while they fade
    }
    return Mix_Playing(-1);
  };
  // After 0.6 seconds the half-second clip is over for the engine, while the looping one goes on.
  engine::Engine::Frame(0.6f);
  EXPECT_EQ(later(), 1);
  source->Stop();
  EXPECT_EQ(later(), 0);
  const auto wages = clip(engine::AudioClip::kRate);
  // Ten starts of the same clip in one round share a single channel instead of using up ten.
  for (int area = 0; area < 10; ++area) engine::Audio::PlayAt(wages, {});
  sounds.Play();
  EXPECT_EQ(Mix_Playing(-1), 1) << "ten times as loud";
}

TEST(Sounds, AreSilentWithoutADevice) {
  // No driver has this name, so audio cannot be opened. The engine's own record of what is playing
  // must not depend on that.
  SDL_setenv("SDL_AUDIODRIVER", "none of these", 1);
  engine::Engine::Start({});
  const auto source = engine::NewObject("Source")->Add<engine::AudioSource>();
  source->SetClip(std::make_shared<engine::AudioClip>("clip", std::vector<int16_t>(100, 1000)));
  source->Play();
  display::Sounds sounds;
  sounds.Play();
  EXPECT_TRUE(source->Playing());
}
