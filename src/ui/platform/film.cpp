#include "ui/platform/film.h"

#include <utility>

#include "engine/clock.h"
#include "frame/sound/audio_mannager.h"
#include "ui/offers.h"
#include "ui/page.h"

namespace {

constexpr float kSeconds = 3;

}  // namespace

// What stands for a film, as a desktop has none to show.
class Film final : public Page {
 public:
  static inline Ref<Film> running;
  std::function<void(bool)> then;

  void OnStart() override {
    silence_ = std::make_unique<Silence>();
    LiveFill("progress", [this] { return passed_ / kSeconds; });
    Click("closeBtn", [this] { End(false); });
  }
  void OnFrame() override {
    passed_ += engine::Time::UnscaledDelta();
    if (passed_ >= kSeconds) End(true);
  }
  void OnDestroy() override { End(false); }

 private:
  // What the player had set comes back, whatever it was.
  struct Silence {
    // The members below are initialised before this body runs, so they hold the volumes from
    // before the muting.
    Silence() {
      AudioMannager::SetMusicVolume(0);
      AudioMannager::SetSFXVolume(0);
    }
    ~Silence() {
      AudioMannager::SetMusicVolume(music);
      AudioMannager::SetSFXVolume(sounds);
    }
    float music = AudioMannager::GetMusicVolume(), sounds = AudioMannager::GetSFXVolume();
  };

  void End(bool watched) {
    // Taking the callback out makes each later End return at once, including the one from
    // OnDestroy that follows the Destroy below.
    const auto call = std::exchange(then, nullptr);
    if (!call) return;
    // The sound is back before the callback runs, so a reward can be heard.
    silence_.reset();
    Destroy(object());
    call(watched);
  }

  float passed_ = 0;
  std::unique_ptr<Silence> silence_;
};
ENGINE_COMPONENT(Film);

bool ShowFilm(std::function<void(bool watched)> then) {
  const Ref<Object> film = Page::Put("Film", Find("Canvas"));
  if (!film) return false;
  Film::running = film->Get<Film>();
  Film::running->then = std::move(then);
  return true;
}

bool FilmRuns() { return static_cast<bool>(Film::running); }
