/*
 * Draws small scenes into pictures and checks single pixels, so cameras, lights, meshes, figures,
 * sprites and widgets are tested through what reaches the screen. The fixture supplies a main
 * camera and a sun; its tests add objects with Put or Add, call Draw, and read points through At,
 * which takes metres. Is compares hues and Light compares brightness, because shading changes the
 * exact values. The points follow from where objects and camera stand, so moving one means working
 * out the points again. The last test does without the fixture and draws a whole map in a display
 * of its own.
 */
#include <set>

#include "engine/motion/animator.h"
#include "engine/ui.h"
#include "tests/display/picture.h"
#include "tests/world/real_map.h"

using engine::Asset;
using engine::Color;
using engine::Instantiate;
using engine::Mesh;
using engine::NewObject;
using engine::Ref;
using engine::Shape;
using engine::ShareAsset;
using engine::Vec3;

namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kYellow{1, 1, 0, 1};

Asset<Mesh> Box(Vec3 size, Color color, float alpha = 1, float glow = 0) {
  return std::make_shared<Mesh>("box",
                                std::vector<Shape>{{.size = size, .color = color, .glow = glow, .alpha = alpha}});
}

// Looks north from the ground: a metre is 40 pixels, the middle of the picture is the world's origin.
class SceneTest : public PictureTest {
 protected:
  // The sun is tilted 60 degrees about x, so it shines down and to the north. The shadow test
  // relies on this angle.
  SceneTest() {
    Add(R"(<node tag="MainCamera" pos="0,0,-20"><Camera size="6" background="#204060"/></node>)");
    Add(R"(<node rot="60,0,0"><Light kind="0"/></node>)");
  }
  static Ref<engine::MeshRenderer> Put(Vec3 at, const Asset<Mesh>& mesh) {
    const auto renderer = NewObject("Thing")->Add<engine::MeshRenderer>();
    renderer->SetMesh(mesh);
    renderer->object()->SetPosition(at);
    return renderer;
  }
  // Picture rows count downwards, so y is subtracted: (2, -1.5) is read 80 pixels right of the
  // middle and 60 below it.
  static Picture::Pixel At(const Picture& picture, float x, float y) {
    return picture.At(kWidth / 2 + static_cast<int>(x * 40), kHeight / 2 - static_cast<int>(y * 40));
  }
  static int Light(Picture::Pixel pixel) { return pixel.r + pixel.g + pixel.b; }
  // A channel counts as lit when it exceeds half of the brightest one, and the lit channels must
  // be just those above zero in the colour. A pixel of 200, 90, 20 is red, since only 200 is over
  // 100; with 110 for green it would be yellow. Pixels with nothing above 60 match no colour, as
  // their hue says too little.
  static bool Is(Picture::Pixel pixel, Color color) {  // whatever the light
    const int most = std::max({pixel.r, pixel.g, pixel.b});
    return most > 60 && (pixel.r > most / 2) == (color.r > 0) && (pixel.g > most / 2) == (color.g > 0) &&
           (pixel.b > most / 2) == (color.b > 0);
  }
};

}  // namespace

