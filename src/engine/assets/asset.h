#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/ref.h"

namespace engine {

class Object;

// Anything that comes out of a bundle: templates, texts, sprites, atlases, sounds, materials, meshes, controllers.
class AnyAsset {
 public:
  explicit AnyAsset(std::string name) : name_(std::move(name)) {}
  virtual ~AnyAsset() = default;
  AnyAsset(const AnyAsset&) = default;
  const std::string& Name() const { return name_; }  // as written by its author, whatever the case of its path
  virtual std::shared_ptr<AnyAsset> Held() { return nullptr; }  // an open bundle stands for the asset named like it

 private:
  std::string name_;
};

// A shared asset. Using an empty one throws MissingObject, like a Ref.
template <class T>
class Asset {
 public:
  Asset() = default;
  Asset(std::nullptr_t) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Asset(std::shared_ptr<U> target) : target_(std::move(target)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Asset(const Asset<U>& other) : target_(other.Shared()) {}

  T* Get() const { return target_.get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!target_) ThrowMissing(typeid(T).name());
    return *target_;
  }
  explicit operator bool() const { return target_ != nullptr; }
  friend bool operator==(const Asset& a, const Asset& b) { return a.target_ == b.target_; }
  const std::shared_ptr<T>& Shared() const { return target_; }

  // The same asset as the kind U; empty when it is another kind.
  template <class U>
  Asset<U> As() const {
    if (auto same = std::dynamic_pointer_cast<U>(target_)) return same;
    return target_ ? std::dynamic_pointer_cast<U>(target_->Held()) : nullptr;
  }

 private:
  std::shared_ptr<T> target_;
};

// An object tree outside the scene, to be copied with Instantiate(template->Root()).
class Template final : public AnyAsset {
 public:
  explicit Template(Ref<Object> root);
  ~Template() override;
  Ref<Object> Root() const { return root_; }

 private:
  Ref<Object> root_;
};

class TextAsset final : public AnyAsset {
 public:
  TextAsset(std::string name, std::string bytes) : AnyAsset(std::move(name)), bytes_(std::move(bytes)) {}
  const std::string& Bytes() const { return bytes_; }
  std::string Text() const;  // UTF-8, also when the file is UTF-16 with a mark

 private:
  std::string bytes_;
};

// Shared assets that content names by text ("ui_common/btn_green", "roulette_table"): whatever the opened bundles and
// the built-in resources hold. Case does not matter. Missing: logged once, empty.
Asset<AnyAsset> FindAnyAsset(std::string_view name, const std::type_info& kind);
template <class T>
Asset<T> FindAsset(std::string_view name) {
  return FindAnyAsset(name, typeid(T)).template As<T>();
}
void ShareAsset(const Asset<AnyAsset>& asset, const std::string& name = "");  // found from now on, while it lives

}  // namespace engine
