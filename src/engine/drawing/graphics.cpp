/*
 * Stores global shader values in one map for each value type. The setters overwrite an entry by
 * name, and the getters share one lookup that returns a given default for an unset name.
 */
#include "engine/drawing/graphics.h"

#include <map>

namespace engine {

namespace {

template <class T>
std::map<std::string, T, std::less<>>& Globals() {
  // Never destroyed, so the values can still be reached while other statics are torn down at exit.
  static auto& globals = *new std::map<std::string, T, std::less<>>;
  return globals;
}

template <class T>
T Global(std::string_view name, T unset) {
  // Uses find rather than the index operator, so asking for an unset name adds no entry, and a
  // string_view needs no temporary string.
  const auto found = Globals<T>().find(name);
  return found == Globals<T>().end() ? unset : found->second;
}

}  // namespace

void Graphics::SetGlobalFloat(const std::string& name, float number) { Globals<float>()[name] = number; }
void Graphics::SetGlobalVector(const std::string& name, Vec4 vector) { Globals<Vec4>()[name] = vector; }
void Graphics::SetGlobalMatrix(const std::string& name, const Mat4& matrix) { Globals<Mat4>()[name] = matrix; }
void Graphics::SetGlobalTexture(const std::string& name, Asset<Texture> texture) {
  Globals<Asset<Texture>>()[name] = std::move(texture);
}
float Graphics::GlobalFloat(std::string_view name) { return Global(name, 0.0f); }
Vec4 Graphics::GlobalVector(std::string_view name) { return Global(name, Vec4(0)); }
Mat4 Graphics::GlobalMatrix(std::string_view name) { return Global(name, Mat4(0)); }
Asset<Texture> Graphics::GlobalTexture(std::string_view name) { return Global(name, Asset<Texture>()); }

}  // namespace engine
