/*
 * Checks the interface from layout to input: where rectangles and groups place widgets, what is
 * drawn and in which order, who gets a tap or drag, how text breaks, and how scroll views, fields,
 * sliders and dropdowns react. Most tests build a small tree under one canvas, feed pointer or key
 * input, run frames and read back positions, the draw list or what callbacks recorded. Input is
 * fed before the frame that handles it, so the helpers pair the two. The text layout tests call
 * the layout function directly and need no engine.
 */
#include "engine/ui.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/template_reader.h"
#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/draw_list.h"
#include "engine/world.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A canvas of 1080 x 1920 units on a screen of as many pixels: its centre is pixel 540, 960.
class UiTest : public testing::Test {
 protected:
  void SetUp() override {
    Engine::Start({});
    // One unit is one pixel at this size, so the tests can give places in canvas units and have
    // Pixel shift them by half the screen.
    Screen::SetSize(1080, 1920);
    canvas = NewObject("Canvas");
    canvas->Add<Canvas>();
  }

  // Makes a widget centred on its parent unless told otherwise, and returns the component asked
  // for. Widgets made later under the same parent lie in front, which many tests build on.
  template <class T = Image>
  static Ref<T> Widget(const char* name, Ref<Object> parent, Vec2 size = {100, 100}, Vec2 at = {0, 0}) {
    const Ref<Object> object = NewObject(name, parent);
    const Ref<Rect> rect = object->Add<Rect>();
    // Size and place are set before the component is added, so it meets a finished Rect.
    rect->SetSize(size);
    rect->SetAnchoredPosition(at);
    return object->Add<T>();
  }
  static Ref<Rect> RectOf(Ref<Component> widget) { return widget->Get<Rect>(); }

  static Vec2 Pixel(Vec2 at) { return at + Vec2(540, 960); }
  static void Frame(int count = 1) {
    for (int i = 0; i < count; ++i) Engine::Frame(0.02f);
  }
  static void Down(Vec2 at) {
    Input::FeedPointer(0, true, Pixel(at));
    Frame();
  }
  static void Move(Vec2 at) {
    Input::FeedMove(Pixel(at));
    Frame();
  }
  static void Up(Vec2 at) {
    Input::FeedPointer(0, false, Pixel(at));
    Frame();
  }
  // Takes two frames, one for the press and one for the release; a click comes with the second.
  static void Tap(Vec2 at) {
    Down(at);
    Up(at);
  }

  static std::vector<std::string> Drawn() {
    std::vector<std::string> names;
    for (const DrawItem& item : DrawList())
      if (item.draws) names.push_back(item.object->Name());
    return names;
  }

  Ref<Object> canvas;
};

TEST_F(UiTest, AnchorsPivotAndSizeDecideThePlace) {
  const Ref<Rect> outer = RectOf(Widget("outer", canvas, {400, 200}, {100, 0}));
  struct Case {
    const char* anchor;
    const char* size;
    Vec2 at, pivot;
    Vec2 position, resolved;  // in the outer rectangle, from its centre
  };
  // With one anchor point the size is taken as given; with a stretched one it is added to the
  // anchored span, as in 400 - 20 = 380. The place is that of the pivot: top-left starts at -200,
  // 100, and 10, -5 leads to -190, 95. In the last row the anchors span 200 across, and a pivot at
  // the right edge stands at 100.
  for (const Case& c : {Case{"center", "50,20", {10, 5}, {0.5f, 0.5f}, {10, 5}, {50, 20}},
                        Case{"top-left", "50,20", {10, -5}, {0, 1}, {-190, 95}, {50, 20}},
                        Case{"stretch", "auto", {0, 0}, {0.5f, 0.5f}, {0, 0}, {400, 200}},
                        Case{"stretch", "-20,-40", {5, 0}, {0, 0}, {-195, -100}, {380, 160}},
                        Case{"bottom-stretch", "0,30", {0, 0}, {0.5f, 0}, {0, -100}, {400, 30}},
                        Case{"0.25,0,0.75,1", "auto,10", {0, 0}, {1, 0.5f}, {100, 0}, {200, 210}}}) {
    SCOPED_TRACE(c.anchor);
    const Asset<Template> made =
        ReadTemplate(std::string("<panel anchor=\"") + c.anchor + "\" size=\"" + c.size + "\"/>", "panel.xml");
    const Ref<Object> object = Instantiate(made->Root(), outer->object());
    const Ref<Rect> rect = object->Get<Rect>();
    rect->SetPivot(c.pivot);
    rect->SetAnchoredPosition(c.at);
    EXPECT_EQ(rect->Size(), c.resolved);
    EXPECT_EQ(Vec2(object->LocalPosition()), c.position);
    // The outer rectangle stands at 100, 0 in the canvas, so places in the world differ from those
    // inside it by just that.
    EXPECT_EQ(Vec2(object->Position()), c.position + Vec2(100, 0));

    object->SetPosition({7, 9, 3});
    // 7 - 100 = -93 across. The anchored position has to shift by the same amount as the local
    // one, or the next layout would put the widget back.
    EXPECT_EQ(object->LocalPosition(), Vec3(-93, 9, 3));
    EXPECT_EQ(rect->AnchoredPosition() - c.at, Vec2(-93, 9) - c.position);
  }
}

