#pragma once

#include "engine/drawing/sprite.h"
#include "engine/names.h"
#include "engine/ui.h"

// A small panel with room for six offers of the store.
class StorePlanePage : public Component {
 public:
  static constexpr int MaxSum = 6;

  void SetDataInit(Ref<Object> diamondBuyItemPre, const Asset<engine::SpriteAtlas>& curAtlas);

  void OnStart() override;
  void Fields(engine::Fields& f) override;

 private:
  Ref<engine::Button> close_button_;
  Ref<Object> goods_parent_, diamond_buy_item_pre_;
};
