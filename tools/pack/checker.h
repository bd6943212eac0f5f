#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/assets/asset_source.h"
#include "tools/pack/content.h"

namespace pack {

// Builds every item as the game will, to find what is wrong in it and which others it needs.
class Checker : private engine::AssetSource {
 public:
  // `texts` hold the templates that others use as parts.
  Checker(std::vector<Item>& items, const Texts& texts);

  void CheckAll(engine::Mistakes& mistakes);
  bool Good(const Item& item) const { return found_.at(&item).state == State::Good; }
  // What has to be there before this one, in the order of the items; a sprite stands for its atlas.
  const std::set<const Item*>& Needs(const Item& item) const { return found_.at(&item).needs; }

 private:
  enum class State { Unknown, Checking, Good, Bad };
  struct Found {
    State state = State::Unknown;
    std::set<const Item*> needs;
    engine::Asset<engine::AnyAsset> asset;  // for those who ask for it
  };
  struct SpriteFile {
    const Item* atlas = nullptr;
    const engine::ContentFile* file = nullptr;
    engine::Asset<engine::AnyAsset> sprite;
  };

  engine::Asset<engine::AnyAsset> Offer(std::string_view name, const std::type_info& kind) override;
  engine::Asset<engine::AnyAsset> OfferSprite(const std::string& name);
  const Item* Find(std::string_view kind, std::string_view name) const;
  void Check(const Item& item);
  void Need(const Item& item);

  std::vector<Item>& items_;
  std::map<const Item*, Found> found_;
  std::map<std::string, const Item*> by_name_;              // "mesh sofa"
  std::map<std::string, std::vector<SpriteFile>> sprites_;  // "ui_common/ok" and "ok"
  std::vector<const Item*> checking_;                       // each for the sake of the one before
  engine::Mistakes* mistakes_ = nullptr;
};

}  // namespace pack
