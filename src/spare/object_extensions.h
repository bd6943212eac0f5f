#pragma once

#include <chrono>

#include "engine/object.h"

namespace engine {
class Rect;
}

// Short forms for placing objects, and time stamps in seconds since 1970. Whatever sets a vector returns it.
namespace ObjectExtensions {

using engine::Object;
using engine::Ref;
using engine::Vec2;
using engine::Vec3;
using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

template <class T, class Target>
Ref<T> GetOrAddComponent(Ref<Target> obj) {
  if constexpr (std::is_same_v<Target, Object>)
    return obj->template GetOrAdd<T>();
  else
    return obj->object()->template GetOrAdd<T>();
}

inline Vec2 IgnoreAxisY(Vec3 vector3) { return {vector3.x, vector3.z}; }
inline Vec2 IgnoreAxisZ(Vec3 vector3) { return {vector3.x, vector3.y}; }

// In the world.
Vec3 SetX(Ref<Object> transform, float x);
Vec3 SetY(Ref<Object> transform, float y);
Vec3 SetZ(Ref<Object> transform, float z);
// Relative to the parent, as all below.
Vec3 SetLocalX(Ref<Object> transform, float x);
Vec3 SetLocalY(Ref<Object> transform, float y);
Vec3 SetLocalZ(Ref<Object> transform, float z);
Vec3 SetPosition(Ref<Object> transform, float x, float y, float z);
Vec3 SetPosition(Ref<Object> transform, Vec3 vec3);
Vec3 SetScale(Ref<Object> transform, float x, float y, float z);
Vec3 SetScale(Ref<Object> transform, float xAndYAndZ);
Vec3 SetScale(Ref<Object> transform, Vec2 vec3);

// Anchored position, and size relative to the anchors.
Vec2 SetPosition(Ref<engine::Rect> transform, float x, float y);
Vec2 SetPosition(Ref<engine::Rect> transform, Vec2 vec2);
Vec2 SetScale(Ref<engine::Rect> transform, float x, float y);
Vec2 SetScale(Ref<engine::Rect> transform, float xAndY);
Vec2 SetScale(Ref<engine::Rect> transform, Vec2 vec2);

// Whether two upright rectangles meet, centred on the positions and as large as the scales.
bool Contains(Ref<Object> transform, Ref<Object> otherTransform);

int GetCurrentStamp();
double GetCurrentMilliStamp();
int ToTimeStamp(DateTime dateTime);
DateTime UnixToDate(int unixTimeStamp);
bool IsSameDay(int timeStamp, int anotherStamp);
bool IsSameWeek(DateTime time1, DateTime time2);  // weeks begin on Sunday
int GetHourStartOfDate(DateTime dateTime, int hour);

}  // namespace ObjectExtensions
