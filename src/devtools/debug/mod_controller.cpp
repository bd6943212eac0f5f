/*
 * Joins a command line to the server with shortcuts that push a lesson on. Taps on the list and
 * released keys both end in Tell, which fires the message. OnFrame first renews the frame rate,
 * then looks at the keys, which count only while the window is open and no input field is
 * selected. A command stays in command_ after sending, so that a later refusal can quote it.
 */
#include <array>
#include <utility>

#include "devtools/debug/test_ai.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "frame/tables/number_format.h"
#include "net/local_clock.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"
#include "ui/widgets.h"

using engine::InputField;
using engine::Key;

namespace {

constexpr double kFpsSpan = 0.5;  // seconds over which pictures are counted

// What lessons wait for, to go on without doing it.
struct LessonMessage {
  // Besides firing the message, the key marks a special case: Tell knows by Key::S which message
  // needs an object.
  Key key;
  const char *name, *message;
};
// Keys must differ from one another, since OnFrame stops at the first that matches.
constexpr std::array kMessages = {
    LessonMessage{Key::S, "S", "Msg_TutorialFirstCustomBorn"},
    LessonMessage{Key::D, "D", "Msg_TutorialFirstCustomArriveChip"},
    LessonMessage{Key::F, "F", "Msg_TutorialFirstCustomStartPlay"},
    LessonMessage{Key::G, "G", "Msg_TutorialOpenRegionUI"},
    LessonMessage{Key::E, "E", "Msg_TutorialSelectItem"},
    LessonMessage{Key::R, "R", "Msg_TutorialClickUpgradeBtn"},
    LessonMessage{Key::T, "T", "Msg_TutorialClickStaffeBtn"},
    LessonMessage{Key::H, "H", "Msg_TutorialClickEmployBtn"},
    LessonMessage{Key::Space, "␣", "Msg_TutorialCloseRegionUI"},
    LessonMessage{Key::C, "C", "Msg_TutorialOpenBuildUI"},
    LessonMessage{Key::V, "V", "Msg_TutorialClickBuildBtn"},
    LessonMessage{Key::B, "B", "Msg_TutorialCloseBuildUI"},
    LessonMessage{Key::Q, "Q", "Msg_TutorialShowServerIcon"},
    LessonMessage{Key::W, "W", "Msg_TutorialCallServer"},
};

}  // namespace

// The developers' console over a running game: commands for the server, messages for the lesson that runs, frames a
// second, the interface out of sight, and somebody who walks the ways.
class MODController final : public Component, public MsgListener, public Widgets {
 public:
  void OnStart() override {
    // Comes first, because the widget calls below look for their names under this root.
    SetRoot(object());
    ShowWhile("openBtn", [] { return !Lessons::FirstLesson(); });
    Click("openBtn", [this] { Open(); });
    Click("cancelBtn", [this] { Show("modWindow", false); });
    Click("okBtn", [this] {
      // Stored before sending, so it is in place when a refusal comes.
      command_ = Input()->GetText();
      SocketManager::instance->SendMsg({SocketMessage::Net_command, command_});
    });
    On("Msg_Refused", [this](const Values& args) {
      // Refusals of other requests pass by. The exchange empties command_, so one command gets at
      // most one tip, such as "AddCash||5 ?".
      if (args.at(0).ToText() == SocketMessage::Net_command && !command_.empty())
        Fire("Msg_Tips", {std::exchange(command_, "") + " ?"});
    });
    Click("hideBtn", [] { HideUI(); });
    Click("walkBtn", [this] {
      Text("walkText", TestAI::Walk());
      Show("modWindow", false);
    });
    List("Messages", "ConsoleMessage", kMessages, [](const Widgets& row, const LessonMessage& one) {
      row.Text("Key", one.name);
      row.Text("Name", one.message);
      row.Click("", [one] { Tell(one); });
    });
  }

  void OnFrame() override {
    // Divides by the time that really passed, not by kFpsSpan: 33 pictures in 0.55 seconds give
    // 60.
    if (const double passed = LocalClock::Uptime() - counted_at_; passed >= kFpsSpan) {
      const int64_t before = std::exchange(pictures_, engine::Screen::Pictures());
      Text("frameText", FormatNumber("0.#", static_cast<double>(pictures_ - before) / passed));
      counted_at_ = LocalClock::Uptime();
    }
    const Ref<Object> selected = engine::Pointer::SelectedObject();
    // Without the test for a selected field, typing an S into a command would fire a lesson
    // message.
    if (!Named("modWindow")->Active() || (selected && selected->Get<InputField>())) return;
    for (const LessonMessage& one : kMessages)
      if (engine::Input::KeyUp(one.key)) return Tell(one);
  }

 private:
  Ref<InputField> Input() const { return Named("inputField")->Get<InputField>(); }

  void Open() {
    Show("modWindow");
    // The example fills an empty field only, so an earlier command stays there to be sent again.
    if (Input()->GetText().empty()) Input()->SetText("AddCash||100000");
  }

  // This console stays, to bring it back.
  static void HideUI() {
    if (const Ref<Object> shown = Find("Canvas/ServiceUpManage")) shown->SetActive(!shown->Active());
  }

  static void Tell(const LessonMessage& one) {
    LogInfo("{}", one.message);
    // The message on S carries the object named TestCustom; the others are fired without
    // arguments.
    if (one.key == Key::S)
      Fire(one.message, {Find("TestCustom")});
    else
      Fire(one.message);
  }

  std::string command_;  // the last one
  // Starts from the running total, so the first rate covers just the pictures drawn since this
  // object was made.
  int64_t pictures_ = engine::Screen::Pictures();
  double counted_at_ = LocalClock::Uptime();
};
ENGINE_COMPONENT(MODController);
