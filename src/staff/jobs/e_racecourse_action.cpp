/*
 * Runs horses around two courses, sends them off by a common way out and holds them until the
 * whole field is back. Each runner goes through this loop by itself; they meet through the shared
 * count Parameters::RACECOURSENUM. A runner adds one when it is back, waits for four, and sets the
 * count to zero again well into the next race.
 */
#include "engine/motion/animator.h"
#include "engine/random.h"
#include "frame/define.h"
#include "frame/sound/audio_play.h"
#include "staff/employee_base.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

namespace AnimatKey = Define::AnimatKey;
using engine::Random;

namespace {

constexpr float kGround = 0.532f;
constexpr int kRunners = 4;
// Late enough that the others, who start up to half a second apart, have seen the full count, and
// early enough that nobody is back yet: the races have 30 and 26 corners.
constexpr int kWellUnderWay = 12;  // corners
constexpr float kTrot = 5;         // metres a second

struct Course {
  std::vector<Vec2> corners;
  size_t last;        // corner of the fourth round
  float second_lane;  // metres farther out
};
const Course kCourses[] = {{{{-39.78f, -34.04f},
                             {-39.84f, -102.8f},
                             {-33.69f, -111.59f},
                             {-22.57f, -111.01f},
                             {-17.15f, -103.54f},
                             {-17.09f, -36.1f},
                             {-24, -26.61f},
                             {-34.6f, -27.57f}},
                            6,
                            -1.1f},
                           {{{-42.3f, -31.4f},
                             {-42.3f, -108.19f},
                             {-28.38f, -116.4f},
                             {-14.2f, -106.86f},
                             {-14.3f, -36.1f},
                             {-24.1f, -24},
                             {-36, -24.4f}},
                            5,
                            1.1f}};
constexpr Vec2 kMiddle{-28.5f, -70};  // of both
constexpr Vec2 kWayOut[] = {{-20.7f, -27.9f}, {-34.5f, -24.2f}};

}  // namespace

// A horse with its rider. Four of them race over and over; the next race begins when all are back.
class ERacecourseAction final : public EmployeeBase {
 protected:
  Task Work() override {
    Parameters::RACECOURSENUM = 0;
    // Ids in sequence give different lanes, and they stay different as everybody moves on by one:
    // id 5 runs in lanes 1, 2, 3, 0.
    for (int lane = GetId();; ++lane) {  // everybody has another one
      co_await Race(lane % kRunners);
      co_await LeaveCourse();
      ++Parameters::RACECOURSENUM;
      while (Parameters::RACECOURSENUM < kRunners) co_await NextFrame();
      co_await Seconds(Random::Float(3.4f, 3.9f));
      // The finishing spot is kept through the pause and given back just before the next race.
      PointManager::ResetMovePointTran(finish_);
    }
  }

  void StopWork() override { AudioPlay::StopAudio(audioSource); }

 private:
  Task Race(int lane) {
    const Course& course = kCourses[lane % 2];
    // Lanes 0 and 1 follow the corners as listed, 2 and 3 the shifted ones.
    const float outwards = lane < 2 ? 0 : course.second_lane;
    const float speed = Random::Float(8.5f, 9.5f);
    // Three full rounds and a part of the fourth: 3 * 8 + 6 = 30 corners, the last one being index
    // 5.
    const size_t corners = 3 * course.corners.size() + course.last;
    AudioPlay::PlayAudio(audioSource, Define::ClipName::horse_run_sound);
    Animate("Ma", AnimatKey::stationToWalk);
    for (size_t corner = 0; corner < corners; ++corner) {
      if (corner == kWellUnderWay) Parameters::RACECOURSENUM = 0;
      Animate("Man", corner % 3 == 0 ? AnimatKey::patMachine : AnimatKey::toSit);  // urges the horse on
      const Vec2 inside = course.corners[corner % course.corners.size()];
      // The sign is taken for x and z separately, so a corner shifts diagonally. On the second
      // course (-42.3, -31.4) becomes (-43.4, -30.3); the negative value of the first course moves
      // its corners towards the middle.
      co_await RunTo(inside + glm::sign(inside - kMiddle) * outwards, speed);
    }
  }

  Task LeaveCourse() {
    finish_ = PointManager::GetMovePointTran(regionName, NPCPointType::LeavePoint, true);
    Animate("Man", AnimatKey::toSit);
    for (const Vec2 corner : kWayOut) co_await RunTo(corner, kTrot);
    // Without a free spot the horse stops at the last corner of the way out.
    if (finish_) co_await RunTo({finish_->LocalPosition().x, finish_->LocalPosition().z}, kTrot);
    Animate("Ma", AnimatKey::toStation);
    AudioPlay::StopAudio(audioSource);
  }

  Task RunTo(Vec2 corner, float speed) {
    const Vec3 goal(corner.x, kGround, corner.y);
    for (;;) {
      const Vec3 way = goal - object()->LocalPosition();
      const float distance = glm::length(way), step = speed * Time::Delta();
      // At 9 metres a second and 0.02 seconds a frame a step is 0.18 metres; whatever is left
      // below that is covered by setting the goal itself, so the horse doesn't overshoot. It also
      // keeps a distance of zero out of the division.
      if (distance <= step) break;
      object()->SetLocalPosition(object()->LocalPosition() + way * (step / distance));
      // The height is left out, so the horse stays level.
      object()->LookAt(object()->Position() + Vec3(way.x, 0, way.z));
      co_await NextFrame();
    }
    object()->SetLocalPosition(goal);
  }

  // Within this class it hides the base's Animate(), as horse and rider each have an animator.
  void Animate(const char* part, int motion) const {
    const Ref<Object> figure = object()->Find(part);
    if (figure) figure->Get<engine::Animator>()->SetInteger(Anim_Param, motion);
  }

  Ref<Object> finish_;
};
ENGINE_COMPONENT(ERacecourseAction);
