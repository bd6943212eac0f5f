/*
 * Reads typed settings from the material's single map of variants, with a default for each type.
 */
#include "engine/drawing/material.h"

namespace engine {

template <class T>
T Material::Setting(std::string_view name, T fallback) const {
  const auto found = settings_.find(name);
  // get_if gives null when the name holds another type, so GetFloat on a stored colour returns 0
  // instead of throwing.
  const T* value = found == settings_.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

Color Material::GetColor(std::string_view name) const { return Setting(name, Color()); }
float Material::GetFloat(std::string_view name) const { return Setting(name, 0.0f); }
Vec4 Material::GetVector(std::string_view name) const { return Setting(name, Vec4(0)); }
Asset<Texture> Material::GetTexture(std::string_view name) const { return Setting(name, Asset<Texture>()); }

}  // namespace engine
