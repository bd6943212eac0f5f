#pragma once

#include <SDL2/SDL.h>

#include <memory>
#include <string>

namespace display {

// The window with its place to draw, and what the player does in it.
class Window {
 public:
  // Hidden: a picture without any screen. Throws std::runtime_error with one clear line.
  Window(const std::string& title, int width, int height, bool hidden);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  void TakeInput();                                 // feeds the engine; closing the window ends the game
  void Show();                                      // what was drawn; waits for the screen's next picture
  bool Away() const;                                // nobody sees it
  static void Copy(const std::string& text);        // into the clipboard
  static void Browse(const std::string& address);   // in the browser
  void SavePicture(const std::string& file) const;  // of what was drawn but not shown yet; PNG

 private:
  void Take(const SDL_Event& event);
  void FollowScreen();
  void FillScreen();  // or no longer

  SDL_Window* window_ = nullptr;
  SDL_GLContext context_ = nullptr;
  bool hidden_;
  Uint64 frame_ = 0;   // milliseconds, at least, from one picture to the next
  Uint64 shown_ = 0;   // SDL_GetTicks64() of the last picture
  float density_ = 1;  // pixels for one unit of the mouse's place
};

}  // namespace display
