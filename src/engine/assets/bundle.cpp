/*
 * Turns the bytes of a bundle into assets and back. Bundle::Open reads the file, BundleReader
 * checks it and splits it into PackedAssets, and the constructor keeps these as entries under
 * lower-case names. Atlases are unpacked at once, other entries when Load, LoadAll or Offer first
 * wants them: Unpack then picks the reader from kKinds by the stored kind, and the result is
 * shared so that content finds it by name. Readers throw on bad content; Bundle::Load turns that
 * into one log line and an empty asset. BundleManifest and BuiltInAsset build on this.
 */
#include "engine/assets/bundle.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <set>
#include <sstream>

#include "engine/assets/asset_readers.h"
#include "engine/assets/files.h"
#include "engine/assets/md5.h"
#include "engine/assets/template_reader.h"
#include "engine/drawing/material.h"
#include "engine/drawing/mesh.h"
#include "engine/drawing/sprite.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/motion/animation.h"
#include "engine/scenes.h"
#include "engine/sound/audio_clip.h"

namespace engine {

namespace {

// File format, all numbers little-endian with 4 bytes:
//   magic, MD5 of all that follows in 32 digits, number of assets, then for each: kind, name, number of files, then for
//   each file: name, text.
// A text is its length followed by its bytes.
constexpr std::string_view kMagic = "RESORT2\n";
constexpr size_t kDigits = 32;

// Lowest byte first, so 258 becomes 02 01 00 00. Only the low 32 bits are written, so sizes and
// counts must stay below 4 GiB.
void Put(std::string& to, size_t number) {
  for (int byte = 0; byte < 4; ++byte) to += static_cast<char>(number >> (8 * byte) & 0xff);
}

void Put(std::string& to, std::string_view text) {
  Put(to, text.size());
  to += text;
}

// Walks once through the bytes of a bundle, with at_ as the place of the next unread byte. It only
// views them, so they must outlive the reader; Assets copies what it returns.
class BundleReader {
 public:
  explicit BundleReader(std::string_view bytes) : bytes_(bytes) {
    if (!bytes.starts_with(kMagic)) throw ContentError("is no bundle");
    at_ = kMagic.size();
    const std::string_view mark = Take(kDigits);
    // The digest is compared before a single count or length is read, so damage shows up here and
    // not as a nonsensical size later. Md5 writes lower-case digits, and the stored ones must
    // match them exactly.
    if (mark != Md5(bytes.substr(at_))) throw ContentError("is damaged or cut short");
  }
  std::vector<PackedAsset> Assets() {
    std::vector<PackedAsset> assets;
    for (size_t left = Number(); left > 0; --left) {
      PackedAsset& asset = assets.emplace_back();
      asset.kind = Text();
      asset.name = Text();
      for (size_t files = Number(); files > 0; --files) {
        std::string name = Text();
        asset.files.push_back({std::move(name), Text()});
      }
    }
    // Bytes left over mean that the counts and the content disagree, even though the digest fits.
    if (at_ != bytes_.size()) throw ContentError(fmt::format("goes on after its end, at byte {}", at_));
    return assets;
  }

 private:
  std::string_view Take(size_t length) {
    // Compared with what is left instead of adding to at_, since a sum could wrap around. at_
    // never passes the end, so the subtraction can't wrap either.
    if (length > bytes_.size() - at_)
      throw ContentError(fmt::format("is cut short: {} bytes needed at byte {} of {}", length, at_, bytes_.size()));
    at_ += length;
    return bytes_.substr(at_ - length, length);
  }
  size_t Number() {
    size_t number = 0;
    const std::string_view bytes = Take(4);
    // Without the cast to uint8_t a byte from 0x80 up could be sign-extended and set all higher
    // bits of the number.
    for (int byte = 0; byte < 4; ++byte) number |= static_cast<size_t>(static_cast<uint8_t>(bytes[byte])) << (8 * byte);
    return number;
  }
  std::string Text() { return std::string(Take(Number())); }

