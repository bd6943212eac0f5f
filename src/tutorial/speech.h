#pragma once

#include <string>

#include "engine/names.h"

// The guide and what she says, letter by letter, over everything but message boxes.
//   co_await Speech::Open()->Say(name, text);  // until all is there and the player has tapped, anywhere
//   Speech::Close();                           // the next one may speak first: the box stays where it is then
class Speech final : public Component {
 public:
  // Slides in, so many units above the lower edge. Empty in a scene without an interface.
  static Ref<Speech> Open(float height = 0);
  static void Close();  // slides out

  void Move(int how);  // what she does meanwhile, by the numbers of table "Tutorial", column "roleAction"
  // Texts may hold <color=…>…</color>.
  Task Say(std::string name, std::string text);

  void OnCreate() override;
  void OnDestroy() override;

 private:
  Task Type(std::string text) const;
  void Slide(bool in, float height = 0);

  bool open_ = false, tapped_ = false;
  double arrives_ = 0;  // Time::Real()
};

// Shows the first characters of a text. The rest is there, but can't be seen, so that the lines stay where they are.
// What is coloured comes at once.
std::string RevealText(const std::string& text, size_t characters);
