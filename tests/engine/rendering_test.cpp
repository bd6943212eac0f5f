/*
 * Checks cameras, mesh renderers and particle systems by their numbers, without looking at a
 * picture. Points go to the screen and back, bounds are compared with sizes worked out by hand,
 * and materials are compared between renderers and their copies. Only the particle test needs
 * running frames, so it alone starts the engine.
 */
#include "engine/drawing/rendering.h"

#include <gtest/gtest.h>

#include "engine/assets/template_reader.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/world.h"

namespace engine {
namespace {

void ExpectNear(Vec3 a, Vec3 b) {
  for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(a[axis], b[axis], 1e-3f) << "axis " << axis;
}

TEST(Camera, TurnsScreenPointsIntoPlacesAndBack) {
  const Ref<Object> eye = NewObject("Eye");
  const Ref<Camera> camera = eye->Add<Camera>();
  eye->SetTag("MainCamera");
  EXPECT_EQ(Camera::Main(), camera);
  camera->SetSize(5);
  eye->SetPosition({0, 0, -10});
  // The middle of a screen of 1080 by 1920. The third number is the depth in front of the camera.
  ExpectNear(camera->WorldToScreen({0, 0, 0}), {540, 960, 10});
  // The size is half the visible height, so 5 units up is the upper edge, at 1920.
  ExpectNear(camera->WorldToScreen({0, 5, 0}), {540, 1920, 10});
  EXPECT_GT(camera->WorldToScreen({1, 0, 0}).x, 540);  // x points right

  eye->SetPosition({-118, 100, -118});
  eye->LookAt({3, 0, 7});
  for (bool orthographic : {true, false}) {
    camera->SetOrthographic(orthographic);
    const Vec3 place(4, 1, 2);
    const Vec3 seen = camera->WorldToScreen(place);
    ExpectNear(camera->ScreenToWorld(seen), place);
    const Ray ray = camera->ScreenRay(Vec2(seen));
    // Finds the point of the ray nearest to the place, which must be the place itself. The dot
    // product gives the distance along the ray only if the direction has length 1.
    ExpectNear(ray.origin + ray.direction * glm::dot(place - ray.origin, ray.direction), place);
  }
  eye->SetActive(false);
  EXPECT_FALSE(Camera::Main());
}

TEST(MeshRenderer, OwnMaterialsAreItsAlone) {
  const Ref<MeshRenderer> one = NewObject("One")->Add<MeshRenderer>(), two = NewObject("Two")->Add<MeshRenderer>();
  one->OwnMaterials().at(0)->SetColor({1, 0, 0, 1});
  // Asking again doesn't copy again: the renderer's own materials are now the ones it draws with.
  EXPECT_EQ(one->OwnMaterials()[0], one->Materials()[0]);
  EXPECT_EQ(two->Materials().at(0)->GetColor(), Color());

  const Ref<MeshRenderer> copy = Instantiate(one->object())->Get<MeshRenderer>();
  // The copied object gets materials of its own as well, so turning it green leaves the first one
  // red.
  copy->OwnMaterials()[0]->SetColor({0, 1, 0, 1});
  EXPECT_EQ(one->Materials()[0]->GetColor().r, 1);
}

TEST(MeshRenderer, BoundsFollowTheObject) {
  const Ref<MeshRenderer> box = NewObject("Box")->Add<MeshRenderer>();
  box->SetMesh(std::make_shared<Mesh>("box", std::vector<Shape>{{.at = {0, 1, 0}, .size = {2, 2, 6}}}));
  box->object()->SetPosition({10, 0, 0});
  box->object()->SetEuler({0, 90, 0});
  // The shape reaches from -1 to 1 in x and from -3 to 3 in z. A quarter turn swaps the two, so x
  // goes from 10 - 3 to 10 + 3.
  ExpectNear(box->WorldBounds().min, {7, 0, -1});
  ExpectNear(box->WorldBounds().max, {13, 2, 1});
}

TEST(ParticleSystem, EndsByItself) {
  Engine::Start({});
  const auto effect = ReadTemplate("<node><ParticleSystem duration='0.5' life='0.2,0.5'/></node>", "e.xml");
  const Ref<ParticleSystem> particles = Instantiate(effect->Root())->Get<ParticleSystem>();
  EXPECT_TRUE(particles->Playing());
  // Particles appear for 0.5 s and live for at most another 0.5 s, so the effect is over after 1 s
  // at the latest: still playing at 0.9, ended at 1.1.
  for (int frame = 0; frame < 9; ++frame) Engine::Frame(0.1f);
  EXPECT_TRUE(particles->Playing());
  Engine::Frame(0.2f);
  EXPECT_FALSE(particles->Playing());

  Time::SetScale(0);  // nothing hangs in the air while the game is paused
  particles->Play();
  Engine::Frame(0.1f);
  particles->Stop();
  // The time scale is 0, yet the particles must age: 0.4 s after Stop some are left, and 0.6 s
  // exceeds the longest life.
  Engine::Frame(0.4f);
  EXPECT_TRUE(particles->Playing());  // the last ones are still in the air
  Engine::Frame(0.2f);
  EXPECT_FALSE(particles->Playing());
}

}  // namespace
}  // namespace engine
