#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

struct Folders {
  std::string streaming;   // read-only data that came with the program
  std::string persistent;  // writable, kept between runs: settings file, downloads
  std::string data;        // the program's own data folder
  std::string temporary;
};

// The frame loop, without a window. A program calls Start once, then Frame until Running() is false.
class Engine {
 public:
  static void Start(Folders folders, uint32_t seed = 1);  // throws std::system_error when settings can't be read
  // One frame of `delta` unscaled seconds: messages from outside, scene changes, OnStart, fixed steps with physics,
  // OnFrame, tasks, animations, tweens, OnLateFrame, then memory of destroyed objects.
  static void Frame(float delta);
  static void Pause(bool paused);  // the program went to the background or came back
  static void Quit();              // asked for by the game; Running() is false afterwards
  static bool Running();
  static void Stop();  // OnQuit, then the scene is destroyed

  // Shows a web page outside the game. Whoever has a screen says how; without one it is a line in the log.
  static void OpenAddress(const std::string& url);
  static void OnOpenAddress(std::function<void(const std::string&)> open);

  static const Folders& Paths();
  static const std::string& Version();
  static void SetVersion(std::string version);
};

}  // namespace engine
