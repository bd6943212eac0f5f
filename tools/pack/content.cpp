/*
 * Reads a content folder into memory and decides from each path what the file becomes. ReadFolder
 * keys every text by its path with forward slashes, and SortOut matches the first folder and the
 * extension against a table to get kind, name and bundle. Sprites are first gathered by atlas and
 * tables into a single asset, so these items come last. A final pass reports names that clash.
 */
#include "tools/pack/content.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "engine/assets/asset_source.h"
#include "engine/assets/files.h"
#include "tools/pack/table_asset.h"

namespace pack {

namespace {

using engine::ContentFile;
using engine::LowerCase;
using engine::Stem;

// One row for each content folder. `bundles` is the prefix of the bundle name; where it is empty,
// the item comes with the program unless BundleOf finds a level for it.
struct Kind {
  std::string_view folder, extension, kind, bundles;
};
constexpr Kind kKinds[] = {
    {"templates", ".xml", "template", "prefabs/"},
    {"scenes", ".xml", "scene", ""},
    {"models", ".xml", "mesh", "models/"},
    {"materials", ".xml", "material", "materials/"},
    {"textures", ".svg", "texture", "textures/"},
    {"animations", ".xml", "controller", "animate/"},
    {"audios", ".sound", "sound", "audios/"},
    {"maps", ".json", "text", "json/"},
    {"texts", ".txt", "text", ""},
};

// What the program needs before it has opened any bundle, besides all texts and the scenes that belong to no map.
const std::set<std::string_view> kBuiltIn = {"template Text_tips", "material AlphaMat"};

std::string Folder(const std::string& path) { return path.substr(0, path.find('/')); }

// "level2" for what belongs to map 2 alone, by the folder of a template or the name of a scene.
std::string LevelOf(const std::string& text) {
  const std::string lower = LowerCase(text);
  // The size test matters because all_of is true for an empty range: "level" alone must not count.
  // "Level12" gives "level12", "level2b" gives "".
  const bool level = lower.starts_with("level") && lower.size() > 5 &&
                     std::all_of(lower.begin() + 5, lower.end(), [](char c) { return c >= '0' && c <= '9'; });
  return level ? lower : "";
}

std::string BundleOf(const Kind& kind, const std::string& path) {
  const std::string name = Stem(path);
  if (kBuiltIn.contains(std::string(kind.kind) + " " + name)) return "";
  // A template takes its level from the folder right above it: "templates/Level2/Tree.xml" becomes
  // "level2/tree", while "templates/Login.xml" becomes "prefabs/login". The scene "Level2" becomes
  // "level2/level2".
  const std::string level = kind.kind == "scene" ? LevelOf(name) : LevelOf(Stem(path.substr(0, path.rfind('/'))));
  if (!level.empty() && (kind.kind == "scene" || kind.kind == "template")) return level + "/" + LowerCase(name);
  return kind.bundles.empty() ? "" : std::string(kind.bundles) + LowerCase(name);
}

// Whatever people leave lying about, and the maps that the planner has turned into other texts.
bool IsAside(const std::string& path) {
  // Without a dot rfind gives npos, which substr would refuse; the minimum turns that into an
  // empty extension.
  const std::string_view extension = std::string_view(path).substr(std::min(path.rfind('.'), path.size()));
  return extension == ".md" || extension == ".plan" || path == "maps/sets.txt";
}

}  // namespace

bool IsPart(const std::string& text) { return text.find("${") != std::string::npos; }

Texts ReadFolder(const std::filesystem::path& folder) {
  Texts texts;
  // The added "" ends the path in a slash, so parent_path yields the folder itself whether or not
  // it was given with one. Mistakes then show "content/templates/Login.xml".
  const std::string shown = std::filesystem::absolute(folder / "").parent_path().filename().string();
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file() || entry.path().filename().string().starts_with('.')) continue;
    const std::string path = entry.path().lexically_relative(folder).generic_string();
    const auto text = engine::ReadFile(entry.path());
    if (!text) throw std::runtime_error("can't read " + entry.path().string());
    texts[path] = {shown + "/" + path, *text};
  }
  return texts;
}

std::vector<Item> SortOut(const Texts& texts, engine::Mistakes& mistakes) {
  std::vector<Item> items;
  std::map<std::string, std::vector<ContentFile>> atlases;
  std::vector<ContentFile> tables;
  for (const auto& text : texts) {
    const std::string& path = text.first;
    const ContentFile& file = text.second;
    const std::string folder = Folder(path);
    const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds), [&](const Kind& one) {
      return one.folder == folder && path.ends_with(one.extension);
    });
    if (kind != std::end(kKinds)) {
      // Parts are no items; the Checker's constructor hands them to the templates and scenes that
      // use them.
      if (kind->kind == "template" && IsPart(file.text)) continue;
      const std::string name =
          folder == "texts" ? path.substr(6, path.size() - 10) : Stem(path);  // texts keep their folders
      // For the name above, 6 is the length of "texts/" and 10 adds that of ".txt":
      // "texts/a/b.txt" gives "a/b".
      items.push_back({std::string(kind->kind), name, BundleOf(*kind, path), {file}});
    } else if (folder == "sprites" && path.ends_with(".svg") && std::count(path.begin(), path.end(), '/') == 2) {
      // Exactly two slashes mean "sprites/UI/ok.svg", whose atlas is "UI"; a drawing at another
      // depth is reported as unknown.
      atlases[path.substr(8, path.rfind('/') - 8)].push_back(file);
    } else if (folder == "tables" && path.ends_with(".tsv")) {
      tables.push_back(file);
    } else if (!IsAside(path)) {
      mistakes.Add(file.name, 1, "no kind of content has this folder and file extension");
    }
  }
  for (const auto& [name, sprites] : atlases) items.push_back({"atlas", name, "atlas/" + LowerCase(name), sprites});
  items.push_back({"text", "ExcelAsset", "excel/excelasset", {{"ExcelAsset", TableAsset(tables, mistakes)}}});

  // Filled only after the last push_back, since it points into `items`. Names that differ only in
  // case clash, because the keys are in lower case.
  std::map<std::string, const Item*> known;
  for (const Item& item : items) {
    const std::string key = item.bundle.empty() ? item.kind + " " + LowerCase(item.name) : item.bundle;
    const auto [other, fresh] = known.emplace(key, &item);
    if (!fresh) mistakes.Add(item.files[0].name, 1, "has the same name as " + other->second->files[0].name);
  }
  return items;
}

}  // namespace pack
