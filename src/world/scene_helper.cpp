#include "world/scene_helper.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <chrono>
#include <iterator>

#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/md5.h"
#include "engine/assets/settings.h"
#include "engine/drawing/rendering.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/ui/pointer.h"
#include "frame/tables/extension_string.h"
#include "rules/time_zero.h"
#include "world/models/model_manager.h"

namespace Pellmora::Utils {
namespace {

using engine::Asset;
using engine::Ease;
using engine::Loop;
using engine::Material;
using engine::MeshRenderer;
using engine::Settings;
using engine::Tween;
using std::chrono::floor;
using std::chrono::system_clock;

constexpr const char* kGlow = "_EmissionColor";
constexpr const char* kGlows = "_EMISSION";

// Between the material's glow and `to`, for ever.
Tween& Pulse(Ref<engine::Tracked> owner, const Asset<Material>& material, Color to) {
  const auto set = [material](Color color) { material->SetColor(kGlow, color); };
  return Tween::Value(owner, material->GetColor(kGlow), to, 0.8f, set).Loops(-1, Loop::YoYo).Unscaled();
}

// 100 ns since the year 1.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10000000>>;

int64_t TicksNow() {
  constexpr std::chrono::sys_time<Ticks> begin = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
  return (floor<Ticks>(system_clock::now()) - begin).count();
}

std::tm Today() {
  const std::time_t now = system_clock::to_time_t(system_clock::now());
  std::tm local{};
  localtime_r(&now, &local);
  return local;
}

// Since the moment stored under the key; nothing when there is none.
std::chrono::seconds Elapsed(const std::string& key) {
  if (!Settings::Has(key)) return {};
  return floor<std::chrono::seconds>(Ticks(TicksNow() - ToLong(Settings::Text(key))));
}

}  // namespace

void SceneHelper::EnableHighLight(const std::vector<Ref<Object>>& objList, int /*id*/) {
  DisableHightLight();
  for (Ref<Object> object : objList) {
    const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
    if (!renderer || std::ranges::count(prev_objs_, object, &Highlighted::object) > 0) continue;
    prev_objs_.push_back({object, renderer->Materials()});
    Glow(renderer, renderer->Materials());
  }
}

void SceneHelper::Glow(Ref<MeshRenderer> renderer, std::vector<Asset<Material>> materials) {
  for (Asset<Material>& material : materials) {
    if (!material || material->Shader() == "Custom/LEDScreen") continue;
    material = material->Copy();
    material->SetShader(Material::kStandard);
    material->EnableKeyword(kGlows);
    material->SetColor(kGlow, {0, 0, 0, 1});
    highlight_tweens_.push_back(Pulse(renderer, material, {0.7f, 0.7f, 0.7f, 1}));
  }
  renderer->SetMaterials(std::move(materials));
}

void SceneHelper::EnableAlphaHighLight(const std::vector<Ref<Object>>& objList, int /*id*/) {
  DisableHightLight();
  is_alpha_ = true;
  if (!highlight_) highlight_ = engine::BuiltIn<Material>("AlphaMat");
  if (!highlight_) highlight_ = std::make_shared<Material>("AlphaMat");
  highlight_->SetColor({0.988f, 0.76f, 0.4f, 0.3f});
  highlight_->SetColor(kGlow, {0, 0, 0, 1});
  for (Ref<Object> object : objList) {
    if (!object) continue;
    prev_objs_.push_back({object, {}});
    if (const Ref<MeshRenderer> renderer = object->Get<MeshRenderer>())
      renderer->SetMaterials(std::vector(renderer->Materials().size(), highlight_));
  }
  if (!prev_objs_.empty())
    highlight_tweens_.push_back(Pulse(prev_objs_.front().object, highlight_, {0.7f, 0.7f, 0.3f, 1}));
}

void SceneHelper::DisableHightLight() {
  for (engine::TweenId tween : highlight_tweens_) engine::KillTween(tween);
  highlight_tweens_.clear();
  const bool previews = std::exchange(is_alpha_, false);
  for (Highlighted& shown : std::exchange(prev_objs_, {})) {
    if (previews)
      Destroy(shown.object);
    else if (const Ref<MeshRenderer> renderer = shown.object ? shown.object->Get<MeshRenderer>() : nullptr)
      renderer->SetMaterials(std::move(shown.materials));
  }
}

void SceneHelper::SetRegionHighLight(const std::string& regionName, bool show) {
  if (!region_high_light_obj_) region_high_light_obj_ = Find("SelectRegion");
  if (!region_high_light_obj_) return;
  if (show) DisableHightLight();
  engine::KillTween(region_tween_);
  region_high_light_obj_->SetActive(show);
  if (!show) return;

  ModelManager& scene = *ModelManager::Instance;
  const Ref<Object> region = scene.GetRegionColliderByName(regionName);
  if (!region) return;
  if (const auto box = region->Get<engine::BoxCollider>()) {
    region_high_light_obj_->SetLocalScale(box->Size() + Vec3(0, 0.5f, 0));
    region_high_light_obj_->SetPosition(scene.GetRegionCentreByName(regionName));
    const Ref<MeshRenderer> renderer = region_high_light_obj_->Get<MeshRenderer>();
    const Asset<Material> material = renderer->OwnMaterials().front();
    material->SetColor(kGlow, {0.2f, 0.45f, 1, 1});
    region_tween_ = Pulse(renderer, material, {0.1f, 0.2f, 0.4f, 1}).Ease(Ease::InOutSine);
    return;
  }
  // A region that its roof stands for.
  region_high_light_obj_->SetActive(false);
  std::vector<Ref<Object>> parts = region->Descendants(false);
  parts.insert(parts.begin(), region);
  std::erase_if(parts, [](const Ref<Object>& part) { return part->Name().find('|') != std::string::npos; });
  EnableHighLight(parts, 0);
}

Task SceneHelper::ChangeMatDelay(std::vector<Asset<Material>> mats, Ref<MeshRenderer> renderer) {
  co_await Seconds(1);
  Glow(renderer, std::move(mats));
}

bool SceneHelper::IsPointerOnUI() {
  if (engine::Pointer::OverInterface()) return true;
  for (int i = 0; i < engine::Input::TouchCount(); ++i)
    if (engine::Pointer::OverInterface(engine::Input::GetTouch(i).finger)) return true;
  return false;
}

bool SceneHelper::IsPad() {
  return static_cast<float>(engine::Screen::Height()) / static_cast<float>(engine::Screen::Width()) < 1.5f;
}

int64_t SceneHelper::SecondsFromStart(int64_t timeTicks) {
  const auto start = kTimeZero + std::chrono::seconds(timeTicks);
  const auto now = system_clock::now();
  LogInfo("Start time:{}", start);
  LogInfo("now time:{}", floor<std::chrono::seconds>(now));
  return std::chrono::duration_cast<std::chrono::seconds>(start - now).count();
}

bool SceneHelper::IsWeekend() { return Today().tm_wday == 0 || Today().tm_wday == 6; }

void SceneHelper::RecordCurTime(const std::string& key) { Settings::SetText(key, std::to_string(TicksNow())); }

void SceneHelper::RecordCurDay(const std::string& key) { Settings::SetInt(key, Today().tm_mday); }

int SceneHelper::CalSecondInterval(const std::string& key) { return static_cast<int>(Elapsed(key).count()); }

int SceneHelper::CalMinuteInterval(const std::string& key, int secondToMinute) {
  const int seconds = CalSecondInterval(key);
  return seconds / 60 + (Settings::Has(key) && seconds % 60 >= secondToMinute);
}

int SceneHelper::CalHourInterval(const std::string& key, int minuteToHour) {
  const int minutes = CalSecondInterval(key) / 60;
  return minutes / 60 + (Settings::Has(key) && minutes % 60 >= minuteToHour);
}

int SceneHelper::CalDayInterval(const std::string& key) {
  return Settings::Has(key) ? Today().tm_mday - Settings::Int(key) : -1;
}

void SceneHelper::SetLightObjState(Ref<Object> tf, WorkType workType) {
  std::vector<Ref<Object>> parts = tf->Descendants();
  parts.push_back(tf);
  for (Ref<Object> part : parts)
    if (part->Name().substr(0, part->Name().find('_')) == "DG") part->SetActive(workType == WorkType::night);
}

std::string SceneHelper::CalMD5(const std::string& filePath) {
  const std::optional<std::string> bytes = engine::ReadFile(filePath);
  return bytes ? engine::Md5(*bytes) : "0";
}

std::string SceneHelper::GetMd5FromStream(std::istream& stream) {
  return engine::Md5(std::string(std::istreambuf_iterator<char>(stream), {}));
}

}  // namespace Pellmora::Utils
