/*
 * Two loads that run as tasks: one opens the level scene of the current map, the other gets a
 * template out of a bundle.
 */
#include "spare/late_loads.h"

#include "engine/assets/bundle.h"
#include "engine/assets/web.h"
#include "engine/scenes.h"
#include "player/global_data_manater.h"

Task LoadDelay() {
  co_await Seconds(1);
  engine::Scenes::LoadAsync("Level" + Player().m_mapId);
}

Task LoadPre(std::string path, std::function<void(engine::Asset<Template>)> callback) {
  if (!callback) co_return;
  const auto request = engine::WebRequest::Get(path);
  co_await request;
  // A failed request and an unusable bundle both reach the callback as null.
  const auto bundle = request->Failed() ? nullptr : engine::Bundle::OpenBytes(path, request->Body());
  callback(bundle ? bundle->Load<Template>("goodsattribute") : nullptr);
}
