#pragma once

#include <algorithm>
#include <any>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/class_info.h"
#include "frame/tables/enum_names.h"

GAME_ENUM(BtnType, Btn_edit, Btn_drawMesh);  // whose button
GAME_ENUM(BtnName, Btn_edit, Btn_editmap, Btn_undo, Btn_save, Btn_load, Btn_creat, Btn_delete, Btn_addRegion,
          Btn_saveRegion, Btn_cancelSelect, Btn_getmodel, Btn_redo, Btn_turnLeft, Btn_turnRight, Btn_remove);

// A method of one object, or nothing. Unlike functions they can be compared: same object, same method.
template <class... Args>
class CallBack {
 public:
  CallBack() = default;
  template <class T>
  CallBack(T* target, void (T::*method)(Args...))
      : call_([target, method](Args... args) { (target->*method)(args...); }),
        target_(target),
        method_(reinterpret_cast<const char*>(&method), sizeof method) {}

  void operator()(Args... args) const { call_(args...); }
  explicit operator bool() const { return target_ != nullptr; }
  bool operator==(const CallBack& other) const { return target_ == other.target_ && method_ == other.method_; }

 private:
  std::function<void(Args...)> call_;
  const void* target_ = nullptr;
  std::string method_;  // the bytes of its address
};

// Between the editor's panels and whoever acts on their buttons. All listeners to one type take the same arguments; who
// adds, removes or sends others gets a std::logic_error.
//   ButtonManager::AddListener(BtnType::Btn_edit, CallBack(this, &ControlllManager::BtnListener));
//   ButtonManager::Broadcast(BtnType::Btn_edit, BtnName::Btn_save, CallBack(this, &UIEdit::BtnClickCallback));
class ButtonManager {
 public:
  template <class... Args>
  static void AddListener(BtnType type, const CallBack<Args...>& callback) {
    Entry& entry = table_.try_emplace(type, List<Args...>(), Shape<Args...>()).first->second;
    auto* list = std::any_cast<List<Args...>>(&entry.list);
    if (!list) {
      Fail("尝试为事件{0}添加不同类型的委托，当前事件所对应的委托是{1}，要添加的委托类型为{2}", type, entry.shape,
           Shape<Args...>());
    }
    list->push_back(callback);
  }

  template <class... Args>
  static void RemoveListener(BtnType type, const CallBack<Args...>& callback) {
    const auto entry = table_.find(type);
    if (entry == table_.end()) Fail("移除监听错误，没有事件{0}", type);
    auto* list = std::any_cast<List<Args...>>(&entry->second.list);
    if (!list) {
      Fail("移除监听错误：尝试为事件{0}移除不同的委托，当前委托为{1}，要移除的委托{2}", type, entry->second.shape,
           Shape<Args...>());
    }
    const auto last = std::find(list->rbegin(), list->rend(), callback);
    if (last != list->rend()) list->erase(std::next(last).base());
    if (list->empty()) table_.erase(entry);
  }

  template <class... Args>
  static void Broadcast(BtnType type, Args... args) {
    const auto entry = table_.find(type);
    if (entry == table_.end()) return;
    const auto* list = std::any_cast<List<Args...>>(&entry->second.list);
    if (!list) Fail("广播事件错误：事件{0}对应的委托具有不同的类型{1}", type, entry->second.shape);
    for (const CallBack<Args...>& call : List<Args...>(*list)) call(args...);  // a copy: listeners may go meanwhile
  }

 private:
  template <class... Args>
  using List = std::vector<CallBack<Args...>>;
  struct Entry {
    Entry(std::any l, std::string s) : list(std::move(l)), shape(std::move(s)) {}
    std::any list;      // a List<…>
    std::string shape;  // for messages
  };
  template <class... Args>
  static std::string Shape() {
    return engine::ClassNameOf(typeid(CallBack<Args...>));
  }
  [[noreturn]] static void Fail(const char* message, BtnType type, const std::string& held = "",
                                const std::string& given = "");

  inline static std::map<BtnType, Entry> table_;
};
