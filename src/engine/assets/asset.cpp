/*
 * Finds assets by name and kind and turns the bytes of text assets into UTF-8. FindAnyAsset first
 * asks the shared assets that somebody still holds, then the sources from the newest to the
 * oldest, then what is built in; a miss is logged and gives nullptr. The shelf holds weak pointers
 * and bare source addresses, so it keeps nothing alive, and a source must leave it before it dies.
 */
#include "engine/assets/asset.h"

#include <algorithm>
#include <unordered_map>

#include "engine/assets/asset_source.h"
#include "engine/assets/bundle.h"
#include "engine/class_info.h"
#include "engine/drawing/texture.h"
#include "engine/log.h"
#include "engine/world.h"

namespace engine {

namespace {

struct Shelf {
  std::unordered_map<std::string, std::vector<std::weak_ptr<AnyAsset>>> shared;  // by name in lower case
  std::vector<AssetSource*> sources;
};

Shelf& TheShelf() {
  static auto& shelf = *new Shelf;  // bundles may close until the very end of the process
  return shelf;
}

// Kinds must match exactly, with two exceptions: AnyAsset fits everything, and Texture also
// accepts classes derived from it.
bool IsKind(const AnyAsset& asset, const std::type_info& kind) {
  return typeid(asset) == kind || kind == typeid(AnyAsset) ||
         (kind == typeid(Texture) && dynamic_cast<const Texture*>(&asset));
}

Asset<AnyAsset> FindShared(const std::string& name, const std::type_info& kind) {
  const auto found = TheShelf().shared.find(name);
  if (found == TheShelf().shared.end()) return nullptr;
  // From the back, so that of several living assets with one name and a fitting kind the one
  // shared last wins.
  for (auto asset = found->second.rbegin(); asset != found->second.rend(); ++asset)
    if (const auto alive = asset->lock(); alive && IsKind(*alive, kind)) return alive;
  return nullptr;
}

}  // namespace

AssetSource::AssetSource() { TheShelf().sources.push_back(this); }
AssetSource::~AssetSource() { Retire(); }
// A second call finds nothing to erase, so a source may retire early and still pass through the
// destructor.
void AssetSource::Retire() { std::erase(TheShelf().sources, this); }

void ShareAsset(const Asset<AnyAsset>& asset, const std::string& name) {
  auto& known = TheShelf().shared[LowerCase(name.empty() ? asset->Name() : name)];
  std::erase_if(known, [](const auto& one) { return one.expired(); });
  known.push_back(asset.Shared());
}

void ForgetAsset(const Asset<AnyAsset>& asset) {
  for (auto& [name, known] : TheShelf().shared)
    std::erase_if(known, [&](const auto& one) { return one.lock() == asset.Shared(); });
}

Asset<AnyAsset> FindAnyAsset(std::string_view name, const std::type_info& kind) {
  const std::string lower = LowerCase(name);
  if (const auto found = FindShared(lower, kind)) return found;
  const std::vector<AssetSource*> sources = TheShelf().sources;  // an offer may open more
  for (auto source = sources.rbegin(); source != sources.rend(); ++source)
    if (const auto found = (*source)->Offer(lower, kind)) return found;
  if (const auto found = BuiltInAsset(lower, kind)) return found;
  LogMissing("no " + ClassNameOf(kind) + " is called '" + std::string(name) + "'");
  return nullptr;
}

Template::Template(Ref<Object> root) : AnyAsset(root->Name()), root_(root) {}
Template::~Template() { Destroy(root_); }

std::string TextAsset::Text() const {
  const std::string_view bytes = bytes_;
  if (bytes.starts_with("\xef\xbb\xbf")) return bytes_.substr(3);
  const bool little = bytes.starts_with("\xff\xfe");
  // Without a byte order mark the bytes are returned as they are; with one of UTF-16 they are
  // converted below.
  if (!little && !bytes.starts_with("\xfe\xff")) return bytes_;

  const auto unit = [&](size_t at) -> uint32_t {
    const auto first = static_cast<uint8_t>(bytes[at]), second = static_cast<uint8_t>(bytes[at + 1]);
    return little ? first | second << 8 : first << 8 | second;
  };
  std::string text;
  for (size_t at = 2; at + 1 < bytes.size(); at += 2) {
    uint32_t point = unit(at);
    if (point >= 0xd800 && point < 0xe000) {
      // Two halves make one character: d83d and de00 give 0x10000 + (0x3d << 10) + 0x200 =
      // 0x1f600. A half without its partner becomes fffd, and the unit after it is read on its
      // own. An odd byte at the end is dropped.
      const uint32_t low = point < 0xdc00 && at + 3 < bytes.size() ? unit(at + 2) : 0;
      const bool pair = low >= 0xdc00 && low < 0xe000;
      point = pair ? 0x10000 + ((point - 0xd800) << 10) + (low - 0xdc00) : 0xfffd;
      if (pair) at += 2;
    }
    AppendCharacter(text, point);
  }
  return text;
}

}  // namespace engine