TEST_F(SceneTest, ShowsMeshesInColourAndLight) {
  Put({-2, 0, 0}, Box({1, 1, 1}, kRed));
  // The shape takes its colour from entry 1 of the renderer's list, hence green. The next palette
  // gets no list, so its shape must fall back on its own blue.
  const auto palette = Put({2, 0, 0}, std::make_shared<Mesh>("palette", std::vector<Shape>{{.slot = 1}}));
  palette->SetColors({kRed, kGreen});
  Put({2, -1.5f, 0}, std::make_shared<Mesh>("palette", std::vector<Shape>{{.color = kBlue, .slot = 0}}));
  // The blue bar reaches from x -3 to 3 behind a half transparent red box. At x 0 both colours
  // must come through, at x 2 only the blue.
  Put({0, 3, 1}, Box({6, 1, 1}, kBlue));
  Put({0, 3, -1}, Box({1, 1, 1}, kRed, 0.5f));
  // The camera leaves out the Water layer, so this box must not appear and the background is
  // expected at the origin.
  Put({0, 0, 0}, Box({1, 1, 1}, kYellow))->object()->SetLayer("Water");
  Put({0, -3, 0}, Box({6, 1, 1}, {1, 1, 1, 1}));
  // The glowing plate lies just in front of the white bar, whose front is at z -0.5. The bar's
  // other end, at x 2, is the measure for how much brighter it is.
  Put({-2, -3, -0.6f}, Box({1, 1, 0.1f}, {1, 1, 1, 1}, 1, 1));
  const auto eye = engine::Camera::Main();
  eye->SetLayers(~engine::Layers({"Water"}));
  for (const bool flat : {true, false}) {
    SCOPED_TRACE(flat ? "orthographic" : "perspective");
    eye->SetOrthographic(flat);
    // From 20 metres away, half of 33.4 degrees spans 20 * tan(16.7°) = 6 metres, the camera's
    // orthographic size. The same points therefore fit both projections for things near z 0.
    eye->SetFieldOfView(33.4f);
    const Picture picture = Draw();
    EXPECT_TRUE(Is(At(picture, -2, 0), kRed)) << At(picture, -2, 0);
    EXPECT_TRUE(Is(At(picture, 2, 0), kGreen)) << At(picture, 2, 0);
    EXPECT_TRUE(Is(At(picture, 2, -1.5f), kBlue)) << "its own colour: " << At(picture, 2, -1.5f);
    EXPECT_TRUE(Is(At(picture, 2, 3), kBlue)) << At(picture, 2, 3);
    EXPECT_GT(At(picture, 0, 3).r, 60);
    EXPECT_GT(At(picture, 0, 3).b, 60);
    EXPECT_LE(Apart(At(picture, 0, 0), {0x20, 0x40, 0x60}), 2);
    EXPECT_GT(Light(At(picture, -2, -3)), Light(At(picture, 2, -3)) + 100);
  }
}

