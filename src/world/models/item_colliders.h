#pragma once

#include "engine/object.h"
#include "world/layout/item_info.h"

// What characters and taps meet of a placed item; some items let everybody through.
void AddItemColliders(engine::Ref<engine::Object> item, const ItemInfo& itemInfo);