TEST_F(UiTest, ChangesOfTheOuterSizeCarryThrough) {
  const Ref<Rect> outer = RectOf(Widget("outer", canvas, {400, 200}));
  const Ref<Rect> bar = RectOf(Widget("bar", outer->object(), {1, 1}));
  bar->Fill();
  const Ref<Rect> corner = RectOf(Widget("corner", bar->object(), {10, 10}));
  // Both anchors at the upper right, with no offset: the corner stands at half the outer size and
  // shows through two levels whether a change arrived.
  corner->SetAnchors({1, 1});
  EXPECT_EQ(corner->object()->Position(), Vec3(200, 100, 0));
  outer->SetSize({600, 400});
  EXPECT_EQ(corner->object()->Position(), Vec3(300, 200, 0));
}

TEST_F(UiTest, TheCanvasFollowsTheScreen) {
  const Ref<Rect> corner = RectOf(Widget("corner", canvas, {10, 10}));
  corner->SetAnchors({1, 1});
  const Ref<Canvas> scaled = canvas->Get<Canvas>();
  struct Case {
    int width, height;
    float reference;
    Vec2 size;
  };
  // The rows fit a scale that is the smaller of width / reference and height / 1920. For 1600 x
  // 800 the height gives 800 / 1920, and 1600 divided by that is 3840; the width alone would have
  // left a canvas 540 units high.
  for (const Case& c : {Case{1080, 2400, 1080, {1080, 2400}}, Case{540, 960, 1080, {1080, 1920}},
                        Case{1200, 1600, 1440, {1440, 1920}}, Case{1600, 800, 1080, {3840, 1920}}}) {
    SCOPED_TRACE(c.height);
    Screen::SetSize(c.width, c.height);
    scaled->SetReference(c.reference);
    Frame();
    DrawList();
    EXPECT_EQ(canvas->Get<Rect>()->Size(), c.size);
    EXPECT_EQ(Vec2(corner->object()->Position()), c.size * 0.5f);
    // The upper right corner of the canvas is the last pixel point of the screen, whatever the
    // scale.
    EXPECT_EQ(Canvas::ScreenPoint(corner->object()), Vec2(c.width, c.height));
    // The middle of the screen, seen from that corner, lies half a canvas to the left and down, in
    // canvas units and not in pixels: -540, -960 for the 540 x 960 screen.
    EXPECT_EQ(Canvas::ScreenToLocal({c.width / 2.0f, c.height / 2.0f}, corner), c.size * -0.5f);
  }
}

TEST_F(UiTest, WidgetsWithoutASizeAreAsLargeAsWhatTheyShow) {
  const Ref<Text> text = NewObject("text", canvas)->Add<Text>();
  text->SetFontSize(20);
  text->SetText("赌场");
  // Two characters of 20 make 40 across, and a line is 1.2 times the font size high.
  EXPECT_EQ(RectOf(text)->Size(), Vec2(40, 24));
  // With the width fixed, the height still follows the text: one character a line, two lines of
  // 24.
  RectOf(text)->SetWidth(20);
  EXPECT_EQ(RectOf(text)->Size(), Vec2(20, 48));

  const Asset<Template> hidden = ReadTemplate(
      "<panel active=\"false\"><LayoutGroup/><text text=\"赌场\" font-size=\"10\"/></panel>", "hidden.xml");
  // The template is inactive and was not instantiated, yet its size must be known: 2 * 10 across
  // and 1.2 * 10 high.
  EXPECT_EQ(hidden->Root()->Get<Rect>()->Size(), Vec2(20, 12));

  const Ref<Image> image = NewObject("image", canvas)->Add<Image>();
  image->SetSprite(std::make_shared<Sprite>("coin", "<svg width=\"64\" height=\"32\"/>"));
  EXPECT_EQ(RectOf(image)->Size(), Vec2(64, 32));
  // A size of zero that was set counts as a size, so the sprite no longer decides.
  RectOf(image)->SetSize({0, 0});
  EXPECT_EQ(RectOf(image)->Size(), Vec2(0));
}

// Rows of 100 x 40 in a group of the given kind, as "x,y" of their centres.
TEST_F(UiTest, GroupsPlaceTheirChildren) {
  struct Case {
    const char* group;
    Vec2 size;
    std::vector<Vec2> places;
  };
  // The padding is left, bottom, right, top: 100 + 1 + 3 = 104 across, 3 * 40 + 2 * 10 + 2 + 4 =
  // 146 high, and the centres shift by -1. The first grid fits two columns, as 100 + 20 + 100 =
  // 220, and grows from 10 to 100 in height. In the last row the cell size replaces that of the
  // children.
  for (const Case& c :
       {Case{"<panel><LayoutGroup spacing='10' padding='1,2,3,4'/></panel>",
             {104, 146},
             {{-1, 49}, {-1, -1}, {-1, -51}}},
        Case{"<panel size='400,100'><LayoutGroup direction='horizontal'/></panel>",
             {400, 100},
             {{-150, 0}, {-50, 0}, {50, 0}}},
        Case{"<panel size='400,100'><LayoutGroup direction='horizontal' align='center' spacing='20'/></panel>",
             {400, 100},
             {{-120, 0}, {0, 0}, {120, 0}}},
        Case{"<panel size='220,10'><LayoutGroup direction='grid' spacing='20' fit='true'/></panel>",
             {220, 100},
             {{-60, 30}, {60, 30}, {-60, -30}}},
        Case{"<panel><LayoutGroup direction='grid' columns='2' cell='50,60'/></panel>",
             {100, 120},
             {{-25, 30}, {25, 30}, {-25, -30}}}}) {
    SCOPED_TRACE(c.group);
    std::string xml = c.group;
    // The table writes attributes in single quotes; they become double ones before the reader sees
    // them.
    std::ranges::replace(xml, '\'', '"');
    const Asset<Template> made = ReadTemplate(xml, "group.xml");
    const Ref<Object> group = Instantiate(made->Root(), canvas);
    std::vector<Vec2> places;
    // The far-off place must be overruled by the group, which also gets these rows after it was
    // instantiated.
    for (int i = 0; i < 3; ++i) Widget("row", group, {100, 40}, {999, 999});
    for (Ref<Object> row : group->Children()) places.emplace_back(row->LocalPosition());
    EXPECT_EQ(places, c.places);
    EXPECT_EQ(group->Get<Rect>()->Size(), c.size);
  }
}

