/*
 * Describes a surface as a shader name, a map of named settings and a set of keywords. Each
 * setting holds one value of one of four types, and the getters treat a missing name and a name of
 * another type alike. The overloads without a name work on the main colour and main texture.
 */
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>

#include "engine/drawing/texture.h"
#include "engine/math.h"

namespace engine {

// How a surface is drawn: a shader known to the display by name, and its settings. Unset ones read as white or 0.
class Material final : public AnyAsset {
 public:
  static constexpr const char* kStandard = "Build_In/Standard";

  explicit Material(std::string name, std::string shader = kStandard)
      : AnyAsset(std::move(name)), shader_(std::move(shader)) {}
  // The copy has its own settings and keywords, so changing them leaves the original alone;
  // textures are shared between the two.
  Asset<Material> Copy() const { return std::make_shared<Material>(*this); }

  const std::string& Shader() const { return shader_; }
  void SetShader(std::string name) { shader_ = std::move(name); }

  Color GetColor(std::string_view name = "_Color") const;
  float GetFloat(std::string_view name) const;
  Vec4 GetVector(std::string_view name) const;
  Asset<Texture> GetTexture(std::string_view name = "_MainTex") const;
  void SetColor(Color color) { SetColor("_Color", color); }
  // Replaces whatever the name held, even a value of another type: after SetFloat on the same
  // name, GetColor falls back to its default.
  void SetColor(const std::string& name, Color color) { settings_[name] = color; }
  void SetFloat(const std::string& name, float number) { settings_[name] = number; }
  void SetVector(const std::string& name, Vec4 vector) { settings_[name] = vector; }
  void SetTexture(const std::string& name, Asset<Texture> texture) { settings_[name] = std::move(texture); }
  void SetTexture(Asset<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

  // Enabling a keyword twice leaves a single entry.
  void EnableKeyword(std::string keyword) { keywords_.insert(std::move(keyword)); }
  bool HasKeyword(std::string_view keyword) const { return keywords_.contains(keyword); }

 private:
  // Defined in material.cpp, so it can only be instantiated there; a new typed getter belongs in
  // that file too.
  template <class T>
  T Setting(std::string_view name, T fallback) const;

  std::string shader_;
  std::map<std::string, std::variant<Color, float, Vec4, Asset<Texture>>, std::less<>> settings_;
  std::set<std::string, std::less<>> keywords_;
};

}  // namespace engine
