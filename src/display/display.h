#pragma once

#include <memory>
#include <string>

namespace display {

// Shows and plays what the engine holds, and feeds it what the player does. The game knows nothing of it.
//   Display display({"Resort", 540, 960});
//   while (Engine::Running()) { display.TakeInput(); Engine::Frame(seconds); display.Draw(); }
class Display {
 public:
  struct Settings {
    std::string title;
    int width, height;    // of the window, in pixels; 0: what suits the screen
    bool hidden = false;  // without screen and sound, for pictures
  };
  explicit Display(const Settings& settings);  // throws std::runtime_error with one clear line
  ~Display();

  void TakeInput();
  void Draw();
  void SavePicture(const std::string& file);       // of the present state, as PNG
  static void Copy(const std::string& text);       // into the clipboard
  static void Browse(const std::string& address);  // in the browser; the address is one argument, never a command
  int DrawCalls() const;                           // of the last picture

 private:
  struct Parts;
  void Paint();
  std::unique_ptr<Parts> parts_;
};

}  // namespace display
