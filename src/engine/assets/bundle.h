#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/asset_source.h"
#include "engine/assets/content_text.h"
#include "engine/clock.h"

namespace engine {

class Bundle;

// A load that is over in the next frame at the earliest.
//   auto open = Bundle::OpenAsync(path);
//   co_await open;
template <class T>
class Pending {
 public:
  explicit Pending(std::function<Asset<T>()> load) : load_(std::move(load)) {}
  bool Done() {
    if (load_ && Time::Frame() > asked_) result_ = std::exchange(load_, nullptr)();
    return !load_;
  }
  const Asset<T>& Result() {  // empty until done, and when it failed
    Done();
    return result_;
  }
  float Progress() { return Done() ? 1 : 0; }

 private:
  std::function<Asset<T>()> load_;
  Asset<T> result_;
  int64_t asked_ = Time::Frame();
};
using BundleOpen = Pending<Bundle>;
using AssetLoad = Pending<AnyAsset>;

// An asset as a bundle stores it: the texts it was written in.
struct PackedAsset {
  std::string kind;  // "template", "scene", "atlas" ...
  std::string name;
  std::vector<ContentFile> files;
};
Asset<AnyAsset> Unpack(const PackedAsset& packed);        // throws ContentError
std::string_view PackedKind(const std::type_info& type);  // "mesh" for a Mesh; "" when no bundle holds such assets

// A file that holds assets. While it is open, content finds them by name. A file that is missing, broken or cut short
// is logged in one line and opens as nothing.
class Bundle final : public AnyAsset, public AssetSource, public std::enable_shared_from_this<Bundle> {
 public:
  static Asset<Bundle> Open(const std::string& path);
  static Asset<Bundle> OpenBytes(const std::string& name, std::string_view bytes);
  static std::shared_ptr<BundleOpen> OpenAsync(const std::string& path);
  static std::string Write(const std::vector<PackedAsset>& assets);  // the bytes of such a file

  // By name, whatever its case. Empty when absent or of another kind.
  Asset<AnyAsset> Load(std::string_view name);
  template <class T>
  Asset<T> Load(std::string_view name) {
    return Load(name).template As<T>();
  }
  std::shared_ptr<AssetLoad> LoadAsync(std::string name);
  std::vector<Asset<AnyAsset>> LoadAll();
  std::vector<std::string> AssetNames() const;
  std::vector<std::string> ScenePaths() const;  // names for Scenes::LoadAsync

  // Assets in use stay usable, and content still finds them by name unless `with_assets`.
  void Close(bool with_assets = false);

  Bundle(std::string name, std::vector<PackedAsset> assets);
  Asset<AnyAsset> Offer(std::string_view name, const std::type_info& kind) override;
  std::shared_ptr<AnyAsset> Held() override;

 private:
  struct Entry {
    std::string key;  // name in lower case
    PackedAsset packed;
    Asset<AnyAsset> loaded{};
    bool tried = false;
  };
  Asset<AnyAsset> Load(Entry& entry);

  std::vector<Entry> entries_;
};

// Every bundle of a folder, what each of them needs, and a mark that changes with its content. The asset is named like
// the manifest's own bundle.
class BundleManifest final : public AnyAsset {
 public:
  struct Entry {
    std::string hash;
    std::vector<std::string> needs;  // direct ones
  };
  // In the order of the text: "bundle hash needed needed ...", one line each.
  BundleManifest(std::string name, const std::string& text);
  std::vector<std::string> AllBundles() const { return names_; }
  std::vector<std::string> Dependencies(const std::string& bundle) const;  // direct and indirect, the deepest first
  std::string Hash(const std::string& bundle) const;                       // "" when unknown

 private:
  std::vector<std::string> names_;
  std::map<std::string, Entry, std::less<>> entries_;
};

// Resources that come with the program itself, for use before any bundle is there. Case does not matter.
Asset<AnyAsset> BuiltInAsset(std::string_view name, const std::type_info& kind);
template <class T>
Asset<T> BuiltIn(std::string_view name) {
  return BuiltInAsset(name, typeid(T)).template As<T>();
}

}  // namespace engine