TEST_F(UiTest, AGroupIsUpToDateWheneverSomeoneLooks) {
  const Ref<Object> page = NewObject("page", canvas);
  // A group within a group: a change of the first text alters the list's height, and that in turn
  // moves what stands below it in the page.
  page->Add<LayoutGroup>();
  const Ref<Object> list = NewObject("list", page);
  const Ref<LayoutGroup> group = list->Add<LayoutGroup>();
  const Ref<Text> first = NewObject("first", list)->Add<Text>();
  first->SetFontSize(50);
  first->SetText("一");
  const Ref<Object> second = Widget("second", list, {100, 40})->object();
  const Ref<Object> below = Widget("below", page, {100, 20})->object();
  // No frame is run in this test, so reading a position must itself bring the layout up to date.
  const auto heights = [&] {
    return std::vector<float>{first->object()->Position().y, second->Position().y, below->Position().y};
  };
  // The page is 120 high and its top is at 60: the text takes 60 to 0, the second 0 to -40, the
  // last one -40 to -60, and these are the centres.
  EXPECT_THAT(heights(), ElementsAre(30, -20, -50)) << "60 and 40 high in the list, 20 below it";
  first->SetText("一\n二");
  EXPECT_THAT(heights(), ElementsAre(30, -50, -80)) << "120 high now";
  first->object()->SetActive(false);
  // The list shrinks to 40 and the page to 60. A hidden child takes no room, and its own position
  // is not looked at.
  EXPECT_THAT(heights(), ElementsAre(testing::_, 10, -20));
  first->object()->SetActive(true);
  second->SetSiblingIndex(0);
  EXPECT_THAT(heights(), ElementsAre(-10, 70, -80));
  second->SetParent(canvas);
  // Coming back makes it the last child again, so the order is the one from before it was put
  // first.
  second->SetParent(list, Keep::Local);
  EXPECT_THAT(heights(), ElementsAre(30, -50, -80));

  // Switched off, it leaves its children to others; on again it takes them back.
  group->SetEnabled(false);
  // Must stay as set, since reading the position would otherwise lay the list out again.
  second->SetLocalPosition({5, 5, 0});
  EXPECT_EQ(second->LocalPosition(), Vec3(5, 5, 0));
  group->SetEnabled(true);
  EXPECT_THAT(heights(), ElementsAre(30, -50, -80));

  // A page that was hidden all the while is right when it shows.
  page->SetActive(false);
  first->SetText("一");
  page->SetActive(true);
  EXPECT_THAT(heights(), ElementsAre(30, -20, -50));
  second->DestroyChildren();
  Destroy(second);
  // 60 for the text and 20 below it make 80, so the last one reaches from -20 to -40. It is right
  // directly after the destruction, without a frame between.
  EXPECT_EQ(below->Position().y, -30);
}

TEST_F(UiTest, DrawsInTreeOrderButForCanvasesWithAnOrder) {
  const Ref<Object> page = Widget("page", canvas)->object();
  const Ref<Object> finger = Widget("finger", page)->object();
  Widget("tip", finger);
  NewObject("sparks", page)->Add<ParticleSystem>();
  Widget("row", page);
  Widget("last", canvas);
  EXPECT_THAT(Drawn(), ElementsAre("page", "finger", "tip", "sparks", "row", "last"));
  const Ref<Canvas> own = finger->Add<Canvas>();
  // An order alone changes nothing; it counts once the canvas overrides the sorting.
  own->SetOrder(5);
  EXPECT_THAT(Drawn(), ElementsAre("page", "finger", "tip", "sparks", "row", "last"));
  own->SetOverrideSorting(true);
  // The whole subtree moves with its canvas: the tip goes along with the finger, behind everything
  // of order 0 in the list and so in front on the screen.
  EXPECT_THAT(Drawn(), ElementsAre("page", "sparks", "row", "last", "finger", "tip"));
  own->SetOrder(-1);
  EXPECT_THAT(Drawn(), ElementsAre("finger", "tip", "page", "sparks", "row", "last"));
  Destroy(own);
  page->SetSiblingIndex(1);
  // Switching off a picture takes away that picture alone; the tip below it is still drawn.
  finger->Get<Image>()->SetEnabled(false);
  EXPECT_THAT(Drawn(), ElementsAre("last", "page", "tip", "sparks", "row"));
}

