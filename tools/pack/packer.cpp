/*
 * Takes a content folder all the way to the data folder. Pack reads the texts, adds what the
 * planner makes of the maps, sorts everything into items, renders sounds and checks all of it
 * before the first byte is written. Good items with a bundle name get a file each, and those
 * without one go into "resources" with all they use. Files from earlier runs are removed from the
 * bundle and table folders at the end.
 */
#include "tools/pack/packer.h"

#include <fmt/format.h>

#include <fstream>
#include <functional>
#include <future>

#include "engine/assets/files.h"
#include "engine/assets/md5.h"
#include "engine/engine.h"
#include "tools/pack/checker.h"
#include "tools/pack/drawing_checks.h"
#include "tools/pack/sound_recipe.h"
#include "tools/plan/plan.h"

namespace pack {

namespace {

using engine::Bundle;
using engine::ContentFile;
using engine::Md5;
using engine::Mistakes;

constexpr const char* kPlatform = "Android";  // name of the folder and of the manifest in it

// The files of the data folder. Those that have not changed are left alone, and so keep their time.
class DataFolder {
 public:
  explicit DataFolder(std::filesystem::path folder) : folder_(std::move(folder)) {}

  void Write(const std::string& path, const std::string& bytes) {
    const std::filesystem::path file = folder_ / path;
    // Noted before the comparison, so that RemoveOthers spares unchanged files too.
    kept_.insert(file);
    if (engine::ReadFile(file) == bytes) return;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    out << bytes;
    // The flush brings out failures of opening and writing alike, which the stream would otherwise
    // keep to itself.
    if (!out.flush()) throw std::runtime_error("can't write " + file.string());
    ++written_;
  }

  // Call it after the last Write below that folder, or files still to come are taken for stale
  // ones. The folder has to exist, since the iterator throws otherwise.
  void RemoveOthers(const std::string& below) {
    // Collected first, because removing files during the walk could upset the iterator.
    std::vector<std::filesystem::path> stale;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_ / below))
      if (entry.is_regular_file() && !kept_.contains(entry.path())) stale.push_back(entry.path());
    for (const auto& file : stale) std::filesystem::remove(file);
  }
  int Written() const { return written_; }

 private:
  std::filesystem::path folder_;
  std::set<std::filesystem::path> kept_;
  int written_ = 0;
};

// Maps become layouts, scenes, scenery and table rows in a second content folder, which exists only here. Answers what
// a designer should know.
std::string AddPlanned(const std::filesystem::path& content, Texts& texts, Mistakes& mistakes) {
  plan::Result result = plan::CompileAll(content);
  for (const std::string& mistake : result.mistakes) mistakes.Add(mistake);
  for (auto& [path, text] : result.files) {
    // A planned file does not replace one of the same path: "tables/items.tsv" is then added as
    // "tables/planned/items.tsv", and both are used.
    const std::string key =
        texts.contains(path) ? path.substr(0, path.find('/')) + "/planned/" + path.substr(path.rfind('/') + 1) : path;
    texts[key] = {"planned/" + path, std::move(text)};
  }
  return fmt::format("{}", fmt::join(result.notes, "\n"));
}

// The planner copies models into its own texts, and each copy would complain.
void CheckModels(const Texts& texts, Mistakes& mistakes) {
  for (const auto& [path, file] : texts) {
    if (!path.starts_with("models/")) continue;
    try {
      engine::Unpack({"mesh", engine::Stem(path), {file}});
    } catch (const std::exception& error) {
      mistakes.Add(error.what());
    }
  }
}

void CheckDrawings(const Texts& texts, Mistakes& mistakes) {
  for (const auto& [path, file] : texts) {
    if (path.ends_with(".svg")) CheckPicture(file, mistakes);
    if (path.starts_with("materials/")) CheckMaterial(file, mistakes);
  }
}

// Recipes become sounds, side by side.
void MakeSounds(std::vector<Item>& items, Mistakes& mistakes) {
  std::vector<std::pair<Item*, std::future<std::string>>> sounds;
  for (Item& item : items) {
    if (item.kind != "sound") continue;
    // Each task refers to its item, so the vector must keep its size until every result is in.
    sounds.emplace_back(&item, std::async(std::launch::async, [&item] { return ToBytes(MakeSound(item.files[0])); }));
  }
  for (auto& [item, sound] : sounds) {
    try {
      // Rethrows here whatever the task threw; a ContentError costs only this sound, anything else
      // ends the packing.
      item->files[0].text = sound.get();
    } catch (const engine::ContentError& error) {
      mistakes.Add(error.what());
      // Only marked for now, since erasing would move the items that `sounds` still points to.
      item->kind = "";  // nothing to pack
    }
  }
  std::erase_if(items, [](const Item& item) { return item.kind.empty(); });
}