TEST_F(SceneTest, SunsLampsAndShadowsLightTheGround) {
  const auto eye = engine::Camera::Main()->object();
  // Seen from above, north is up in the picture, so the second number given to At is now z.
  eye->SetPosition({0, 20, 0});
  eye->SetEuler({90, 0, 0});
  Put({0, -0.5f, 0}, Box({40, 1, 40}, {1, 1, 1, 1}));
  // The box fills heights 1 to 2. Under the 60 degree sun a shadow moves north by 0.58 metres per
  // metre of height, so it covers z 0.08 to 1.65 on the ground. The point at 0.9 lies inside it
  // and clear of the box itself, while x 2 is outside.
  Put({0, 1.5f, 0}, Box({1, 1, 1}, {1, 1, 1, 1}));
  // Looked up before the lamp is added, while the fixture's sun is the only light.
  const auto sun = engine::FindFirst<engine::Light>();
  const Picture day = Draw();
  EXPECT_LT(Light(At(day, 0, 0.9f)), Light(At(day, 2, 0.9f)) - 80) << "no shadow north of the box";
  EXPECT_GT(Light(At(day, 2, 0.9f)), 600);

  sun->SetColor({0.2f, 0.2f, 0.4f, 1});
  // The ground right below the lamp is 3 metres away, just its range, and must still be lit
  // clearly and warmly. The point (2, 4) is almost 8 metres from the lamp and shows only the dim
  // bluish sun.
  Add(R"(<node pos="0,3,-3"><Light kind="1" color="#ffcc66" range="3"/></node>)");
  const Picture night = Draw();
  EXPECT_LT(Light(At(night, 2, 4)), 300);
  EXPECT_GT(At(night, 2, 4).b, At(night, 2, 4).r);
  EXPECT_GT(Light(At(night, 0, -3)), Light(At(night, 2, 4)) + 200);
  EXPECT_GT(At(night, 0, -3).r, At(night, 0, -3).b);
}

// A figure seen from its side: it looks to the left.
TEST_F(SceneTest, FiguresDoWhatTheirNumberSays) {
  // The shape hangs from its joint, from 0 down to -0.6, so turning the joint swings it like a
  // real limb.
  const auto limb = [](int number, Color color) {
    return Shape{.at = {0, -0.3f, 0}, .size = {0.2f, 0.6f, 0.2f}, .color = color, .limb = number};
  };
  // The last number of a limb is the index of its parent: the shin hangs on limb 0, the arm on
  // limb 2. The hip is at 1.2 and the knee 0.6 below, so the foot just touches the ground; the
  // shoulder is at 1.2 + 0.8 = 2.
  const auto figure = std::make_shared<Mesh>(
      "figure",
      std::vector<Shape>{
          limb(0, kRed), limb(1, kYellow), limb(3, kGreen), {.size = {0.2f, 0.3f, 0.2f}, .color = kBlue, .limb = 2}},
      std::vector<engine::Limb>{{"leg_r", {0, 1.2f, 0}},
                                {"shin_r", {0, -0.6f, 0}, 0},
                                {"body", {0, 1.2f, 0}},
                                {"arm_r", {0.2f, 0.8f, 0}, 2}});
  const auto body = Put({0, 0, 0}, figure)->object();
  body->SetEuler({0, 270, 0});
  const auto animator = body->Add<engine::Animator>();
  struct Case {
    const char* name = nullptr;
    int play = 0;
    float forward = 0, up = 0;  // metres from its feet
    Color color;
  };
  // The points follow from the joints. Standing, the thigh's middle is at 1.2 - 0.3 = 0.9;
  // sitting, the thigh points forward at height 1.2 and the shin hangs 0.6 in front of the hip.
  for (const Case& c : {Case{"stands", 2, 0, 0.9f, kRed},
                        {"stands", 2, 0, 0.3f, kYellow},
                        {"sits on its seat", 3, 0.4f, 1.2f, kRed},
                        {"its shins hang down", 3, 0.6f, 0.9f, kYellow},
                        {"holds cards", 7, 0.45f, 1.85f, kGreen},
                        {"deals", 16, 0.3f, 1.75f, kGreen},
                        {"cheers", 39, 0.05f, 2.4f, kGreen},
                        {"lies", 41, -0.3f, 0.45f, kRed}}) {
    SCOPED_TRACE(c.name);
    animator->SetInteger("play", c.play);
    // Half a second passes, so that the pose is reached before the picture is taken.
    for (int frame = 0; frame < 15; ++frame) engine::Engine::Frame(1 / 30.f);
    const Picture picture = Draw();
    bool found = false;  // it moves a little
    // Tries nine points up to 0.15 metres, or 6 pixels, around the expected one. Forward is
    // negated because the figure looks to the left.
    for (const float off : {-0.15f, 0.f, 0.15f})
      for (const float high : {-0.15f, 0.f, 0.15f}) found |= Is(At(picture, -c.forward + off, c.up + high), c.color);
    EXPECT_TRUE(found) << At(picture, -c.forward, c.up);
  }
}

TEST_F(SceneTest, PicturesTextsAndEffectsStandInTheScene) {
  const auto sprite = std::make_shared<engine::Sprite>(
      "sign",
      R"(<svg width="200" height="100"><rect width="100" height="100" fill="#ff0000"/><rect x="100" width="100" height="100" fill="#00ff00"/></svg>)");
  // The node below refers to the sprite by its name, so it has to be shared first.
  ShareAsset(sprite);
  const auto sign = Add(R"(<node pos="0,3,0"><SpriteRenderer sprite="sign"/></node>)");
  Add(R"(<node pos="0,-3,0"><TextMesh text="88" color="#ffff00" size="2"/></node>)");
  Add(R"(<node pos="0,0,0"><ParticleSystem burst="40" life="1,1" speed="0,0" radius="0.5" size="0.6,0.6" colors="#ffffff"/></node>)");
  // Turned by 180 degrees a flat sheet would show its back with the colours swapped. The sign must
  // read the same from both sides.
  for (const float turn : {0.f, 180.f}) {
    sign->SetEuler({0, turn, 0});
    const Picture picture = Draw();
    EXPECT_TRUE(Is(At(picture, -0.5f, 3), kRed)) << "turned by " << turn;
    EXPECT_TRUE(Is(At(picture, 0.5f, 3), kGreen)) << "turned by " << turn;
  }
  const Picture picture = Draw();
  int yellow = 0;
  // A step of 0.025 metres is one pixel, so this walks along one row through the digits. The
  // strokes are thin, so a count is used instead of one fixed point.
  for (float x = -1.5f; x < 1.5f; x += 0.025f) yellow += Is(At(picture, x, -3), kYellow);
  EXPECT_GT(yellow, 10);
  EXPECT_GT(Light(At(picture, 0, 0)), 600);
  // 40 frames last 1.33 seconds, longer than a particle's life of 1, so the burst must be gone.
  for (int frame = 0; frame < 40; ++frame) engine::Engine::Frame(1 / 30.f);
  EXPECT_LE(Apart(At(Draw(), 0, 0), {0x20, 0x40, 0x60}), 2);
}

// A page with a small scene of its own, which only its camera sees.
TEST_F(SceneTest, WidgetsShowWhatAnotherCameraSees) {
  // The box covers y -3 to 5 while the eye sees -4 to 4, so the lowest eighth of its picture stays
  // green. The check at -1.8 falls into that strip.
  const auto page = Add(R"(
<canvas>
  <panel name="Screen" size="640,640"><RawImage/></panel>
  <node name="Box" pos="0,1,0"><MeshRenderer/></node>
  <node name="Eye" pos="0,0,-5"><Camera size="4" target="64,64" background="#00ff00"/></node>
</canvas>)");
  page->Find("Box")->Get<engine::MeshRenderer>()->SetMesh(Box({8, 8, 1}, kRed));
  page->Find("Screen")->Get<engine::RawImage>()->SetTexture(page->Find("Eye")->Get<engine::Camera>()->Target());
  const Picture picture = Draw();
  EXPECT_TRUE(Is(At(picture, 0, 1), kRed)) << At(picture, 0, 1);
  EXPECT_TRUE(Is(At(picture, 0, -1.8f), kGreen)) << At(picture, 0, -1.8f);
  // The box would reach up to here if the main camera saw it too.
  EXPECT_LE(Apart(At(picture, 0, 3), {0x20, 0x40, 0x60}), 2);
}

// It is seen by its own camera alone, and lit by its own light alone, though it stands in the same place.
TEST_F(SceneTest, AStageIsAWorldOfItsOwn) {
  Put({0, -3, 0}, Box({2, 2, 2}, kRed));
  const auto page = Add(R"(<canvas><panel name="Screen" at="0,480" size="640,320"><RawImage/></panel></canvas>)");
  const auto stage = Add(R"(
<node layer="Stage">
  <node name="Box" pos="0,-3,0"><MeshRenderer/></node>
  <node name="Eye" pos="0,-3,-5"><Camera size="2" target="64,32" background="#00ff00"/></node>
  <node rot="60,0,0"><Light kind="0" color="#0000ff"/></node>
</node>)");
  stage->Find("Box")->Get<engine::MeshRenderer>()->SetMesh(Box({3, 3, 1}, {1, 1, 1, 1}));
  page->Find("Screen")->Get<engine::RawImage>()->SetTexture(stage->Find("Eye")->Get<engine::Camera>()->Target());
  const Picture picture = Draw();
  EXPECT_TRUE(Is(At(picture, 0, -3), kRed)) << At(picture, 0, -3);
  // The red box stands nearer to the stage's eye than the white one and would hide it if both
  // shared a world. The white box looks blue only while the main sun does not reach it.
  EXPECT_TRUE(Is(At(picture, 0, 3), kBlue)) << At(picture, 0, 3);
}

// The first map as a player gets to see it, with everything built.
TEST(Resort, IsThere) {
  RealMap map;
  const std::string file = FreshFolder() / "map.png";
  display::Display display({"test", 270, 480, true});
  map.Own("2", true);
  ASSERT_TRUE(map.Enter("2"));
  RealMap::Step(0.5f);
  display.SavePicture(file);
  // On Linux writing to /dev/full fails for lack of space, and that failure must be reported
  // instead of leaving a broken picture unnoticed.
  EXPECT_THROW(display.SavePicture("/dev/full"), std::system_error);
  const Picture picture = Picture::Load(file).Coarse(10);
  std::set<int> colors;
  // Reduces each channel to 8 steps and packs them into one number, so near shades count once:
  // 255, 64, 0 gives 7 * 64 + 2 * 8 + 0 = 464. An empty or nearly uniform picture cannot reach 16
  // of them.
  for (const Picture::Pixel& pixel : picture.pixels) colors.insert(pixel.r / 32 * 64 + pixel.g / 32 * 8 + pixel.b / 32);
  EXPECT_GT(colors.size(), 15u);
  EXPECT_LE(display.DrawCalls(), 200);
}