TEST_F(UiTest, GroupsFadeAndMasksClipWhatIsInThem) {
  const Ref<Object> page = Widget("page", canvas, {200, 100}, {100, 0})->object();
  page->Add<FadeGroup>()->SetAlpha(0.5f);
  const Ref<Object> row = Widget("row", page, {400, 400})->object();
  row->Add<FadeGroup>()->SetAlpha(0.5f);
  // Lies at 600, far outside the mask, and stays in the list all the same: clipping is noted on
  // the entry and does not remove it.
  Widget("far", row, {10, 10}, {500, 0});
  page->Add<Mask>();
  // Stops the test on a mismatch, because the next line takes the entry at index 1.
  ASSERT_THAT(Drawn(), ElementsAre("page", "row", "far"));
  const DrawItem& item = DrawList()[1];
  // Nested groups multiply: 0.5 * 0.5.
  EXPECT_EQ(item.tint.a, 0.25f);
  // The clip is the page's rectangle in pixels, 200 x 100 around 100, 0, though the row itself is
  // larger.
  EXPECT_EQ(item.clip, (Area{Pixel({0, -50}), Pixel({200, 50})}));
  EXPECT_EQ(item.hole, Area());

  NewObject("hole", row)->Add<CutOut>()->object()->GetOrAdd<Rect>()->SetSize({20, 20});
  // The cut-out sits in the middle of the row, at 100, 0, and reaches 10 to each side. The list is
  // fetched anew, as it has changed since.
  EXPECT_EQ(DrawList()[1].hole, (Area{Pixel({90, -10}), Pixel({110, 10})}));
  // Nothing within a group of zero alpha is drawn, while the page outside it remains.
  row->Get<FadeGroup>()->SetAlpha(0);
  EXPECT_THAT(Drawn(), ElementsAre("page"));
}

TEST_F(UiTest, ATurnedAndScaledWidgetIsHitWhereItIsSeen) {
  const Ref<Object> parent = Widget("parent", canvas, {10, 10}, {100, 0})->object();
  parent->SetLocalScale({2, 1, 1});
  const Ref<Object> bar = Widget("bar", parent, {100, 10})->object();
  const auto hit = [&](Vec2 at) { return !Pointer::HitAll(Pixel(at)).empty(); };
  // Doubled in width, the bar reaches from 0 to 200; without the scale it would end at 150.
  EXPECT_TRUE(hit({195, 0}));
  parent->SetLocalScale(Vec3(1));
  bar->SetLocalEuler({0, 0, 90});
  // Upright, the bar covers 95 to 105 across and 50 up and down, so the former end misses and a
  // point above hits.
  EXPECT_FALSE(hit({145, 0}));
  EXPECT_TRUE(hit({100, 45}));
  bar->SetLocalEuler({0, 90, 0});  // seen from the edge
  EXPECT_FALSE(hit({100, 6}));
}

TEST_F(UiTest, TapsReachTheForemostWidgetThatTakesThem) {
  const Ref<Object> page = Widget("page", canvas, {400, 400})->object();
  const Ref<Image> behind = Widget("behind", page, {100, 100});
  const Ref<Object> group = NewObject("group", page);
  // Much smaller than the button inside it, so the tap at 30, 30 meets the button but falls
  // outside the group, which matters once the mask is on.
  group->Add<Rect>()->SetSize({20, 20});
  const Ref<Image> front = Widget("front", group, {100, 100});
  std::string taps;
  behind->object()->Add<Button>()->OnClick([&] { taps += "behind"; });
  const Ref<Button> button = front->object()->Add<Button>();
  button->OnClick([&] { taps += "front"; });
  const Ref<Text> label = Widget<Text>("label", front->object(), {100, 100});
  const Ref<FadeGroup> fade = group->Add<FadeGroup>();
  const Ref<Canvas> own = group->Add<Canvas>();
  const Ref<Mask> mask = group->Add<Mask>();
  // Off from the start, or it would cut the button's tap away in the other cases.
  mask->SetEnabled(false);
  struct Case {
    const char* name;
    std::function<void(bool)> set;
    const char* taps;
  };
  // Two outcomes differ when the button does not answer. If its picture still takes taps, the tap
  // is swallowed and nothing runs; if the picture, its group or canvas lets taps through, the one
  // behind gets it. Zero alpha does not let a tap through.
  for (const Case& c : {
           Case{"nothing special", [](bool) {}, "front"},
           Case{"a picture on the button", [&](bool on) { label->SetTakesTaps(on); }, "front"},
           Case{"invisible", [&](bool on) { fade->SetAlpha(on ? 0 : 1); }, "front"},
           Case{"greyed", [&](bool on) { front->SetTakesTaps(!on); }, "behind"},
           Case{"not interactable", [&](bool on) { button->SetInteractable(!on); }, ""},
           Case{"button switched off", [&](bool on) { button->SetEnabled(!on); }, ""},
           Case{"hidden", [&](bool on) { front->object()->SetActive(!on); }, "behind"},
           Case{"group lets taps through", [&](bool on) { fade->SetTakesTaps(!on); }, "behind"},
           Case{"canvas lets taps through", [&](bool on) { own->SetTakesTaps(!on); }, "behind"},
           Case{"masked away", [&](bool on) { mask->SetEnabled(on); }, "behind"},
       }) {
    SCOPED_TRACE(c.name);
    c.set(true);
    taps.clear();
    Tap({30, 30});
    EXPECT_EQ(taps, c.taps);
    // Undone after each case, as all of them share the same widgets.
    c.set(false);
  }
}