  std::string_view bytes_;
  size_t at_ = 0;
};

// The first file is the template itself, the others are parts passed along with it. There must be
// at least one file, which Unpack ensures.
Asset<AnyAsset> ReadTemplateAsset(const PackedAsset& packed) {
  const std::vector<ContentFile> parts(packed.files.begin() + 1, packed.files.end());
  return ReadTemplate(packed.files[0].text, packed.files[0].name, parts);
}

Asset<AnyAsset> ReadScene(const PackedAsset& packed) {
  return std::make_shared<SceneAsset>(packed.name, ReadTemplateAsset(packed).As<Template>());
}

Asset<AnyAsset> ReadText(const PackedAsset& packed) {
  return std::make_shared<TextAsset>(packed.name, packed.files[0].text);
}

Asset<AnyAsset> ReadTexture(const PackedAsset& packed) {
  return std::make_shared<Texture>(packed.name, packed.files[0].text, packed.files[0].name);
}

// Each file becomes a sprite named by its stem. A bad file doesn't stop the loop, so the error
// that is finally thrown covers all bad files of the atlas.
Asset<AnyAsset> ReadAtlas(const PackedAsset& packed) {
  std::vector<Asset<Sprite>> sprites;
  Mistakes mistakes;
  for (const ContentFile& file : packed.files) {
    try {
      sprites.push_back(std::make_shared<Sprite>(Stem(file.name), file.text, file.name));
    } catch (const ContentError& error) {
      mistakes.Add(error.what());
    }
  }
  mistakes.Throw();
  // Reached only when every sprite was read, so a broken atlas shares none of them. Each is found
  // both as "btn_green" and as "ui_common/btn_green" when the atlas is "ui_common".
  for (const auto& sprite : sprites) {
    ShareAsset(sprite);
    ShareAsset(sprite, packed.name + "/" + sprite->Name());
  }
  return std::make_shared<SpriteAtlas>(packed.name, sprites);
}

// The file is bare signed 16-bit samples, low byte first: 34 12 gives 0x1234, ff ff gives -1. An
// odd last byte is left out by the division.
Asset<AnyAsset> ReadSound(const PackedAsset& packed) {
  const std::string& bytes = packed.files[0].text;
  std::vector<int16_t> samples(bytes.size() / 2);
  for (size_t i = 0; i < samples.size(); ++i)
    samples[i] = static_cast<int16_t>(static_cast<uint8_t>(bytes[2 * i]) | static_cast<uint8_t>(bytes[2 * i + 1]) << 8);
  return std::make_shared<AudioClip>(packed.name, std::move(samples));
}

Asset<AnyAsset> ReadController(const PackedAsset& packed) {
  return ReadAnimation(packed.files[0].text, packed.files[0].name);
}

Asset<AnyAsset> ReadManifest(const PackedAsset& packed) {
  return std::make_shared<BundleManifest>(packed.name, packed.files[0].text);
}

// Ties the word stored in a bundle to the C++ type asked for and to the reader that makes it.
// `type` must be the exact class that `read` returns, because Offer compares it for equality and
// does not consider base classes.
struct Kind {
  std::string_view name;
  const std::type_info& type;
  Asset<AnyAsset> (*read)(const PackedAsset&);
};
const Kind kKinds[] = {
    {"template", typeid(Template), ReadTemplateAsset},
    {"scene", typeid(SceneAsset), ReadScene},
    {"text", typeid(TextAsset), ReadText},
    {"atlas", typeid(SpriteAtlas), ReadAtlas},
    {"texture", typeid(Texture), ReadTexture},
    {"mesh", typeid(Mesh), ReadMesh},
    {"material", typeid(Material), ReadMaterial},
    {"controller", typeid(AnimationController), ReadController},
    {"sound", typeid(AudioClip), ReadSound},
    {"manifest", typeid(BundleManifest), ReadManifest},
};

const Kind* FindKind(std::string_view name) {
  const auto found =
      std::find_if(std::begin(kKinds), std::end(kKinds), [&](const Kind& kind) { return kind.name == name; });
  return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace

Asset<AnyAsset> Unpack(const PackedAsset& packed) {
  const Kind* kind = FindKind(packed.kind);
  if (!kind) throw ContentError(packed.name + ": unknown kind '" + packed.kind + "'");
  // The other readers take files[0] unchecked. An atlas loops over its files and may have none.
  if (packed.files.empty() && packed.kind != "atlas") throw ContentError(packed.name + ": holds nothing");
  return kind->read(packed);
}

std::string_view PackedKind(const std::type_info& type) {
  for (const Kind& kind : kKinds)
    if (kind.type == type) return kind.name;
  return "";
}

// All entries are in place before the first Load, which holds a reference into entries_ that a
// growing vector would leave dangling.
Bundle::Bundle(std::string name, std::vector<PackedAsset> assets) : AnyAsset(std::move(name)) {
  for (PackedAsset& asset : assets) {
    // The key is made before the asset is moved away in the next step.
    std::string key = LowerCase(asset.name);
    entries_.push_back({std::move(key), std::move(asset)});
  }
  // Sprites are asked for by their own names, not by that of their atlas.
  for (Entry& entry : entries_)
    if (entry.packed.kind == "atlas") Load(entry);
}

Asset<Bundle> Bundle::Open(const std::string& path) {
  if (const auto bytes = ReadFile(path)) return OpenBytes(path, *bytes);
  LogError("bundle {}: can't be read", path);
  return nullptr;
}

Asset<Bundle> Bundle::OpenBytes(const std::string& name, std::string_view bytes) {
  try {
    // The bundle is named by the last part of its path: "data/ui_common" gives "ui_common".
    // Without a slash rfind returns npos, which plus 1 is 0, so the whole name stays.
    return std::make_shared<Bundle>(name.substr(name.rfind('/') + 1), BundleReader(bytes).Assets());
  } catch (const ContentError& error) {
    LogError("bundle {}: {}", name, error.what());
    return nullptr;
  }
}

std::shared_ptr<BundleOpen> Bundle::OpenAsync(const std::string& path) {
  // Pending runs this from Done, so the whole file is read within that one call, on the caller's
  // thread.
  return std::make_shared<BundleOpen>([path] { return Open(path); });
}

// Mirrors BundleReader::Assets: counts, kinds, names and texts must be put in the very order in
// which they are taken. The digest covers the body alone, not the magic.
std::string Bundle::Write(const std::vector<PackedAsset>& assets) {
  std::string bytes;
  Put(bytes, assets.size());
  for (const PackedAsset& asset : assets) {
    Put(bytes, asset.kind);
    Put(bytes, asset.name);
    Put(bytes, asset.files.size());
    for (const ContentFile& file : asset.files) {
      Put(bytes, file.name);
      Put(bytes, file.text);
    }
  }
  return std::string(kMagic) + Md5(bytes) + bytes;
}

// Unpacks an entry at most once, whether or not that succeeds; later calls return the same asset,
// or empty without another log line.
Asset<AnyAsset> Bundle::Load(Entry& entry) {
  if (entry.tried) return entry.loaded;
  // Set before unpacking, because a reader may look up other assets by name and so come back to
  // this entry. It then gets an empty asset instead of endless recursion.
  entry.tried = true;
  try {
    entry.loaded = Unpack(entry.packed);
    ShareAsset(entry.loaded, entry.packed.name);
  } catch (const std::exception& error) {
    const std::string reason = error.what();
    // A ContentError can hold many lines; just the first is logged.
    LogError("bundle {}, {} '{}': {}", Name(), entry.packed.kind, entry.packed.name,
             reason.substr(0, reason.find('\n')));
  }
  // The texts are no longer needed and give back their memory. Kind and name stay, as AssetNames,
  // ScenePaths and Offer still use them.
  entry.packed.files = {};
  return entry.loaded;
}

Asset<AnyAsset> Bundle::Load(std::string_view name) {
  const std::string lower = LowerCase(name);
  // The first entry of that name wins, whatever its kind; Offer can still reach a later one of
  // another kind.
  for (Entry& entry : entries_)
    if (entry.key == lower) return Load(entry);
  return nullptr;
}

std::shared_ptr<AssetLoad> Bundle::LoadAsync(std::string name) {
  return std::make_shared<AssetLoad>(
      [bundle = shared_from_this(), name = std::move(name)] { return bundle->Load(name); });
}

std::vector<Asset<AnyAsset>> Bundle::LoadAll() {
  std::vector<Asset<AnyAsset>> all;
  for (Entry& entry : entries_)
    if (const auto asset = Load(entry)) all.push_back(asset);
  return all;
}

std::vector<std::string> Bundle::AssetNames() const {
  std::vector<std::string> names;
  for (const Entry& entry : entries_) names.push_back(entry.packed.name);
  return names;
}

std::vector<std::string> Bundle::ScenePaths() const {
  std::vector<std::string> names;
  for (const Entry& entry : entries_)
    if (entry.packed.kind == "scene") names.push_back(entry.packed.name);
  return names;
}

void Bundle::Close(bool with_assets) {
  // Comes first, so that no lookup reaches entries which are about to go.
  Retire();
  if (with_assets) {
    for (const Entry& entry : entries_)
      if (entry.loaded) ForgetAsset(entry.loaded);
  }
  // From here on Load finds nothing and the name lists are empty. Assets held elsewhere live on
  // through their own shared pointers.
  entries_.clear();
}

Asset<AnyAsset> Bundle::Offer(std::string_view name, const std::type_info& kind) {
  for (Entry& entry : entries_) {
    const Kind* packed = FindKind(entry.packed.kind);
    // The kind is checked before loading, so asking for a texture never unpacks a mesh of the same
    // name. `name` is compared as it is and must already be in lower case.
    if (packed && packed->type == kind && entry.key == name) return Load(entry);
  }
  return nullptr;
}

std::shared_ptr<AnyAsset> Bundle::Held() { return Load(Name()).Shared(); }

BundleManifest::BundleManifest(std::string name, const std::string& text) : AnyAsset(std::move(name)) {
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string bundle, word;
    Entry entry;
    // Both words are required, so an empty line in between is an error too, while a line break at
    // the very end is not.
    if (!(words >> bundle >> entry.hash)) throw ContentError("a line without bundle and hash: '" + line + "'");
    while (words >> word) entry.needs.push_back(word);
    names_.push_back(bundle);
    entries_[bundle] = std::move(entry);
  }
}

// Visits needs depth first and lists a bundle after everything it needs. If a needs b and c, and b
// needs c, the result for a is c, b, which is a fitting order for loading.
std::vector<std::string> BundleManifest::Dependencies(const std::string& bundle) const {
  std::vector<std::string> all;
  std::set<std::string> seen{bundle};
  const std::function<void(const std::string&)> add = [&](const std::string& name) {
    const auto entry = entries_.find(name);
    if (entry == entries_.end()) return;
    for (const std::string& needed : entry->second.needs) {
      // Lists shared needs once and ends cycles. The bundle asked about is in the set from the
      // start, so it is never listed as its own need.
      if (!seen.insert(needed).second) continue;
      add(needed);
      all.push_back(needed);
    }
  };
  add(bundle);
  return all;
}

std::string BundleManifest::Hash(const std::string& bundle) const {
  const auto entry = entries_.find(bundle);
  return entry == entries_.end() ? "" : entry->second.hash;
}

// Opens the resources on first use. The two statics are never destroyed, so they stay usable while
// other statics are torn down.
Asset<AnyAsset> BuiltInAsset(std::string_view name, const std::type_info& kind) {
  static auto& resources = *new Asset<Bundle>;
  static auto& opened = *new std::string;
  const std::string path = Engine::Paths().data + "/resources";
  // Noting the path before opening means that a broken file is tried and logged once, while a file
  // that isn't there yet is looked for again at each call.
  if (opened != path && std::filesystem::exists(path)) {
    opened = path;
    resources = Bundle::Open(path);
  }
  return resources ? resources->Offer(LowerCase(name), kind) : nullptr;
}

}  // namespace engine
