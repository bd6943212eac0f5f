/*
 * Joins window, scene, widgets and sound behind one class and sets the order of a frame. Draw
 * paints unless the window is away, then shows the window and gives the same answer to the sounds.
 * SavePicture paints in any case and does not show the result.
 */
#include "display/display.h"

#include <optional>

#include "display/interface.h"
#include "display/scene.h"
#include "display/sounds.h"
#include "display/window.h"

namespace display {

struct Display::Parts {
  explicit Parts(const Settings& settings)
      : window(settings.title, settings.width, settings.height, settings.hidden), scene(stock, settings.hidden) {
    if (!settings.hidden) sounds.emplace();
  }
  Window window;
  // Scene and interface are built with the stock, so it has to be declared before them and
  // outlives them.
  Stock stock;
  Scene scene;
  Interface interface { stock };
  std::optional<Sounds> sounds;
  int draws = 0;

  // The widgets are gathered first: they tell which render targets are seen.
  void Draw() {
    interface.Gather();
    draws = scene.Draw() + interface.Draw();
  }
};

Display::Display(const Settings& settings) : parts_(std::make_unique<Parts>(settings)) {}
Display::~Display() = default;

void Display::TakeInput() { parts_->window.TakeInput(); }
void Display::Copy(const std::string& text) { Window::Copy(text); }
void Display::Browse(const std::string& address) { Window::Browse(address); }

int Display::DrawCalls() const { return parts_->draws; }

void Display::Paint() {
  parts_->Draw();
  // When the stock made room, everything is gathered and drawn again, once at most; `draws` then
  // counts the second pass alone.
  if (parts_->stock.MadeRoom()) parts_->Draw();
  parts_->stock.EndFrame();
}

void Display::Draw() {
  const bool away = parts_->window.Away();
  if (!away) Paint();
  parts_->window.Show();
  if (parts_->sounds) parts_->sounds->Play(away);
}

void Display::SavePicture(const std::string& file) {
  Paint();
  parts_->window.SavePicture(file);
}

}  // namespace display