TEST_F(UiTest, EveryClickHandlerRunsWhateverTheOthersDo) {
  const Ref<Object> page = Widget("page", canvas, {400, 400})->object();
  const Ref<Button> button = Widget("button", page)->object()->Add<Button>();
  const Ref<Object> listener = NewObject("listener");
  std::string ran;
  button->OnClick([&] {
    ran += "a";
    // Adds a handler while the handlers run. It is left out of the current click and joins from
    // the next one on.
    button->OnClick([&] { ran += "new"; });
    throw std::runtime_error("broken");
  });
  button->OnClick([&] { ran += "b"; });
  // Tied to a component of another object, so that this handler goes when its listener does.
  button->OnClick([&] { ran += "c"; }, listener->Add<Rect>());
  Tap({0, 0});
  EXPECT_EQ(ran, "abc");

  ran.clear();
  Destroy(listener);
  // Destroys the button in the midst of its own click; the handler after it must still get its
  // turn.
  button->OnClick([&] { Destroy(page); });
  button->OnClick([&] { ran += "z"; });
  Tap({0, 0});
  // The handler tied to the listener is gone, the one added by the first click runs, and the one
  // added by this click does not.
  EXPECT_EQ(ran, "abnewz");
  EXPECT_FALSE(button);
  Tap({0, 0});
  EXPECT_EQ(ran, "abnewz");
}

TEST_F(UiTest, PointerEventsTellThePressFromBeginToEnd) {
  const Ref<Object> widget = Widget("widget", canvas)->object();
  Widget("child", widget, {40, 40});
  // Sits on the parent, so what happens on the child has to travel up to it.
  struct Press : PointerTarget {
    void OnPointerDown(const PointerEvent&) override { seen += "down "; }
    void OnPointerUp(const PointerEvent&) override { seen += "up "; }
    void OnPointerExit(const PointerEvent&) override { seen += "exit "; }
    void OnPointerClick(const PointerEvent&) override { seen += "click "; }
    std::string seen;
  };
  std::string& seen = widget->Add<Press>()->seen;
  struct Case {
    const char* name;
    std::vector<Vec2> way;
    const char* seen;
  };
  // The widget reaches 50 to each side and the child 20. Going from the child to 30 stays on the
  // widget and is no exit; at 80 it is one, and a release there gives no click. Coming back before
  // the release makes it a click again.
  for (const Case& c : {Case{"tap on a child", {{0, 0}, {30, 0}}, "down up click "},
                        Case{"released outside", {{0, 0}, {80, 0}}, "down exit up "},
                        Case{"out and back", {{0, 0}, {80, 0}, {0, 0}, {0, 0}}, "down exit up click "},
                        Case{"pressed outside", {{80, 0}, {0, 0}}, ""}}) {
    SCOPED_TRACE(c.name);
    seen.clear();
    Down(c.way.front());
    // The way includes the place of the press, so the first move covers no distance and must
    // report nothing.
    for (Vec2 at : c.way) Move(at);
    Up(c.way.back());
    EXPECT_EQ(seen, c.seen);
  }
  const Ref<PointerEvents> events = Widget("dragged", canvas)->object()->Add<PointerEvents>();
  std::vector<Vec2> drags;
  events->OnDrag([&](const PointerEvent& event) { drags.push_back(event.moved); });
  Down({0, 0});
  Move({8, 0});
  Move({20, 0});
  Move({20, 5});
  Up({20, 5});
  // The first 8 units are still too few for a drag. When it begins, just the last step counts, 20
  // - 8 = 12, and not the whole way from the press.
  EXPECT_THAT(drags, ElementsAre(Vec2(12, 0), Vec2(0, 5)));
}

TEST_F(UiTest, TheInterfaceIsAskedBeforeItsOwnTapCloses) {
  const Ref<Object> page = Widget("page", canvas, {200, 200})->object();
  page->Add<Button>()->OnClick([&] { Destroy(page); });
  struct Asker : Component {
    void OnFrame() override {
      // Asks within the same frame that handles the press or release, which is the moment game
      // code would ask.
      if (Input::PointerDown() || Input::PointerUp()) answers.push_back(Pointer::OverInterface());
      if (Input::TouchCount()) fingers.push_back(Pointer::OverInterface(4));
    }
    std::vector<bool> answers, fingers;
  };
  const Ref<Asker> asker = NewObject("asker")->Add<Asker>();
  EXPECT_FALSE(Pointer::OverInterface());
  Frame();
  Tap({300, 0});
  Tap({0, 0});
  Tap({0, 0});
  // Two answers a tap. The second tap closes the page on release, yet that release still counts as
  // over the interface; the third finds nothing there.
  EXPECT_THAT(asker->answers, ElementsAre(false, false, true, true, false, false));

  Widget("page", canvas, {200, 200});
  Input::FeedTouch(4, TouchPhase::Began, Pixel({0, 0}));
  Frame();
  Input::FeedTouch(4, TouchPhase::Moved, Pixel({300, 0}));
  Frame();
  // Goes by the finger's own place: on the page when it lands, off it after the move.
  EXPECT_THAT(asker->fingers, ElementsAre(true, false));
}

