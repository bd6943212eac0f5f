/*
 * Gives short calls for changing one axis or a whole vector of an object, a test for overlapping
 * rectangles, and conversions between dates and whole seconds. The single-axis setters read the
 * current position, replace one component and write it back. The calendar functions cut times down
 * to UTC days, so no local time zone enters into them.
 */
#include "spare/object_extensions.h"

#include <cmath>

#include "engine/ui/rect.h"

namespace ObjectExtensions {
namespace {

using std::chrono::days;
using std::chrono::floor;
using std::chrono::seconds;

// Counts back by the weekday number, which is 0 for Sunday: a Wednesday goes back 3 days, and a
// Sunday yields itself. Two times are in the same week exactly when this date is equal.
std::chrono::sys_days SundayBefore(DateTime time) {
  const std::chrono::sys_days date = floor<days>(time);
  return date - days(std::chrono::weekday(date).c_encoding());
}

Vec3 With(Vec3 vector, int axis, float value) {
  vector[axis] = value;
  return vector;
}

Vec3 SetWorld(Ref<Object> transform, int axis, float value) {
  const Vec3 position = With(transform->Position(), axis, value);
  transform->SetPosition(position);
  return position;
}

Vec3 SetLocal(Ref<Object> transform, int axis, float value) {
  return SetPosition(transform, With(transform->LocalPosition(), axis, value));
}

}  // namespace

Vec3 SetX(Ref<Object> transform, float x) { return SetWorld(transform, 0, x); }
Vec3 SetY(Ref<Object> transform, float y) { return SetWorld(transform, 1, y); }
Vec3 SetZ(Ref<Object> transform, float z) { return SetWorld(transform, 2, z); }
Vec3 SetLocalX(Ref<Object> transform, float x) { return SetLocal(transform, 0, x); }
Vec3 SetLocalY(Ref<Object> transform, float y) { return SetLocal(transform, 1, y); }
Vec3 SetLocalZ(Ref<Object> transform, float z) { return SetLocal(transform, 2, z); }

Vec3 SetPosition(Ref<Object> transform, float x, float y, float z) { return SetPosition(transform, Vec3(x, y, z)); }
Vec3 SetPosition(Ref<Object> transform, Vec3 vec3) {
  transform->SetLocalPosition(vec3);
  return vec3;
}

Vec3 SetScale(Ref<Object> transform, float x, float y, float z) {
  transform->SetLocalScale({x, y, z});
  return {x, y, z};
}
Vec3 SetScale(Ref<Object> transform, float s) { return SetScale(transform, s, s, s); }
// Leaves the z scale at 0, unlike the form with a single number, which sets the three axes alike.
Vec3 SetScale(Ref<Object> transform, Vec2 vec3) { return SetScale(transform, vec3.x, vec3.y, 0); }

Vec2 SetPosition(Ref<engine::Rect> transform, float x, float y) { return SetPosition(transform, Vec2(x, y)); }
Vec2 SetPosition(Ref<engine::Rect> transform, Vec2 vec2) {
  transform->SetAnchoredPosition(vec2);
  return vec2;
}

Vec2 SetScale(Ref<engine::Rect> transform, float x, float y) { return SetScale(transform, Vec2(x, y)); }
Vec2 SetScale(Ref<engine::Rect> transform, float xAndY) { return SetScale(transform, Vec2(xAndY)); }
Vec2 SetScale(Ref<engine::Rect> transform, Vec2 vec2) {
  transform->SetSizeDelta(vec2);
  return vec2;
}

// Compares the distance of the centres with half the summed sizes on x and y, so widths 2 and 4
// meet up to 3 apart. Touching edges count, and depth is ignored. Sizes are local scales while
// positions are in the world, so a parent's scale does not enlarge the reach.
bool Contains(Ref<Object> transform, Ref<Object> otherTransform) {
  const Vec3 distance = glm::abs(otherTransform->Position() - transform->Position());
  const Vec3 reach = (transform->LocalScale() + otherTransform->LocalScale()) / 2.0f;
  return distance.x <= reach.x && distance.y <= reach.y;
}

int GetCurrentStamp() { return static_cast<int>(GetCurrentMilliStamp() / 1000); }

double GetCurrentMilliStamp() {
  return std::chrono::duration<double, std::milli>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Rounds towards the earlier second, also before 1970: half a second before the epoch gives -1,
// where a plain cast would give 0.
int ToTimeStamp(DateTime dateTime) { return static_cast<int>(floor<seconds>(dateTime).time_since_epoch().count()); }
DateTime UnixToDate(int unixTimeStamp) { return DateTime(seconds(unixTimeStamp)); }

bool IsSameDay(int timeStamp, int anotherStamp) {
  // Stamps 86399 and 86400 are one second apart but fall on different days.
  return floor<days>(UnixToDate(timeStamp)) == floor<days>(UnixToDate(anotherStamp));
}

bool IsSameWeek(DateTime time1, DateTime time2) { return SundayBefore(time1) == SundayBefore(time2); }

// Hours count from UTC midnight of the given date, so 24 gives the start of the next day.
int GetHourStartOfDate(DateTime dateTime, int hour) {
  return ToTimeStamp(floor<days>(dateTime) + std::chrono::hours(hour));
}

}  // namespace ObjectExtensions
