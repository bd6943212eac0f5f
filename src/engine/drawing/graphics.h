/*
 * Offers process-wide shader values by name, with a setter and a getter for each value type and no
 * instance needed.
 */
#pragma once

#include <string>
#include <string_view>

#include "engine/drawing/texture.h"
#include "engine/math.h"

namespace engine {

// Values that every shader reads; 0, or empty, while unset.
struct Graphics {
  static void SetGlobalFloat(const std::string& name, float number);
  static void SetGlobalVector(const std::string& name, Vec4 vector);
  static void SetGlobalMatrix(const std::string& name, const Mat4& matrix);
  // Setting an empty texture reads back the same as never having set one.
  static void SetGlobalTexture(const std::string& name, Asset<Texture> texture);
  // Each type has its own names: a vector stored under this name does not show up here.
  static float GlobalFloat(std::string_view name);
  static Vec4 GlobalVector(std::string_view name);
  static Mat4 GlobalMatrix(std::string_view name);
  static Asset<Texture> GlobalTexture(std::string_view name);
};

}  // namespace engine