class ScrollTest : public UiTest {
 protected:
  // Ten rows of 100 in a view of 300.
  void SetUp() override {
    // Has to come first, as it starts the engine and makes the canvas the view hangs from.
    UiTest::SetUp();
    view = NewObject("view", canvas);
    view->Add<Rect>()->SetSize({200, 300});
    content = NewObject("Content", view);
    content->Add<Rect>()->SetWidth(200);
    // Gives the content its height, 10 * 100 = 1000, so 700 of it lie outside the view.
    content->Add<LayoutGroup>();
    scroll = view->Add<ScrollView>();
    AddRows(10);
    // Lets the new rows and the view settle before a test feeds input.
    Frame(2);
  }
  void AddRows(int count) {
    for (int i = 0; i < count; ++i)
      Widget("row", content, {200, 100})->object()->Add<Button>()->OnClick([this] { ++clicks; });
  }
  // Takes the content's position as its upper edge, which rests at the view's upper edge, 150
  // above the centre.
  float Top() const { return content->Position().y - 150; }  // how far the content was pushed up

  Ref<Object> view, content;
  Ref<ScrollView> scroll;
  int clicks = 0;
};

TEST_F(ScrollTest, ADragBelongsToTheListAndATapToItsRow) {
  Tap({0, 100});
  EXPECT_EQ(clicks, 1);
  Down({0, -100});
  Move({0, -92});
  // 8 units do not make a drag yet, so the list stays and the press could still become a click.
  EXPECT_EQ(Top(), 0);
  Move({0, 0});
  Move({0, 100});
  // From -92 to 100: the 8 units before the drag began are not made up for.
  EXPECT_NEAR(Top(), 192, 0.01);
  Up({0, 100});
  // The release ends a drag, so the row under the finger gets no click.
  EXPECT_EQ(clicks, 1);
  Frame(5);
  EXPECT_GT(Top(), 200) << "glides on";

  scroll->SetEnabled(false);
  // Read after switching off, with the list still gliding, so this also shows that the glide has
  // stopped.
  const float top = Top();
  Down({0, -100});
  Move({0, 0});
  Up({0, 0});
  EXPECT_EQ(Top(), top);
}

TEST_F(ScrollTest, PositionsRunFromTopToBottomAndSpringBackBetweenThem) {
  std::vector<float> told;
  scroll->OnChange([&](Vec2 position) { told.push_back(position.y); });
  EXPECT_EQ(scroll->NormalizedPosition(), Vec2(1, 1));
  scroll->SetVerticalPosition(0.5f);
  // Half of the 700 that can be scrolled; 1 is the top and 0 the end.
  EXPECT_EQ(Top(), 350);
  Frame(2);
  // Told once for the change, although two frames have passed.
  EXPECT_THAT(told, ElementsAre(0.5f));
  scroll->SetVerticalPosition(0);
  EXPECT_EQ(Top(), 700);

  Down({0, -100});
  Move({0, 0});
  Move({0, 100});
  EXPECT_GT(Top(), 700) << "elastic";
  Up({0, 100});
  // Two seconds for the spring, which must end exactly at the limit.
  Frame(100);
  EXPECT_EQ(Top(), 700);

  // Puts the pointer over the view, as the wheel goes to what is under it.
  Input::FeedMove(Pixel({0, 0}));
  Input::FeedWheel(-3);
  Frame();
  EXPECT_EQ(Top(), 700) << "the wheel stops at the end";
  Input::FeedWheel(1);
  Frame();
  EXPECT_LT(Top(), 700);
}

TEST_F(ScrollTest, AListThatFitsStaysAtTheTopAndHasReachedItsEnd) {
  content->DestroyChildren();
  AddRows(2);
  Frame(100);
  EXPECT_EQ(Top(), 0);
  // With nothing to scroll the vertical position reads 0, the end, although the content stands at
  // the top. Code that waits for the end of a list gets its answer even when the list is short.
  EXPECT_EQ(scroll->NormalizedPosition(), Vec2(1, 0));
  Down({0, 0});
  Move({0, 100});
  Up({0, 100});
  Frame(100);
  EXPECT_NEAR(Top(), 0, 0.01);
}

std::vector<std::string> Lines(const TextLayout& layout) {
  std::vector<std::string> lines;
  // Must differ from the height of the first run, or lines.back() would be called on an empty
  // vector.
  float y = 1;
  for (const TextRun& run : layout.runs) {
    // Runs at the same height belong to one line. A line without runs leaves no entry, so an empty
    // one does not show in the result.
    if (run.at.y != y) lines.emplace_back();
    y = run.at.y;
    lines.back() += run.text;
  }
  return lines;
}

