#include "devtools/editor/controlll_manager.h"

#include <fmt/format.h>

#include "devtools/editor/camera_action.h"
#include "devtools/editor/layout_edit_mode.h"
#include "devtools/editor/stage_files.h"
#include "devtools/regions/draw_mesh_main.h"
#include "engine/input/input.h"
#include "engine/scenes.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/layout/file_system_manager.h"

ENGINE_COMPONENT(ControlllManager);

using engine::Input;
using engine::Key;

namespace {

constexpr double kIdle = 2;  // seconds without a change, after which what isn't saved goes to the disk

template <class... Args>
std::string Words(const char* key, Args&&... args) {
  return fmt::format(fmt::runtime(UIText(key)), std::forward<Args>(args)...);
}

MapInfo Played(const std::string& map) { return FileSystemManager::GetInstance().GetMapData("Map" + map).value(); }

bool IsMap(const std::string& name) { return name.starts_with("Map") && Row("Scene", name.substr(3)); }

}  // namespace

void ControlllManager::OnCreate() { Instance = this; }

void ControlllManager::OnStart() {
  items = engine::FindFirst<LayoutEditMode>();
  areas = engine::FindAll<DrawMeshMain>(true).front();
  map_ = Player().m_mapId;
  scene.Build(map_);
  engine::Find("Main Camera")->Add<CameraAction>();
  ReadMap();
  for (BtnType type : {BtnType::Btn_edit, BtnType::Btn_drawMesh})
    ButtonManager::AddListener(type, CallBack(this, &ControlllManager::BtnListener));
  Changed();
  Fire("Msg_LoadingMapFinish", {"Map" + map_});
}

void ControlllManager::OnDestroy() {
  KeepUnsaved();
  for (BtnType type : {BtnType::Btn_edit, BtnType::Btn_drawMesh})
    ButtonManager::RemoveListener(type, CallBack(this, &ControlllManager::BtnListener));
}

// --- files

// The saved layout, or the one that the game plays; on top of it, as a step that can be taken back, what was left
// unsaved.
void ControlllManager::ReadMap() {
  const std::string name = inputMapName = "Map" + map_;
  Say(UIText("EditorHelp"));
  try {
    draft = LayoutDraft(stage_files::Layout(map_));
  } catch (const std::exception& error) {
    damaged_ = true;
    draft = LayoutDraft(Played(map_));
    Say(Words("EditorDamaged", stage_files::Shown(name), error.what()));
  }
  try {
    const auto unsaved = stage_files::Unsaved(map_);
    if (!unsaved) return;
    draft.Replace(*unsaved);
    Say(UIText("EditorRestored"));
  } catch (const std::exception& error) {
    LogWarning("what was left unsaved can't be read: {}", error.what());
  }
}

void ControlllManager::KeepUnsaved() {
  changed_at_ = 0;
  const MapInfo record = draft.Record(map_);
  stage_files::KeepUnsaved(map_, draft.Changed() ? &record : nullptr);
}

void ControlllManager::Save() {
  const std::string played = "Map" + map_;
  try {
    if (inputMapName != played && IsMap(inputMapName)) throw std::runtime_error(UIText("EditorOtherMap"));
    if (damaged_ && inputMapName == played) stage_files::SetAside(played);
    stage_files::Save(inputMapName, draft.Record(map_));
  } catch (const std::exception& error) {
    return Say(Words("EditorNotSaved", error.what()));
  }
  if (inputMapName != played) return Say(Words("EditorSavedAside", stage_files::Shown(inputMapName)));
  damaged_ = false;
  draft.Saved();
  KeepUnsaved();
  Say(Words(draft.Entangled().empty() ? "EditorSaved" : "EditorEntangled", stage_files::Shown(played)));
}

std::vector<std::string> ControlllManager::CanBeLoaded() const {
  std::vector<std::string> names;
  for (const Row& map : Rows("Scene")) names.push_back("Map" + map.Id());
  for (const std::string& name : stage_files::All())
    if (!IsMap(name)) names.push_back(name);
  return names;
}

