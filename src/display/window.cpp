/*
 * Opens an SDL window with an OpenGL 3.3 context and stands between it and the engine. TakeInput
 * drains SDL's queue and Take turns each event into the engine's own keys, buttons and pixel
 * places. Show swaps the buffers and holds the pace. FollowScreen keeps density_, frame_ and the
 * engine's screen size true to the window; it runs once at the start and again when the size or
 * the display changes, and the places of the mouse depend on it. SavePicture reads the buffer
 * before Show gives it away.
 */
#include "display/window.h"

#include <SDL2/SDL_image.h>
#include <SDL2/SDL_ttf.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>
#include <system_error>
#include <vector>

#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/input/input.h"

namespace display {

using engine::Input;
using engine::Key;
using engine::TouchPhase;
using engine::Vec2;

namespace {

[[noreturn]] void Fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

constexpr Uint64 kAwayFrame = 40;  // milliseconds
constexpr int kUsualRate = 60;     // pictures a second of a screen that doesn't tell
constexpr int kUsual = 1080;       // and its pixels
constexpr float kShare = 0.8f;     // of the screen, for a window of no given size
constexpr int kBorders = 40;       // pixels that a desktop's title bar and borders may take

struct KeyName {
  SDL_Scancode code;
  Key key;
};
// Keys that SDL and the engine don't have in the same order.
constexpr KeyName kKeys[] = {{SDL_SCANCODE_0, Key::Digit0},
                             {SDL_SCANCODE_SPACE, Key::Space},
                             {SDL_SCANCODE_RETURN, Key::Enter},
                             {SDL_SCANCODE_KP_ENTER, Key::Enter},
                             {SDL_SCANCODE_ESCAPE, Key::Escape},
                             {SDL_SCANCODE_BACKSPACE, Key::Backspace},
                             {SDL_SCANCODE_DELETE, Key::Delete},
                             {SDL_SCANCODE_TAB, Key::Tab},
                             {SDL_SCANCODE_HOME, Key::Home},
                             {SDL_SCANCODE_END, Key::End},
                             {SDL_SCANCODE_PAGEUP, Key::PageUp},
                             {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
                             {SDL_SCANCODE_LEFT, Key::Left},
                             {SDL_SCANCODE_RIGHT, Key::Right},
                             {SDL_SCANCODE_UP, Key::Up},
                             {SDL_SCANCODE_DOWN, Key::Down},
                             {SDL_SCANCODE_LSHIFT, Key::LeftShift},
                             {SDL_SCANCODE_RSHIFT, Key::RightShift},
                             {SDL_SCANCODE_LCTRL, Key::LeftCtrl},
                             {SDL_SCANCODE_RCTRL, Key::RightCtrl},
                             {SDL_SCANCODE_LALT, Key::LeftAlt},
                             {SDL_SCANCODE_RALT, Key::RightAlt}};

// Letters, the digits 1 to 9 and F1 to F12 run in the same order in both enums, so the distance
// from the first carries over: SDL_SCANCODE_C is 2 past A and becomes Key::A + 2. Reordering Key
// would break this. SDL has 0 after 9, hence its place in the table. Unknown keys give Key::None.
Key KeyOf(SDL_Scancode code) {
  const auto within = [&](SDL_Scancode first, SDL_Scancode last, Key key) {
    return code >= first && code <= last ? static_cast<Key>(static_cast<int>(key) + code - first) : Key::None;
  };
  for (Key key : {within(SDL_SCANCODE_A, SDL_SCANCODE_Z, Key::A), within(SDL_SCANCODE_1, SDL_SCANCODE_9, Key::Digit1),
                  within(SDL_SCANCODE_F1, SDL_SCANCODE_F12, Key::F1)})
    if (key != Key::None) return key;
  for (const KeyName& name : kKeys)
    if (name.code == code) return name.key;
  return Key::None;
}

bool AsksForFullScreen(const SDL_KeyboardEvent& key) {
  const SDL_Scancode code = key.keysym.scancode;
  // A held key sends repeats, which would switch full screen on and off all the time.
  return !key.repeat && (code == SDL_SCANCODE_F11 || (code == SDL_SCANCODE_RETURN && key.keysym.mod & KMOD_ALT));
}

// SDL numbers the middle button 2 and the right one 3; here right is 1, and whatever is neither
// left nor right counts as 2.
int ButtonOf(int button) { return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : 2; }

}  // namespace

Window::Window(const std::string& title, int width, int height, bool hidden) : hidden_(hidden) {
  if (hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, hidden ? "1" : "0");  // nobody may ask for the event that they become
  // Without this SDL would send a touch a second time as a mouse event, and Take would feed both.
  // The hints come before SDL_InitSubSystem, since the video driver is chosen there.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("no window");
  const bool screen = std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
  if (!hidden && !screen) throw std::runtime_error("no window: there is no screen; try --headless");
  if (TTF_Init() != 0) Fail("no texts");

  SDL_Rect room{0, 0, kUsual, kUsual};
  const bool known = !hidden && SDL_GetDisplayUsableBounds(0, &room) == 0;
  // A width of 0 means no given size, and the height is then ignored. In a room of 1920 x 1040 the
  // height is 80% of 1040, so 832, and the width 1479. In a narrow one of 1200 x 1600 the width
  // sets the limit: 675 high at 16:9, so 540, and 960 wide.
  if (width == 0) {
    height = static_cast<int>(static_cast<float>(std::min(room.h, room.w * 9 / 16)) * kShare);
    width = height * 16 / 9;
  }
  if (known) {  // else buttons would lie beside the screen
    width = std::min(width, room.w);
    height = std::min(height, room.h - kBorders);
  }

  // SDL reads these attributes when it makes the window and the context, so they must be set
  // before both.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window_) Fail("no window");
  context_ = SDL_GL_CreateContext(window_);
  if (!context_) Fail("no OpenGL 3.3");
  SDL_GL_SetSwapInterval(1);
  engine::Engine::OnOpenAddress([](const std::string& url) { SDL_OpenURL(url.c_str()); });
  // Needs the finished window. From here on the engine knows its size, even if no event ever
  // comes.
  FollowScreen();
}

Window::~Window() {
  // The engine keeps this hook beyond the window's life unless it is taken back. The context goes
  // before the window it was made for.
  engine::Engine::OnOpenAddress(nullptr);
  SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  TTF_Quit();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::FollowScreen() {
  int width = 0, height = 0, points = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  SDL_GetWindowSize(window_, &points, nullptr);
  // Where the desktop scales, the two sizes differ: 2560 pixels across 1280 units give a density
  // of 2. A width of 0 must not become a divisor.
  density_ = points > 0 ? static_cast<float>(width) / static_cast<float>(points) : 1;
  engine::Screen::SetSize(width, height);
  // At 60 pictures a second this makes 16 ms of the 16.7 that one lasts, at 144 it makes 6 of 6.9.
  // SDL reports a rate of 0 when it doesn't know, which counts as 60.
  SDL_DisplayMode screen{};
  const bool known = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window_), &screen) == 0;
  // Always less than a picture lasts: whoever waits for the screen as well would miss some of its pictures.
  frame_ = 999 / (known && screen.refresh_rate > 0 ? screen.refresh_rate : kUsualRate);
}

void Window::FillScreen() {
  // SDL_WINDOW_FULLSCREEN_DESKTOP contains this bit, so the test also finds the mode set below.
  // The new size comes back as a window event.
  const bool full = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(window_, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::Copy(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
void Window::Browse(const std::string& address) { SDL_OpenURL(address.c_str()); }

bool Window::Away() const {
  return !hidden_ && SDL_GetWindowFlags(window_) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}

// The game goes on while the window is out of sight. Not every driver waits for the screen, though it may say so.
void Window::Show() {
  const bool away = Away();
  if (!away) {
    SDL_GL_SwapWindow(window_);
    engine::Screen::CountPicture();
  }
  if (!hidden_) {
    // Only the rest of the time is slept: with frame_ 16, a last picture at 1000 and now 1010,
    // that is 6 ms. If the swap has waited for the screen already, nothing is left. Out of sight
    // there is no swap, and 40 ms hold the game to about 25 rounds a second. A hidden window runs
    // without any pause.
    const Uint64 next = shown_ + (away ? kAwayFrame : frame_), now = SDL_GetTicks64();
    if (now < next) SDL_Delay(static_cast<Uint32>(next - now));
  }
  shown_ = SDL_GetTicks64();
}

void Window::TakeInput() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) Take(event);
}

void Window::Take(const SDL_Event& event) {
  // SDL counts from the top in window units, the engine from the bottom in pixels. With a density
  // of 2 and 1440 pixels in height, (100, 200) becomes (200, 1040).
  const auto place = [&](int x, int y) {
    return Vec2(static_cast<float>(x) * density_,
                static_cast<float>(engine::Screen::Height()) - static_cast<float>(y) * density_);
  };
  const auto touch = [&](TouchPhase phase) {
    // Fingers come as shares of the window from 0 to 1, so the density plays no part here.
    const Vec2 share(event.tfinger.x, 1 - event.tfinger.y);
    Input::FeedTouch(static_cast<int>(event.tfinger.fingerId), phase,
                     share * Vec2(engine::Screen::Width(), engine::Screen::Height()));
  };
  switch (event.type) {
    case SDL_QUIT:
      return engine::Engine::Quit();
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED || event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED)
        FollowScreen();
      return;
    case SDL_MOUSEMOTION:
      return Input::FeedMove(place(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return Input::FeedPointer(ButtonOf(event.button.button), event.type == SDL_MOUSEBUTTONDOWN,
                                place(event.button.x, event.button.y));
    case SDL_MOUSEWHEEL:
      return Input::FeedWheel(event.wheel.preciseY);
    case SDL_FINGERDOWN:
      return touch(TouchPhase::Began);
    case SDL_FINGERMOTION:
      return touch(TouchPhase::Moved);
    case SDL_FINGERUP:
      return touch(TouchPhase::Ended);
    case SDL_KEYDOWN:
      if (AsksForFullScreen(event.key)) return FillScreen();
      [[fallthrough]];
    case SDL_KEYUP:
      return Input::FeedKey(KeyOf(event.key.keysym.scancode), event.type == SDL_KEYDOWN);
    case SDL_TEXTINPUT:
      return Input::FeedText(event.text.text);
    default:
      return;
  }
}

void Window::SavePicture(const std::string& file) const {
  const int width = engine::Screen::Width(), height = engine::Screen::Height();
  std::vector<uint32_t> pixels(static_cast<size_t>(width) * height);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  // OpenGL's first row is the lowest, a PNG's the highest. Swapping goes only to the middle, as
  // going further would undo it; with an odd height the middle row stays.
  for (int y = 0; y < height / 2; ++y)
    std::swap_ranges(&pixels[y * width], &pixels[y * width] + width, &pixels[(height - 1 - y) * width]);
  // Drawing may leave any alpha behind, which would make the saved picture see-through. On a
  // little-endian machine the highest byte is the alpha.
  for (uint32_t& pixel : pixels) pixel |= 0xff000000;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_RWops* out = SDL_RWFromFile(file.c_str(), "wb");
  // The 0 leaves the file open, so that closing it can be checked on its own. The next line closes
  // it even when drawing failed, because drawn is asked last.
  const bool drawn = surface && out && IMG_SavePNG_RW(surface, out, 0) == 0;
  const bool saved = out && SDL_RWclose(out) == 0 && drawn;  // only closing says that the disk is full
  // Taken before SDL_FreeSurface, which might change errno.
  const int reason = errno;
  SDL_FreeSurface(surface);
  if (!saved) throw std::system_error(reason, std::generic_category(), "no picture in " + file);
}

}  // namespace display
