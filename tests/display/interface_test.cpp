/*
 * Draws small scenes and checks single pixels of widgets, the extent of texts and the width of
 * outlines. Widgets are built from XML with Add, drawn with Draw and destroyed where another scene
 * follows in the same test. Expected places follow from the scale: 400 units are 100 pixels around
 * the middle of the picture at 135, 240.
 */
#include "engine/drawing/sprite.h"
#include "engine/ui.h"
#include "tests/display/picture.h"

using engine::FindAsset;
using engine::ShareAsset;
using engine::Sprite;

namespace {

constexpr Picture::Pixel kBlack{0, 0, 0}, kWhite{255, 255, 255}, kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};

class InterfaceTest : public PictureTest {
 protected:
  // Both sprites are 60 units wide in plain colours, so one pixel tells which part is shown. The
  // border of 20 marks the red rim of the frame, which must not be stretched.
  static std::vector<engine::Asset<Sprite>> Sprites() {
    const auto sprite = [](const char* name, const std::string& inside, const char* more = "") {
      return std::make_shared<Sprite>(name,
                                      "<svg width=\"60\" height=\"60\" " + std::string(more) + ">" + inside + "</svg>");
    };
    return {
        sprite("halves",
               R"(<rect width="30" height="60" fill="#ff0000"/><rect x="30" width="30" height="60" fill="#0000ff"/>)"),
        sprite(
            "frame",
            R"(<rect width="60" height="60" fill="#ff0000"/><rect x="20" y="20" width="20" height="20" fill="#00ff00"/>)",
            "data-border=\"20\"")};
  }

  std::vector<engine::Asset<Sprite>> sprites_ = Sprites();
};

}  // namespace

// Widgets on a canvas of 1080 x 1920 units, four to a pixel; places in pixels from the upper left corner.
TEST_F(InterfaceTest, ShowsWidgetsWhereTheyAre) {
  // The XML names sprites and material, so they have to be shared before the widgets are built.
  for (const auto& sprite : sprites_) ShareAsset(sprite);
  const auto grey = std::make_shared<engine::Material>("grey", "UI/Gray");
  ShareAsset(grey);
  // Covers 85 to 185 across and 190 to 290 down, so 87 lies inside, while 82 and 293 lie outside.
  const std::string white = "<image size=\"400,400\" takes-taps=\"false\"";
  struct Place {
    int x, y;
    Picture::Pixel color;
  };
  struct Case {
    const char* name;
    std::string widgets;
    std::vector<Place> places;
  };
  // The rim of 20 units takes 5 pixels, 85 to 90, so 87 is red and 92 green. A fill of 0.25 ends
  // at 110, between the two places asked for. The clock starts at the top and leaves the upper
  // left quarter empty at 0.75. The mask of 200 units lets 110 to 160 through, and the hole of 100
  // units removes about 122 to 148. Half of 255 gives 128, and pure red turns into a grey of 77.
  for (const Case& c : {
           Case{"an even area",
                white + "/>",
                {{135, 240, kWhite}, {87, 192, kWhite}, {82, 240, kBlack}, {135, 293, kBlack}}},
           {"a picture", white + " sprite=\"halves\"/>", {{110, 240, kRed}, {160, 240, kBlue}}},
           {"turned by half", white + " sprite=\"halves\" rot=\"0,0,180\"/>", {{110, 240, kBlue}, {160, 240, kRed}}},
           {"a frame keeps its rim",
            white + " sprite=\"frame\" sliced=\"true\"/>",
            {{87, 192, kRed}, {92, 197, kGreen}, {135, 240, kGreen}, {182, 287, kRed}}},
           {"filled from the left", white + " fill=\"0.25\"/>", {{100, 240, kWhite}, {115, 240, kBlack}}},
           {"filled like a clock",
            white + " fill=\"0.75\" fillFrom=\"clock\"/>",
            {{160, 200, kWhite}, {160, 280, kWhite}, {110, 280, kWhite}, {110, 200, kBlack}}},
           {"behind a mask",
            "<panel size=\"200,200\"><Mask/>" + white + "/></panel>",
            {{135, 240, kWhite}, {105, 240, kBlack}, {135, 270, kBlack}}},
           {"a hole in a mask",
            "<panel size=\"400,400\"><Mask/><panel size=\"100,100\"><CutOut/></panel>" + white + "/></panel>",
            {{135, 240, kBlack}, {115, 240, kWhite}, {135, 260, kWhite}, {90, 195, kWhite}}},
           {"half faded",
            "<panel size=\"1,1\"><FadeGroup alpha=\"0.5\"/>" + white + "/></panel>",
            {{135, 240, {128, 128, 128}}}},
           {"without its colours", white + " color=\"#ff0000\" material=\"grey\"/>", {{135, 240, {77, 77, 77}}}},
           {"the later one covers", white + "/>" + white + " color=\"#0000ff\"/>", {{135, 240, kBlue}}},
           {"unless the order says otherwise",
            "<canvas order=\"1\" overrideSorting=\"true\">" + white + " color=\"#ff0000\"/></canvas>" + white + "/>",
            {{135, 240, kRed}}},
       }) {
    SCOPED_TRACE(c.name);
    const auto canvas = Add("<canvas>" + c.widgets + "</canvas>");
    const Picture picture = Draw();
    for (const Place& place : c.places)
      EXPECT_LE(Apart(picture.At(place.x, place.y), place.color), 3)
          << place.x << "," << place.y << " shows " << picture.At(place.x, place.y);
    // Otherwise the next case would be drawn together with this one.
    Destroy(canvas);
  }
}