// Another map is another scene. Everything else comes as a step that can be taken back.
void ControlllManager::Load(const std::string& name) {
  if (IsMap(name) && name != "Map" + map_) {
    KeepUnsaved();
    Player().m_mapId = name.substr(3);
    return engine::Scenes::Load("Editor");
  }
  try {
    const engine::Json file =
        IsMap(name) && !stage_files::Has(name) ? engine::Json(Played(map_)) : stage_files::Read(name);
    if (file.contains("SaveRegionInfo"))
      draft.Replace(file.get<MapInfo>());
    else if (file.contains("meshDataList"))
      areas->TakeOver(file.get<SaveMeshData>());
    else
      throw std::runtime_error("neither a layout nor areas");
    Say(Words("EditorOpened", stage_files::Shown(name)));
  } catch (const std::exception& error) {
    Say(Words("EditorDamaged", stage_files::Shown(name), error.what()));
  }
  Changed();
}

// --- buttons

void ControlllManager::Changed() {
  scene.Follow(draft);
  items->FollowDraft();
  areas->SelectMeshsRender();
  changed_at_ = Time::Real();
  if (scene.Unknown() > 0) Say(Words("EditorUnknown", scene.Unknown()));
}

void ControlllManager::Edit(bool areas_now) {
  draws_areas_ = areas_now;
  Say(UIText(areas_now ? "EditorAreasHelp" : "EditorHelp"));
  items->SetEnabled(!areas_now);
  areas->object()->SetActive(areas_now);
  scene.Things()->SetActive(!areas_now);
  Child("GeneralFloder")->SetActive(!areas_now);
  Child("DrawMesh")->SetActive(areas_now);
}

// Ends a drag, whose step may be the one that is taken back.
void ControlllManager::GoThroughSteps(bool (LayoutDraft::*undo_or_redo)()) {
  items->LetGo();
  areas->LetGo();
  if ((draft.*undo_or_redo)()) Changed();
}

void ControlllManager::BtnListener(BtnName btnName, CallBack<BtnName> callBack) {
  LogInfo("BtnListener:{}", CSExtensions::EnumToString(btnName));
  switch (btnName) {
    case BtnName::Btn_edit:
      Edit(false);
      break;
    case BtnName::Btn_editmap:
      Edit(true);
      break;
    case BtnName::Btn_undo:
      GoThroughSteps(&LayoutDraft::Undo);
      break;
    case BtnName::Btn_redo:
      GoThroughSteps(&LayoutDraft::Redo);
      break;
    case BtnName::Btn_save:
      Save();
      break;
    case BtnName::Btn_turnLeft:
      items->Turn(-45);
      break;
    case BtnName::Btn_turnRight:
      items->Turn(45);
      break;
    case BtnName::Btn_remove:
      items->Delete();
      break;
    case BtnName::Btn_delete:
      areas->Clear();
      break;
    case BtnName::Btn_addRegion:
      areas->AddRegion();
      break;
    case BtnName::Btn_saveRegion:
      areas->SaveRegion();
      break;
    case BtnName::Btn_cancelSelect:
      areas->CancelSelect();
      break;
    default:
      break;
  }
  if (const CallBack<BtnName> reply = std::move(callBack)) reply(btnName);
}

void ControlllManager::OnFrame() {
  if (changed_at_ > 0 && Time::Real() > changed_at_ + kIdle) KeepUnsaved();
  if (!Input::Ctrl() || LayoutEditMode::Typing()) return;
  const bool shift = Input::KeyHeld(Key::LeftShift) || Input::KeyHeld(Key::RightShift);
  if (Input::KeyTyped(Key::Z)) BtnListener(shift ? BtnName::Btn_redo : BtnName::Btn_undo, {});
  if (Input::KeyTyped(Key::Y)) BtnListener(BtnName::Btn_redo, {});
  if (Input::KeyDown(Key::S)) BtnListener(BtnName::Btn_save, {});
}
