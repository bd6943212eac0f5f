/*
 * Fills a panel with copies of one item and destroys the panel's object when its close button is
 * clicked. The item handed to SetDataInit replaces the one bound in Fields.
 */
#include "spare/store_plane_page.h"

ENGINE_COMPONENT(StorePlanePage);

void StorePlanePage::Fields(engine::Fields& f) {
  f("closeButton", close_button_);
  f("goodsParent", goods_parent_);
  f("diamondBuyItemPre", diamond_buy_item_pre_);
}

void StorePlanePage::OnStart() {
  close_button_->OnClick([this] { Destroy(object()); }, this);
}

void StorePlanePage::SetDataInit(Ref<Object> diamondBuyItemPre, const Asset<engine::SpriteAtlas>& /*curAtlas*/) {
  diamond_buy_item_pre_ = diamondBuyItemPre;
  for (int slot = 0; slot < MaxSum; ++slot)
    Instantiate(diamond_buy_item_pre_, goods_parent_)->SetName("taskMessageItem" + std::to_string(slot));
}
