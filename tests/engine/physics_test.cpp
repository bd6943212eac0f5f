/*
 * These tests put colliders into a scene and check casts, sweeps, overlaps, the capsule mover and
 * trigger messages. Small helpers build the objects, and expected numbers follow from their sizes.
 * Two tests use random shapes instead: one compares LineCast with a plain loop over every
 * collider, the other measures the gap along a sweep. Movers are pushed by explicit Move calls and
 * triggers are told by StepPhysics, so no test here runs whole engine frames.
 */
#include "engine/physics/physics.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/engine.h"
#include "engine/random.h"
#include "engine/world.h"

namespace engine {
namespace {

// The size is the full length of the edges: a box of size 2 at x = 5 has its near face at x = 4.
Ref<BoxCollider> Box(const char* name, Vec3 center, Vec3 size, const char* layer = "Default") {
  Ref<Object> object = NewObject(name);
  object->SetPosition(center);
  object->SetLayer(layer);
  Ref<BoxCollider> box = object->Add<BoxCollider>();
  box->SetSize(size);
  return box;
}

// Keeps the default radius, which the cast tests expect to be 0.5.
Ref<SphereCollider> Marker(const char* name, Vec3 center) {
  Ref<Object> object = NewObject(name);
  object->SetPosition(center);
  object->SetLayer("Point");
  return object->Add<SphereCollider>();
}

// Shaped like a guest.
Ref<CapsuleMover> Walker(const char* name, Vec3 feet) {
  Ref<Object> object = NewObject(name);
  object->SetPosition(feet);
  Ref<CapsuleMover> mover = object->Add<CapsuleMover>();
  // The height includes both round ends, so the capsule reaches from 0.67 - 0.65 = 0.02 to 0.67 +
  // 0.65 = 1.32 above the object's position.
  mover->SetShape({0, 0.67f, 0}, 0.35f, 1.3f);
  mover->SetStep(0.35f);
  mover->SetSlope(90);
  return mover;
}

std::string HitName(const std::optional<Hit>& hit) { return hit ? hit->object->Name() : "nothing"; }
// Taken from the bounds, because the object's position isn't the lowest point of the capsule.
float FeetOf(Ref<CapsuleMover> mover) { return mover->WorldBounds().min.y; }
Vec3 RandomPoint(float reach) {
  return {Random::Float(-reach, reach), Random::Float(-reach, reach), Random::Float(-reach, reach)};
}

class PhysicsTest : public testing::Test {
 protected:
  void SetUp() override { Engine::Start({}); }
  void TearDown() override { Engine::Stop(); }
};

TEST_F(PhysicsTest, LineCastTellsTheNearestHitThatDoesNotHoldItsStart) {
  Box("table", {5, 1, 0}, {2, 2, 2});
  // Turned by 45 degrees, the box points an edge at the origin, half a diagonal or sqrt(2) from
  // its center.
  Box("turned", {0, 1, 10}, {2, 2, 2})->object()->SetEuler({0, 45, 0});
  // The region and the marker "here" both hold the point (0, 1, 0), from which many of the casts
  // start.
  Box("region", {0, 1, 0}, {8, 1, 8}, "Region")->SetTrigger(true);
  Marker("here", {0, 1, 0});
  Marker("marker", {0, 1, -10});
  Marker("behind", {0, 1, -12});
  Walker("custom7", {-10, 0, 0});

  struct Case {
    const char* name;
    Vec3 from, to;
    LayerMask layers;
    const char* hit;
    float distance;
  };
  const LayerMask all = kAllLayers, no_region = ~Layers({"Region"});
  for (const Case& c : {
           // The table's face is at 5 - 1 = 4. The walker is met at height 1, which is 0.03 above
           // the center of its upper cap at 0.97; there it is sqrt(0.35² - 0.03²) = 0.3487 wide to
           // each side, so the distance is 2 - 0.3487 = 1.6513. A start on the face itself counts
           // as held by the box.
           Case{"out of a trigger and a marker into a box", {0, 1, 0}, {9, 1, 0}, all, "table", 4},
           {"a trigger from outside", {0, 1, 9}, {0, 1, 0}, Layers({"Region"}), "region", 5},
           {"a layer that is left out", {-9, 1, 0}, {3, 1, 0}, no_region & ~Layers({"Point"}), "nothing", 0},
           {"the edge of a turned box", {0, 1, 0}, {0, 1, 20}, all, "turned", 10 - std::sqrt(2.f)},
           {"the first of two markers", {0, 1, -5}, {0, 1, -12}, all, "marker", 4.5f},
           {"one marker from within the other", {0, 1, -10}, {0, 1, -12}, all, "behind", 1.5f},
           {"a walker", {-12, 1, 0}, {-9, 1, 0}, all, "custom7", 1.6513f},
           {"a walker's head, from above", {-10, 5, 0}, {-10, 0, 0}, all, "custom7", 3.68f},
           {"out of a walker", {-10, 1, 0}, {-11, 1, 0}, all, "nothing", 0},
           {"too short", {0, 1, 0}, {3.9f, 1, 0}, all, "nothing", 0},
           {"from the face itself", {4, 1, 0}, {9, 1, 0}, all, "nothing", 0},
           {"no way at all", {0, 1, 0}, {0, 1, 0}, all, "nothing", 0},
       }) {
    SCOPED_TRACE(c.name);
    const auto hit = Physics::LineCast(c.from, c.to, c.layers);
    ASSERT_EQ(HitName(hit), c.hit);
    if (!hit) continue;
    EXPECT_NEAR(hit->distance, c.distance, 1e-3f);
    EXPECT_LT(glm::length(c.from + glm::normalize(c.to - c.from) * c.distance - hit->point), 1e-3f);
    // The normal points back against the way of the cast.
    EXPECT_LT(glm::dot(hit->normal, c.to - c.from), 0);
  }
  // The box's top is at height 2, 48 below the start. The reach counts in units of the world, not
  // in lengths of the direction: 47 would be plenty if the -2 were multiplied in.
  EXPECT_EQ(HitName(Physics::RayCast({0, 50, 10}, {0, -2, 0}, std::numeric_limits<float>::infinity())), "turned");
  EXPECT_EQ(HitName(Physics::RayCast({0, 50, 10}, {0, -2, 0}, 47)), "nothing");
}

TEST_F(PhysicsTest, CastsDoNotMindWhatIsLost) {
  Box("table", {5, 1, 0}, {2, 2, 2});
  Box("far away", {1e9f, 0, 0}, {2, 2, 2});
  // Every ordering comparison with NaN is false, so this box could upset a search that sorts or
  // bounds by position. The table must be found all the same.
  Box("nowhere", Vec3(std::numeric_limits<float>::quiet_NaN()), {2, 2, 2});
  EXPECT_EQ(HitName(Physics::LineCast({0, 1, 0}, {1e9f, 1, 0})), "table");
  EXPECT_EQ(HitName(Physics::RayCast({0, 1, 0}, {1, 0, 0}, std::numeric_limits<float>::infinity())), "table");
}

TEST_F(PhysicsTest, CastsFindCollidersWhereTheyAreNow) {
  Ref<Object> parent = NewObject("parent");
  Ref<BoxCollider> box = Box("box", {0, 0, 5}, {1, 1, 1});
  box->object()->SetParent(parent);
  // Casts over the last 2 units before z, so a box of size 1 centered at z is met halfway between
  // z - 1 and z.
  const auto seen = [](float z) { return HitName(Physics::LineCast({0, 0, z - 2}, {0, 0, z})) == "box"; };
  EXPECT_TRUE(seen(5));
  // Only the parent moves; the box has to be found at its new place without being touched itself.
  parent->SetPosition({0, 0, 100});
  EXPECT_FALSE(seen(5));
  EXPECT_TRUE(seen(105));
  // Now the box reaches from 102.5 to 107.5, and a cast that ends at 103 meets it.
  box->SetSize({1, 1, 5});
  EXPECT_TRUE(seen(103));
  box->SetSize({1, 1, 1});
  parent->SetActive(false);
  EXPECT_FALSE(seen(105));
  // Moved while hidden: when shown again the box must be at the new place, not where it was last
  // seen.
  parent->SetPosition({0, 0, 0});
  parent->SetActive(true);
  EXPECT_TRUE(seen(5));
  box->SetEnabled(false);
  EXPECT_FALSE(seen(5));
  box->SetEnabled(true);
  Instantiate(box->object(), {0, 0, 50}, kNoTurn);
  EXPECT_EQ(HitName(Physics::LineCast({0, 0, 40}, {0, 0, 50})), "box(Clone)");
  Destroy(box->object());
  EXPECT_FALSE(seen(5));
}

// Against a look at every collider, with boxes and rays of all sizes.
TEST_F(PhysicsTest, CastsMissNothing) {
  std::vector<Ref<Collider>> all;
  for (int i = 0; i < 400; ++i) {
    // Half of the colliders crowd within 30 of the origin, the others are spread ten times as far.
    const Vec3 center = RandomPoint(i % 2 ? 30.f : 300.f);
    if (i % 3 == 0) {
      Ref<SphereCollider> ball = Marker("ball", center);
      ball->SetRadius(Random::Float(0.2f, 4));
      all.push_back(ball);
    } else if (i % 3 == 1) {
      all.push_back(Walker("walker", center));
    } else {
      Ref<BoxCollider> box = Box("box", center, glm::abs(RandomPoint(i % 10 ? 3.f : 80.f)));
      box->object()->SetEuler(RandomPoint(180));
      all.push_back(box);
    }
  }
  int hits = 0;
  for (int i = 0; i < 4000; ++i) {
    const Vec3 from = RandomPoint(i % 2 ? 30.f : 300.f);
    Vec3 way = RandomPoint(i % 4 ? 40.f : 900.f);
    // Rays without a part along x or z run parallel to axis-aligned planes, where a division by
    // the direction would fail.
    if (i % 7 == 0) way.x = 0;
    if (i % 11 == 0) way.z = 0;
    // A share is the fraction of the way, with 1 at its end, so 2 stands for no hit.
    float nearest = 2;
    for (Ref<Collider> collider : all)
      if (const auto stop = Enter(collider->WorldVolume(), from, way)) nearest = std::min(nearest, stop->share);
    const auto hit = Physics::LineCast(from, from + way);
    ASSERT_EQ(hit.has_value(), nearest <= 1) << i;
    if (!hit) continue;
    ++hits;
    ASSERT_NEAR(hit->distance / glm::length(way), nearest, 1e-4f) << i;
  }
  // Makes sure that the comparison wasn't passed by casts that mostly miss.
  EXPECT_GT(hits, 200);
}

// Whatever moves comes to rest at the wanted distance and never went deeper.
TEST_F(PhysicsTest, SweepsStopAtTheFirstTouch) {
  const auto random_volume = [](int kind) {
    const Vec3 center = RandomPoint(6);
    if (kind == 0) return Volume::Ball(center, Random::Float(0.1f, 2));
    if (kind == 1) return Volume::Capsule(center, 0.35f, 1.3f);
    return Volume::Box(center, FromEuler(RandomPoint(180)), glm::abs(RandomPoint(3)));
  };
  int stops = 0;
  for (int i = 0; i < 3000; ++i) {
    // Nine rounds in a row go through all nine pairs of kinds.
    const Volume moving = random_volume(i % 3), still = random_volume(i / 3 % 3);
    // Leads toward the origin, around which the still shapes lie: a factor of 1 ends there, 3 goes
    // on to twice the distance on the other side.
    const Vec3 way = -moving.center * Random::Float(0.5f, 3);
    const auto gap = [&](float share) {
      Volume there = moving;
      there.center += way * share;
      return Between(there, still).distance;
    };
    // The sweep has to keep 0.01 of distance, so pairs that begin closer than 0.02 are left out.
    if (gap(0) < 0.02f) continue;
    const auto stop = Sweep(moving, way, still, 0.01f);
    if (stop) ++stops;
    for (int step = 0; step < 50; ++step) {
      // Looks at 50 places on the way to the stop, or on the whole way if nothing was met, so an
      // overlooked collision shows up too.
      const float share = (stop ? stop->share : 1) * static_cast<float>(step) / 50;
      ASSERT_GT(gap(share), 0.009f) << i;
    }
    if (stop) {
      ASSERT_NEAR(gap(stop->share), 0.01f, 1e-3f) << i;
    }
  }
  EXPECT_GT(stops, 100);
}

TEST_F(PhysicsTest, OverlapSphereListsCollidersInOrderOfAppearance) {
  // The boxes stand at x = 3, 2, 20 and 0. Sorted by distance the answer would be "dba"; it has to
  // be the order in which they were made, without the one at 20.
  for (const char* name : {"a", "b", "c", "d"}) Box(name, {*name == 'c' ? 20.f : 'd' - *name, 0, 0}, {1, 1, 1});
  std::string found;
  for (Ref<Collider> collider : Physics::OverlapSphere({0, 0, 0}, 4)) found += collider->object()->Name();
  EXPECT_EQ(found, "abd");
}

TEST_F(PhysicsTest, AMoverStandsOnlyOnWhatItsLastMoveMet) {
  Box("floor", {0, -0.5f, 0}, {50, 1, 50});
  Ref<CapsuleMover> guest = Walker("guest", {0, 2, 0});
  guest->Move({0, -1, 0});
  EXPECT_FALSE(guest->Grounded());
  // One move of 500 goes far past a floor that is 1 thick, so comparing only the end of the move
  // would miss it.
  guest->Move({0, -500, 0});
  EXPECT_TRUE(guest->Grounded()) << "however fast it falls";
  EXPECT_NEAR(FeetOf(guest), 0, 1e-3f);
  for (int i = 0; i < 1000; ++i) {
    // The tiny downward part is enough to meet the floor each time. Over 1000 moves the feet must
    // neither sink nor climb.
    guest->Move({0.01f, -0.0001f, 0.003f});
    ASSERT_TRUE(guest->Grounded()) << i;
  }
  EXPECT_NEAR(FeetOf(guest), 0, 1e-3f);
  EXPECT_NEAR(guest->object()->Position().x, 10, 1e-2f);
  guest->Move(Vec3(0));
  EXPECT_TRUE(guest->Grounded()) << "a pause changes nothing";
  // A move without a downward part doesn't meet the floor, so the mover no longer counts as
  // grounded, though it hasn't left its height.
  guest->Move({0.1f, 0, 0});
  EXPECT_FALSE(guest->Grounded()) << "sideways alone";
  guest->Move({0, 0.5f, 0});
  EXPECT_NEAR(FeetOf(guest), 0.5f, 1e-3f);
}

// Everybody walks from x = 0 to 4, a frame at a time.
TEST_F(PhysicsTest, AMoverClimbsSlidesAndStops) {
  Box("floor", {0, -0.5f, 0}, {50, 1, 50});
  struct Case {
    const char* name;
    Vec3 center, size, turn;
    const char* layer;
    // way is the move of one frame. In end, x and z belong to the object's position, while y is
    // the height of the feet.
    Vec3 way, end;
  };
  const Vec3 ahead{0.06f, -0.06f, 0}, slanted{0.06f, -0.06f, 0.03f};
  // Along the turned wall the guest gets to x = 1.427 before it touches. The remaining 2.573 is
  // projected onto the wall at 45 degrees, which leaves half, 1.286, for x and for z: 1.427 +
  // 1.286 is about 2.714.
  for (const Case& c : {
           // With a step height of 0.35 the guest climbs 0.3 but not 0.4. The wall's face is at
           // 2.95, so with a radius of 0.35 and a small gap it ends near 2.595. The beam leaves
           // 1.35 of room and the capsule is 1.3 high.
           Case{"free", {0, 0, 9}, {1, 1, 1}, {}, "Default", ahead, {4, 0, 0}},
           {"a low step", {3, 0.15f, 0}, {4, 0.3f, 4}, {}, "Default", ahead, {4, 0.3f, 0}},
           {"over a low thing", {2, 0.15f, 0}, {0.5f, 0.3f, 4}, {}, "Default", ahead, {4, 0, 0}},
           {"a step too high", {3, 0.2f, 0}, {2, 0.4f, 4}, {}, "Default", ahead, {1.645f, 0, 0}},
           {"a wall", {3, 2, 0}, {0.1f, 4, 4}, {}, "Default", ahead, {2.595f, 0, 0}},
           {"along a wall", {3, 2, 0}, {0.1f, 4, 9}, {}, "Default", slanted, {2.595f, 0, 2}},
           {"along a turned wall", {2, 2, 0}, {0.1f, 4, 12}, {0, 45, 0}, "Default", ahead, {2.714f, 0, 1.286f}},
           {"under a beam", {2, 1.85f, 0}, {1, 1, 4}, {}, "Default", ahead, {4, 0, 0}},
           {"a beam too low", {3, 1.5f, 0}, {2, 1, 4}, {}, "Default", ahead, {1.645f, 0, 0}},
           {"up a ramp", {4, 0, 0}, {6, 0.2f, 4}, {0, 0, 20}, "Default", ahead, {4, 0.13f, 0}},
           {"a leaning wall", {3, 1, 0}, {0.2f, 4, 4}, {0, 0, -10}, "Default", ahead, {2.489f, 0, 0}},
           {"a marker", {2, 1, 0}, {1, 4, 1}, {}, "Point", ahead, {4, 0, 0}},
       }) {
    SCOPED_TRACE(c.name);
    Ref<BoxCollider> thing = Box("thing", c.center, c.size, c.layer);
    thing->object()->SetEuler(c.turn);
    Ref<CapsuleMover> guest = Walker("guest", {0, 0, 0});
    // Counts the way that was wanted, not the way made, so the loop also ends in front of a wall.
    // The last move is shortened to a total of 4.
    for (float way = 0; way < 3.999f; way += c.way.x) guest->Move(c.way * std::min(1.f, (4 - way) / c.way.x));
    const Vec3 end = guest->object()->Position();
    EXPECT_NEAR(end.x, c.end.x, 0.02f);
    EXPECT_NEAR(FeetOf(guest), c.end.y, 0.05f);
    EXPECT_NEAR(end.z, c.end.z, 0.02f);
    // Both go before the next case, which needs a free floor; the floor itself stays.
    Destroy(thing->object());
    Destroy(guest->object());
  }
}

TEST_F(PhysicsTest, AMoverPassesTriggersMoversAndWhatHoldsItsMiddle) {
  Box("floor", {0, -0.5f, 0}, {50, 1, 50});
  Box("region", {2, 1, 0}, {1, 2, 9}, "Region")->SetTrigger(true);
  // The guest starts in the middle of the seat and has to be able to walk out of it.
  Box("seat", {0, 0.5f, 0}, {1, 1, 1});
  Walker("other", {3, 0, 0});
  Ref<CapsuleMover> guest = Walker("guest", {0, 0, 0});
  const auto walk = [&](Vec3 way) {
    // Each move also presses down, as gravity would.
    for (int i = 0; i < 100; ++i) guest->Move(way / 100.f - Vec3(0, 0.06f, 0));
    return guest->object()->Position();
  };
  EXPECT_NEAR(walk({4, 0, 0}).x, 4, 1e-2f);
  // The seat's face at 0.5, the radius of 0.35 and a small gap make 0.855.
  EXPECT_NEAR(walk({-4, 0, 0}).x, 0.855f, 1e-2f) << "from outside the seat is solid";
  Ref<BoxCollider> barrier = Box("barrier", {2, 1, 0}, {0.1f, 2, 9});
  EXPECT_NEAR(walk({4, 0, 0}).x, 1.595f, 1e-2f);
  barrier->object()->Translate({0, 5, 0});
  // The raised barrier hangs above the guest's head, so the whole way of 4 is added to 1.595.
  EXPECT_NEAR(walk({4, 0, 0}).x, 5.595f, 1e-2f) << "raised between two moves";
}

struct Listener : Component {
  void OnTriggerEnter(Ref<Collider> other) override { Note("+", other); }
  void OnTriggerExit(Ref<Collider> other) override { Note("-", other); }
  // Adds to one text shared by all listeners, so the expected strings also fix the order between
  // objects. "zone+wall" means that zone was told of wall.
  void Note(const char* what, Ref<Collider> other) { heard += " " + object()->Name() + what + other->object()->Name(); }
  static std::string Take() { return std::exchange(heard, ""); }
  static inline std::string heard;
};

std::string Heard() {
  StepPhysics();
  return Listener::Take();
}

TEST_F(PhysicsTest, TriggersTellBothSidesWhoComesAndGoes) {
  Ref<BoxCollider> zone = Box("zone", {0, 1, 0}, {4, 2, 4});
  zone->SetTrigger(true);
  zone->object()->Add<Listener>();
  Ref<CapsuleMover> guest = Walker("guest", {9, 0, 0});
  guest->object()->Add<Listener>();
  Box("wall", {0, 1, 2}, {1, 1, 1});
  // The wall reaches from z = 1.5 into the zone, which ends at z = 2. It has no Listener, so only
  // the zone's side is heard.
  EXPECT_EQ(Heard(), " zone+wall") << "also what was there from the beginning";
  guest->Move({-8, 0, 0});
  EXPECT_EQ(Heard(), " guest+zone zone+guest");
  guest->Move({0.1f, 0, 0});
  EXPECT_EQ(Heard(), "");
  // Here the trigger moves away while the others stand still, and both sides still hear of it.
  zone->object()->SetPosition({0, 20, 0});
  EXPECT_EQ(Heard(), " zone-wall zone-guest guest-zone");
  zone->object()->SetPosition({0, 1, 0});
  EXPECT_EQ(Heard(), " zone+guest guest+zone zone+wall");
  guest->object()->SetActive(false);
  // The hidden guest isn't told itself, but the zone learns that it left.
  EXPECT_EQ(Heard(), " zone-guest");
  Destroy(zone->object());
  EXPECT_EQ(Heard(), "");
}

}  // namespace
}  // namespace engine