namespace {

// The rectangle around everything that is brighter than black.
struct Ink {
  // The edges start the wrong way round, so the first bright pixel sets all four. Without any,
  // right - left is far below zero and no expected width fits.
  int left = 10000, top = 10000, right = -1, bottom = -1, pixels = 0;
};
Ink InkOf(const Picture& picture) {
  Ink ink;
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      // Against black this is the strongest channel, so green letters count like white ones, while
      // faint edges below 100 don't.
      if (Apart(picture.At(x, y), kBlack) < 100) continue;
      ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x), std::max(ink.bottom, y),
             ink.pixels + 1};
    }
  }
  return ink;
}

}  // namespace

TEST_F(InterfaceTest, TextsFillTheirLines) {
  const auto canvas = Add(R"(<canvas><text name="Text" size="1000,200" font-size="160"/></canvas>)");
  const auto text = canvas->Find("Text")->Get<engine::Text>();
  struct Case {
    const char* text;
    int width, height;  // of what is seen, in pixels
  };
  // A font size of 160 units is 40 pixels. The size tag halves it to 80, and the letter shrinks
  // from 37 by 36 to 18 by 18 pixels.
  for (const Case& c :
       {Case{"度假村", 118, 38}, Case{"国", 37, 36}, Case{"HHHH", 108, 29}, Case{"<size=80>国</size>", 18, 18}}) {
    SCOPED_TRACE(c.text);
    text->SetText(c.text);
    const Ink ink = InkOf(Draw());
    EXPECT_NEAR(ink.right - ink.left, c.width, 4);
    EXPECT_NEAR(ink.bottom - ink.top, c.height, 4);
    // Texts are centred, so the middle of the ink lies within 3 pixels of 135.
    EXPECT_NEAR((ink.left + ink.right) / 2, kWidth / 2, 3);
  }
  text->SetText("<color=#00ff00>国</color>");
  const Ink ink = InkOf(Draw());
  // An empty picture would pass the check of colours below, so there has to be ink first.
  EXPECT_GT(ink.pixels, 300);
  const Picture picture = Draw();
  // Holds for the soft edges of the letter too: they may be darker green, but not tinted.
  for (const Picture::Pixel& pixel : picture.pixels) EXPECT_LT(pixel.r + pixel.b, 6);
}

TEST_F(InterfaceTest, OutlinesLieEvenlyAroundLetters) {
  const std::string text = R"(<canvas><text size="1000,200" font-size="160" text="国">)";
  const auto canvas = Add(text + "</text></canvas>");
  const Ink plain = InkOf(Draw());
  // Only the outlined text may be in the second picture.
  Destroy(canvas);
  Add(text + R"(<Outline color="#ffffff" width="12"/></text></canvas>)");
  const Ink outlined = InkOf(Draw());
  // 12 units at four to a pixel are 3 pixels on each side.
  EXPECT_NEAR(plain.left - outlined.left, 3, 1);
  EXPECT_NEAR(outlined.right - plain.right, 3, 1);
  EXPECT_NEAR(plain.top - outlined.top, 3, 1);
  EXPECT_NEAR(outlined.bottom - plain.bottom, 3, 1);
}

// More letters than the display has room for: it begins anew, and no picture lacks any.
TEST_F(InterfaceTest, RunsOutOfRoomWithoutHarm) {
  // At 2000 units a letter is about 500 pixels high, so a few of them use up much room.
  const auto canvas = Add(R"(<canvas><text name="Text" size="1000,2400" font-size="2000"/></canvas>)");
  const auto text = canvas->Find("Text")->Get<engine::Text>();
  for (int i = 0; i < 80; ++i) {
    // 80 different letters in a row, each put into three bytes of UTF-8 by hand: 4, 6 and 6 bits.
    // The first, 0x4e00, becomes e4 b8 80.
    const int letter = 0x4e00 + i;
    text->SetText({static_cast<char>(0xe0 | letter >> 12), static_cast<char>(0x80 | (letter >> 6 & 63)),
                   static_cast<char>(0x80 | (letter & 63))});
    // A letter that was lost would leave the picture black, with no ink at all.
    EXPECT_GT(InkOf(Draw()).pixels, 1000) << text->GetText();
  }
}
