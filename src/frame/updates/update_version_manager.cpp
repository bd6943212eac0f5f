/*
 * Compares the app's own version with the one the server publishes and reports whether they
 * differ. CheckVersion starts a coroutine that fetches the server's text, parses both versions and
 * calls back once. A failed request or an unreadable version is logged and reported as no update.
 */
#include "frame/updates/update_version_manager.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/assets/web.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "frame/game_configs.h"
#include "frame/tables/extension_string.h"

ENGINE_COMPONENT(UpdateVersionManager);

std::optional<VersionValue> VersionValue::Parse(std::string_view text) {
  while (!text.empty() && static_cast<unsigned char>(text.back()) <= ' ') text.remove_suffix(1);
  VersionValue version;
  for (const std::string& part : ToStrArray2(text, '.')) {
    int number = -1;
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
    // The whole part must be a number: "2b" stops before its end, and "-1" is read but refused as
    // negative.
    if (error != std::errc() || end != part.data() + part.size() || number < 0) return std::nullopt;
    version.numbers.push_back(number);
  }
  if (version.numbers.size() < 2 || version.numbers.size() > 4) return std::nullopt;
  return version;
}

std::string VersionValue::Text() const { return fmt::format("{}", fmt::join(numbers, ".")); }

void UpdateVersionManager::CheckVersion(std::function<void(bool)> onComplate) {
  // Cleared first, so that a failed check doesn't repeat the answer of an earlier one.
  IsNeedUpdate = false;
  StartTask(Check(std::move(onComplate)));
}

engine::Task UpdateVersionManager::Check(std::function<void(bool)> onComplate) {
  const auto request = engine::WebRequest::Get(GameConfigs::ServerVersionUrl(), {}, 10);
  co_await request;
  const auto own = VersionValue::Parse(engine::Engine::Version());
  const auto online = VersionValue::Parse(request->Body());
  if (request->Failed()) {
    engine::LogError("{}", request->Error());
  } else if (!own || !online) {
    engine::LogError("{} holds no version", GameConfigs::ServerVersionUrl());
  } else {
    curVersion = *own;
    onlineVersion = *online;
    // Tests for a difference, not for a higher number, so an older version online also counts as
    // an update.
    IsNeedUpdate = curVersion != onlineVersion;
    if (IsNeedUpdate) {
      engine::LogWarning("当前版本不是最新版本({}),请及时更新到最新版本({})", curVersion.Text(), onlineVersion.Text());
    }
  }
  onComplate(IsNeedUpdate);
}