engine::PackedAsset Packed(const Item& item) { return {item.kind, item.name, item.files}; }

// What comes with the program, and whatever that uses.
std::string Resources(const std::vector<Item>& items, const Checker& checker, const std::string& unpack_list) {
  std::vector<engine::PackedAsset> assets{{"text", "UnpackAssets", {{"UnpackAssets", unpack_list}}}};
  std::set<const Item*> added;
  // Depth first, so whatever an item needs stands before it in the file. The set keeps an item
  // from being added twice. A needed item that has a bundle of its own ends up in both places.
  const std::function<void(const Item&)> add = [&](const Item& item) {
    if (!checker.Good(item) || !added.insert(&item).second) return;
    for (const Item* needed : checker.Needs(item)) add(*needed);
    assets.push_back(Packed(item));
  };
  for (const Item& item : items)
    if (item.bundle.empty()) add(item);
  return Bundle::Write(assets);
}

}  // namespace

Report Pack(const Options& options) {
  Mistakes mistakes;
  std::string notes;
  Texts texts = ReadFolder(options.content);
  // Planning takes both folders; without either of them the texts are packed as they are.
  if (std::filesystem::exists(options.content / "maps") && std::filesystem::exists(options.content / "tables")) {
    CheckModels(texts, mistakes);
    if (mistakes.Any() && !options.skip_bad) return {.mistakes = mistakes.Lines()};
    notes = AddPlanned(options.content, texts, mistakes);
  }
  std::vector<Item> items = SortOut(texts, mistakes);
  // Has to come before the Checker, which keeps pointers to the items while this may erase some.
  MakeSounds(items, mistakes);
  CheckDrawings(texts, mistakes);
  Checker checker(items, texts);
  checker.CheckAll(mistakes);

  Report report{.mistakes = mistakes.Lines(), .notes = notes};
  if (mistakes.Any() && !options.skip_bad) return report;

  DataFolder data(options.out);
  const std::string folder = std::string("streaming/") + kPlatform + "/";
  std::string manifest, list;
  for (const Item& item : items) {
    if (item.bundle.empty() || !checker.Good(item)) continue;
    const std::string bytes = Bundle::Write({Packed(item)});
    const std::string mark = Md5(bytes);
    data.Write(folder + item.bundle, bytes);
    // One line for each bundle: name, checksum, then the bundles it needs directly, as in
    // "prefabs/login <md5> atlas/ui_common". Built-in needs have no bundle and are left out.
    manifest += item.bundle + " " + mark;
    for (const Item* needed : checker.Needs(item))
      if (checker.Good(*needed) && !needed->bundle.empty()) manifest += " " + needed->bundle;
    manifest += "\n";
    list += fmt::format("/{}#{}#{}\n", item.bundle, mark, bytes.size());
    ++report.bundles;
  }
  const std::string manifest_bytes = Bundle::Write({{"manifest", kPlatform, {{kPlatform, manifest}}}});
  data.Write(folder + kPlatform, manifest_bytes);
  data.Write(folder + "AssetInfo.txt", list);
  data.Write(folder + "version.txt", engine::Engine::Version());
  // Also clears away the old bundles of items that were skipped this time.
  data.RemoveOthers(folder);
  // The manifest's own line goes only into the list inside "resources", not into AssetInfo.txt.
  const std::string own_line = fmt::format("/{}#{}#{}\n", kPlatform, Md5(manifest_bytes), manifest_bytes.size());
  for (const auto& [path, file] : texts)  // for the game server, which reads no bundles
    if (path.starts_with("tables/") && path.ends_with(".tsv")) data.Write(path, file.text);
  if (std::filesystem::exists(options.out / "tables")) data.RemoveOthers("tables");
  data.Write("resources", Resources(items, checker, list + own_line));
  report.written = data.Written();
  report.packed = true;
  return report;
}

}  // namespace pack