TEST(TextLayoutTest, BreaksLinesWhereReadersExpectIt) {
  struct Case {
    const char* name;
    const char* text;
    float width;
    std::vector<std::string> lines;
  };
  // A Chinese character is as wide as the font size, 10, so 45 holds four. Where the fifth is a
  // full stop, the fourth goes down with it; an opening bracket moves down with what it encloses.
  // A width of 65 would hold six, but the break after the comma is preferred.
  for (const Case& c : {
           Case{"between Chinese characters", "欢迎来到度假村", 45, {"欢迎来到", "度假村"}},
           Case{"between phrases", "你好，欢迎来到", 65, {"你好，", "欢迎来到"}},
           Case{"no full stop in front", "欢迎来到。度假村", 45, {"欢迎来", "到。度假", "村"}},
           Case{"no open bracket at the end", "欢迎来（到）", 45, {"欢迎来", "（到）"}},
           Case{"between words", "the lucky wheel", 60, {"the lucky", "wheel"}},
           Case{"within a word too long", "wwwwwwww", 30, {"www", "www", "ww"}},
           Case{"mixed", "level12升级", 40, {"level12", "升级"}},
           Case{"narrower than any character", "升级", 1, {"升", "级"}},
           Case{"asked for", "a\n\nb", kNoLimit, {"a", "b"}},
           Case{"bytes that are no text", "a\xff\xe4z", kNoLimit, {"a\xff\xe4z"}},
       }) {
    SCOPED_TRACE(c.name);
    TextLayout layout;
    LayOut(layout, c.text, {.size = 10}, c.width);
    EXPECT_EQ(Lines(layout), c.lines);
    // A character is placed even if it is wider than the limit, so a line may reach 10 where the
    // width is 1.
    EXPECT_LE(layout.size.x, std::max(c.width, 10.0f) + 0.01f);
  }
  TextLayout centred;
  // 130 would hold more than the first line shows; the break goes where the phrase ends, so that
  // no short rest is left below.
  LayOut(centred, "it recharges faster for a minute\n你好", {.size = 10}, 130, 0.5f);
  EXPECT_EQ(Lines(centred), (std::vector<std::string>{"it recharges faster", "for a minute", "你好"}));
  // The same layout is used again, so laying out has to clear the runs of the text before.
  LayOut(centred, "金条只能在游戏中使用，不能兑换。", {.size = 10}, 130, 0.5f);
  EXPECT_EQ(Lines(centred), (std::vector<std::string>{"金条只能在游戏中使用，", "不能兑换。"}));
}

TEST(TextLayoutTest, TagsChangeTheLookAndOthersAreShown) {
  TextLayout layout;
  LayOut(layout, "花费<color=#ff0000>12<size=20><b>金</b></size></color>了<i>x</i> 1<2</color>", {.size = 10});
  struct Run {
    const char* text;
    // Green tells the red of the tag, 0, from the white default, 1.
    float x, size, green;
    bool bold;
  };
  // Each closing tag brings back the look from before its opening one. An unknown tag and a lone <
  // are shown as text, while the last closing tag, which has no partner, vanishes. The bold
  // character takes 20, as a plain one would.
  const Run runs[] = {{"花费", 0, 10, 1, false},
                      {"12", 20, 10, 0, false},
                      {"金", 31.1f, 20, 0, true},
                      {"了<i>x</i> 1<2", 51.1f, 10, 1, false}};
  ASSERT_EQ(layout.runs.size(), std::size(runs));
  for (size_t i = 0; i < std::size(runs); ++i) {
    SCOPED_TRACE(runs[i].text);
    const TextRun& run = layout.runs[i];
    EXPECT_EQ(run.text, runs[i].text);
    EXPECT_NEAR(run.at.x, runs[i].x, 0.01);
    EXPECT_EQ(run.size, runs[i].size);
    EXPECT_EQ(run.color.g, runs[i].green);
    EXPECT_EQ(run.bold, runs[i].bold);
  }
  // The largest size in the line decides its height: 1.2 * 20.
  EXPECT_EQ(layout.size.y, 24);
}

TEST_F(UiTest, TextsStandWhereTheyAreAlignedAndShrinkToFit) {
  struct Case {
    const char* align;
    Vec2 corner;  // upper left one of the first line
  };
  // The text is 40 x 24 in a box of 100 x 60. For bottom-right that puts its left edge at 50 - 40
  // = 10 and its top at -30 + 24 = -6.
  for (const Case& c : {Case{"center", {-20, 12}}, Case{"top-left", {-50, 30}}, Case{"bottom-right", {10, -6}}}) {
    SCOPED_TRACE(c.align);
    const Asset<Template> made = ReadTemplate(
        std::string("<text text=\"金币\" size=\"100,60\" font-size=\"20\" align=\"") + c.align + "\"/>", "text.xml");
    const TextLayout& layout = Instantiate(made->Root(), canvas)->Get<Text>()->Layout();
    EXPECT_EQ(layout.start, c.corner);
    EXPECT_EQ(layout.runs.at(0).at.x, c.corner.x);
  }
  const Asset<Template> made =
      ReadTemplate("<text text=\"恭喜发财\" size=\"64,20\" font-size=\"40\" best-fit=\"true\"/>", "text.xml");
  const Ref<Text> text = Instantiate(made->Root(), canvas)->Get<Text>();
  // Four characters in 64 allow 16 each, and a line of 16 is 19.2 high, which still fits into 20.
  EXPECT_EQ(text->Layout().runs.at(0).size, 16);
  text->SetText("发");
  EXPECT_EQ(text->Layout().runs.at(0).size, 16) << "height decides";
  text->Get<Rect>()->SetSize({100, 40});
  text->SetText("恭喜发财大吉利");
  // Seven characters fit one line of 100 at size 14. Two lines would allow 16, but with six on the
  // first and a single one on the second.
  EXPECT_EQ(text->Layout().lines, 1) << "no line for a last letter when the others lose next to nothing";
  text->SetText("恭喜\n发财");
  EXPECT_LE(text->Layout().size.y, 40) << "two lines whatever their size";
}

