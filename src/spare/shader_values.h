#pragma once

#include <map>
#include <string>

#include "engine/drawing/texture.h"
#include "engine/math.h"

// What the effects here tell all shaders, by the names that those would read.
struct ShaderValues {
  inline static std::map<std::string, float> numbers;
  inline static std::map<std::string, engine::Mat4> matrices;
  inline static std::map<std::string, engine::Asset<engine::Texture>> textures;
};
