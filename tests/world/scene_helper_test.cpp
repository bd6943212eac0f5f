/*
 * Checks how SceneHelper lights up things and regions, and how it tells a tablet from a phone. The
 * tests build renderers by hand, switch highlights on and off through the shared helper, and read
 * the result from the materials and from the object named SelectRegion. What matters throughout is
 * that a new highlight ends the one before it, and that shared materials stay as they were.
 */
#include "world/scene_helper.h"

#include <gmock/gmock.h>

#include "engine/assets/bundle.h"
#include "engine/assets/settings.h"
#include "engine/ui.h"
#include "tests/world/map_test.h"

using engine::Material;
using engine::MeshRenderer;
using engine::Vec3;

namespace {

class SceneHelperTest : public MapTest {
 protected:
  static Ref<MeshRenderer> Thing(std::vector<Asset<Material>> materials) {
    const Ref<MeshRenderer> renderer = engine::NewObject("Thing")->Add<MeshRenderer>();
    renderer->SetMaterials(std::move(materials));
    return renderer;
  }
  // Asks the renderer for its materials each time, since a highlight puts another material in the
  // slot.
  static float Glow(const Ref<MeshRenderer>& renderer, int slot = 0) {
    return renderer->Materials()[slot]->GetColor("_EmissionColor").b;
  }
  SceneHelper& helper = SceneHelper::Instance();
};

}  // namespace

TEST_F(SceneHelperTest, HighlightsPulseAndLeaveNoTrace) {
  const Asset<Material> wood = std::make_shared<Material>("wood", "Wood"),
                        screen = std::make_shared<Material>("screen", "Custom/LEDScreen");
  // One ordinary material, one empty slot and one LED screen: only the first is expected to glow,
  // and the other two must come through unharmed.
  const std::vector<Asset<Material>> before{wood, nullptr, screen};
  const Ref<MeshRenderer> thing = Thing(before), other = Thing({wood});
  // The pulse has to go on while game time stands still.
  engine::Time::SetScale(0);
  // The same thing twice, a null and an object without a renderer must all be bearable in one
  // list.
  helper.EnableHighLight({thing->object(), nullptr, thing->object(), engine::NewObject("Empty")}, 1);
  Step(0.45f);
  EXPECT_GT(Glow(thing), 0.3f);
  EXPECT_EQ(thing->Materials()[2], screen);
  // `other` shares this material, so the glow may only be on a copy.
  EXPECT_FALSE(wood->HasKeyword("_EMISSION"));
  Step(1.2f);
  EXPECT_LT(Glow(thing), 0.2f) << "on the way back";

  helper.EnableHighLight({other->object()}, 2);
  // Lighting up something else gives the first thing its own materials back, the very same
  // pointers, empty slot included.
  EXPECT_EQ(thing->Materials(), before);
  // Destroyed while lit, so switching off has to cope with a thing that is gone.
  engine::Destroy(other->object());
  helper.DisableHightLight();
  EXPECT_TRUE(thing);
}

TEST_F(SceneHelperTest, ARegionIsShownByItsBoxOrItsRoof) {
  rows = {"SceneArea 12 scene_id=5 area_id=bar roof=bar_roof", "Model 1 model=lamp01"};
  Region("bar").AreaMeshData = {{10, 0, 20, ""}, {14, 0, 20, ""}};
  Region("chip_room");
  Open();
  const Ref<Object> select = engine::NewObject("SelectRegion");
  select->Add<MeshRenderer>();
  // Made after Open, because scene->AllModel is the outermost parent. The calls nest from the
  // inside out: the last name here is the nearest to the root.
  const Ref<Object> roof = engine::NewObject(
      "bar_roof", engine::NewObject("KV5_G_wuding", engine::NewObject("KV5_G_dizuo", scene->AllModel)));
  const Ref<MeshRenderer> tiles = roof->Add<MeshRenderer>(),
                          sign = engine::NewObject("bar|Building", roof)->Add<MeshRenderer>();

  helper.SetRegionHighLight("chip_room", true);
  EXPECT_EQ(select->LocalScale(), Vec3(1, 1.5f, 1));
  EXPECT_EQ(select->Position(), scene->GetRegionCentreByName("chip_room"));
  helper.SetRegionHighLight("bar", true);
  EXPECT_FALSE(select->Active());
  EXPECT_TRUE(tiles->Materials()[0]->HasKeyword("_EMISSION"));
  // Being a child of the roof is not enough to glow.
  EXPECT_FALSE(sign->Materials()[0]->HasKeyword("_EMISSION"));
  // A hidden roof cannot show the region, so the box must take over and the tiles lose their glow.
  roof->SetActive(false);
  helper.SetRegionHighLight("bar", true);
  EXPECT_TRUE(select->Active());
  // The cells of bar go from x = 10 to x = 14, which makes five with both ends counted.
  EXPECT_EQ(select->LocalScale().x, 5);
  EXPECT_FALSE(tiles->Materials()[0]->HasKeyword("_EMISSION"));
  helper.SetRegionHighLight("", false);
  EXPECT_FALSE(select->Active());
}

TEST_F(SceneHelperTest, TabletsAreWiderThanTwoToThree) {
  struct Case {
    int width, height;
    bool pad;
  };
  // Width by height gives 0.75, 0.56 and exactly two thirds; the last shows that the limit itself
  // is not a tablet.
  for (const Case& c : {Case{1536, 2048, true}, Case{1080, 1920, false}, Case{1000, 1500, false}}) {
    engine::Screen::SetSize(c.width, c.height);
    EXPECT_EQ(SceneHelper::IsPad(), c.pad) << c.width;
  }
}