TEST_F(UiTest, AFieldTakesWhatIsTypedWhileItIsSelected) {
  const Asset<Template> page = ReadTemplate(R"(<image name="field" size="300,50">
      <text name="Text" size="300,50"/><text name="Placeholder"/><InputField limit="4"/></image>)",
                                            "field.xml");
  const Ref<Object> object = Instantiate(page->Root(), canvas), hint = object->Find("Placeholder");
  const Ref<Text> label = object->Find("Text")->Get<Text>();
  const Ref<InputField> field = object->Get<InputField>();
  std::vector<std::string> changes;
  field->OnChange([&](const std::string& text) { changes.push_back(text); });
  // Releases the key in a frame of its own, so the next call counts as a new press.
  const auto type = [](std::string_view text, Key key = Key::None) {
    Input::FeedText(text);
    Input::FeedKey(key, true);
    Frame();
    Input::FeedKey(key, false);
    Frame();
  };
  // The field is not selected yet, so this must leave no trace, not even among the changes.
  type("no");
  EXPECT_EQ(field->GetText(), "");
  Tap({0, 0});
  EXPECT_EQ(Pointer::SelectedObject(), object);
  type("<b>升\n");
  // What is typed is shown as it is: the tag stays visible instead of making the text bold.
  EXPECT_EQ(label->Layout().words, "<b>升");
  EXPECT_FALSE(hint->Active());
  type("x");
  EXPECT_EQ(field->GetText(), "<b>升") << "four characters are the limit";
  // From here on the caret matters: Backspace leaves <b>, Left steps before the bracket, the new
  // character goes in there, and Delete removes the bracket behind it.
  type("", Key::Backspace);
  type("", Key::Left);
  type("级", Key::None);
  type("", Key::Delete);
  EXPECT_EQ(field->GetText(), "<b级");
  // Tapping elsewhere gives up the selection, and coming back selects the whole text, so typing
  // replaces it.
  Tap({0, 300});
  Tap({0, 0});
  type("12");
  EXPECT_EQ(field->GetText(), "12") << "in place of what was there";
  // A second tap on a field already selected drops that marking, so the next character is added.
  Tap({0, 0});
  type("3");
  EXPECT_EQ(field->GetText(), "123");
  Tap({0, 300});
  type("y");
  EXPECT_EQ(field->GetText(), "123");
  EXPECT_FALSE(Pointer::SelectedObject());
  EXPECT_EQ(label->object()->ChildCount(), 0) << "the caret is gone";
  // One entry for each real change. The refused fifth character and what was typed without a
  // selection are absent, and the replacement is told once.
  EXPECT_THAT(changes, ElementsAre("<b>升", "<b>", "<b级>", "<b级", "12", "123"));
}

TEST_F(UiTest, ControlsShowAndTellTheirValue) {
  const Ref<Object> bar = Widget("bar", canvas, {200, 20})->object();
  const Asset<Template> made = ReadTemplate(
      "<slider size=\"200,20\" max=\"10\" fill=\"Fill\" handle=\"Handle\"><image name=\"Fill\"/><image name=\"Handle\" "
      "size=\"20,20\"/></slider>",
      "slider.xml");
  const Ref<Slider> slider = Instantiate(made->Root(), bar)->Get<Slider>();
  std::vector<float> values;
  slider->OnChange([&](float value) { values.push_back(value); });
  Down({-50, 0});
  Move({0, 0});
  Move({300, 0});
  Up({300, 0});
  slider->SetValue(-3);
  // The track runs from -100 to 100 for 0 to 10, so -50 gives 2.5. A pointer beyond the end and a
  // value below the least are brought back to 10 and 0.
  EXPECT_THAT(values, ElementsAre(2.5f, 5, 10, 0));
  slider->SetValue(7.5f);
  EXPECT_EQ(slider->object()->Child(0)->Get<Image>()->FillAmount(), 0.75f);
  // 0.75 of 200 from the left edge at -100.
  EXPECT_EQ(slider->object()->Child(1)->LocalPosition().x, 50);
  // Removes the slider, which would otherwise lie in the middle of the places tapped below.
  Destroy(bar);

  const Ref<Dropdown> choice = Widget("choice", canvas, {200, 40}, {0, 100})->object()->Add<Dropdown>();
  choice->AddOptions({"bar", "spa", "ski"});
  // Made later and reaching up to 90, it covers the place where the options open, so the open list
  // has to come in front of it. The tap at 100 still meets the dropdown itself.
  Widget("above", canvas, {200, 400}, {0, -110});
  Tap({0, 100});
  // The options hang below the dropdown, which ends at 80, in rows of 40: 20 is the middle of the
  // second one.
  Tap({0, 20});
  EXPECT_EQ(choice->Value(), 1);
  EXPECT_FALSE(choice->Open());
  Tap({0, 100});
  EXPECT_TRUE(choice->Open());
  // A tap beside the list closes it and leaves the choice as it was.
  Tap({300, 0});
  EXPECT_FALSE(choice->Open());
  choice->SetValue(9);
  // Beyond the last option the value is brought back to it, index 2 of three.
  EXPECT_EQ(choice->Value(), 2);
}

}  // namespace
}  // namespace engine
