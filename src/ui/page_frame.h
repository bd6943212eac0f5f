#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/names.h"

// How a page opens, what the main screen leaves out meanwhile, and how it goes, as data on the page's root:
//   <PageFrame code="3" alone="true" hides="effects" panel="Panel" from="0,-1500" outside="true"/>
// Whatever it changes ends with the page, however that goes.
class PageFrame : public Component {
 public:
  int code = 0;                    // of the open panel while this page is open; 0: none
  bool alone = false;              // opens only while no panel is open
  bool again = false;              // may open a second time
  bool outside = false;            // a press beside it closes it
  bool notice = false;             // the game goes on beside it
  std::vector<std::string> hides;  // parts of the main screen: "effects", "bottom", "top"
  Ref<Object> panel;               // slides in and out …
  Vec2 from{0};                    // … from so far beside its place
  float beyond = 0;                // units that an offer hangs out of it: below a window, above a sheet
  std::string sound = "menu";      // "menu": the sounds of opening and closing; empty: silent

  void OnFrame() override;

  // The page's template name, and the moment when it is put into the scene.
  const std::string& Name() const { return name_; }
  void Opened(const std::string& name);
  void Shorten(float units);  // than its template is, as there is less to show
  bool Opening() const;       // it still slides in
  void Close();               // slides out and fades, then the page is destroyed; at once when it doesn't slide
  bool Closing() const { return closing_; }
  Ref<Object> Cross() const;  // empty when it has none

  static Ref<PageFrame> Find(std::string_view name);  // open, also while it closes
  static int Count(std::string_view name);            // how often it is open
  static bool Any();                                  // some page but notices is open, also while it closes
  static Ref<PageFrame> Top();                        // the panel with a code that was opened last and isn't closing
  static int OpenCode();                              // of the last panel, also while it closes; 0 without one
  static bool Hides(std::string_view part);           // whether an open page hides that part of the main screen
  static void PressCross();                           // the one that nothing covers, if there is one

  void Fields(engine::Fields& f) override;

 private:
  bool OfArea() const { return code == 1 || code == 2; }
  void Fit();
  Task SlideOut();

  std::string name_;
  double opened_ = 0;  // Time::Real()
  float height_ = 0;   // of the panel in the template
  Vec2 fitted_{0};     // the screen, in units, to which its size belongs
  bool closing_ = false;
};
