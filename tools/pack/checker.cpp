/*
 * Builds each item once and notes which other items its content asks for along the way. CheckAll
 * walks the items. Check unpacks one, and the engine's requests for other assets come back through
 * Offer, which checks the wanted item first and then records it as a need of the one being built.
 * The maps hold pointers into the item vector and its file lists, so neither may grow or shrink
 * once the constructor is done.
 */
#include "tools/pack/checker.h"

#include "engine/assets/files.h"
#include "engine/assets/template_reader.h"
#include "engine/class_info.h"
#include "engine/drawing/sprite.h"
#include "engine/fields.h"

namespace pack {

using engine::AnyAsset;
using engine::Asset;
using engine::BadField;
using engine::ContentFile;
using engine::LowerCase;
using engine::Stem;

Checker::Checker(std::vector<Item>& items, const Texts& texts) : items_(items) {
  std::map<std::string, const ContentFile*> templates;
  for (const auto& [path, file] : texts)
    if (path.starts_with("templates/")) templates[LowerCase(Stem(path))] = &file;
  for (Item& item : items_) {
    found_[&item];
    by_name_[item.kind + " " + LowerCase(item.name)] = &item;
    if (item.kind == "template" || item.kind == "scene") {
      for (ContentFile& part : engine::PartsOf(item.files[0], [&](std::string_view name) {
             const auto found = templates.find(LowerCase(name));
             return found == templates.end() ? nullptr : found->second;
           }))
        item.files.push_back(std::move(part));
    }
    if (item.kind != "atlas") continue;
    for (const ContentFile& file : item.files) {
      const std::string name = LowerCase(Stem(file.name));
      // Each sprite is listed twice: OK.svg in the atlas UI_Common is found as "ok" and as
      // "ui_common/ok".
      sprites_[name].push_back({&item, &file, nullptr});
      sprites_[LowerCase(item.name) + "/" + name].push_back({&item, &file, nullptr});
    }
  }
}

void Checker::CheckAll(engine::Mistakes& mistakes) {
  mistakes_ = &mistakes;
  for (const Item& item : items_) Check(item);
}

void Checker::Check(const Item& item) {
  Found& found = found_.at(&item);
  if (found.state != State::Unknown) return;
  // Set before unpacking, so that a request leading back here meets Checking instead of recursing
  // forever.
  found.state = State::Checking;
  checking_.push_back(&item);
  try {
    // Sounds were made from their recipes just now.
    if (item.kind != "sound") found.asset = engine::Unpack({item.kind, item.name, item.files});
    // While an atlas is held, content finds the sprites in it without asking here, and its need goes unnoticed.
    if (item.kind == "atlas") found.asset = nullptr;
    found.state = State::Good;
  } catch (const std::exception& error) {
    mistakes_->Add(error.what());
    found.state = State::Bad;
  }
  checking_.pop_back();
}

void Checker::Need(const Item& item) {
  Check(item);
  // Check returns at once for an item still under way, so Checking here means a circle: if A needs
  // B and B needs A, the error arises while B is built. An item that turned out Bad does not
  // throw. It is still recorded as a need, its own mistake being noted already.
  if (found_.at(&item).state == State::Checking) {
    throw BadField("'" + item.name + "' needs this one too, by way of '" + checking_.back()->name + "'");
  }
  if (!checking_.empty()) found_.at(checking_.back()).needs.insert(&item);
}

// The keys were lower-cased in the constructor, but `name` is compared as it comes.
const Item* Checker::Find(std::string_view kind, std::string_view name) const {
  const auto found = by_name_.find(std::string(kind) + " " + std::string(name));
  return found == by_name_.end() ? nullptr : found->second;
}

Asset<AnyAsset> Checker::Offer(std::string_view name, const std::type_info& type) {
  if (type == typeid(engine::Sprite)) return OfferSprite(std::string(name));
  const Item* item = Find(engine::PackedKind(type), name);
  // A texture that is no item of its own may still be a sprite in an atlas.
  if (!item && type == typeid(engine::Texture)) return OfferSprite(std::string(name));
  if (!item) throw BadField("no " + engine::ClassNameOf(type) + " is called '" + std::string(name) + "'");
  Need(*item);
  return found_.at(item).asset;
}

Asset<AnyAsset> Checker::OfferSprite(const std::string& name) {
  const auto found = sprites_.find(name);
  if (found == sprites_.end()) throw BadField("no sprite is called '" + name + "'");
  SpriteFile& first = found->second.front();
  if (found->second.size() > 1) {
    throw BadField("two atlases have a sprite '" + name + "': write '" + first.atlas->name + "/" + name + "' or '" +
                   found->second[1].atlas->name + "/" + name + "'");
  }
  Need(*first.atlas);
  // Made on first request and kept for later ones; it stays null if the atlas is Bad.
  if (!first.sprite && Good(*first.atlas))
    first.sprite = std::make_shared<engine::Sprite>(Stem(first.file->name), first.file->text, first.file->name);
  return first.sprite;
}

}  // namespace pack
