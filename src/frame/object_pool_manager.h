#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/component.h"
#include "frame/singleton.h"

// Hidden copies of effects and small scene objects that are shown often. An object belongs to the pool that has its
// name.
//   ObjectPoolManager::Instance().Init(template->Root(), 20);
//   Ref<Object> smoke = ObjectPoolManager::Instance().GetObject("Yanwu");   … Recycle(smoke);
class ObjectPoolManager : public Singleton<ObjectPoolManager> {
 public:
  ObjectPoolManager();

  void Init(engine::Ref<engine::Object> original, int num, const std::string& exten = "");
  engine::Ref<engine::Object> GetObject(const std::string& name);  // shown, still below the pool's root; may be empty
  void Recycle(engine::Ref<engine::Object> obj);
  void Clear();

 private:
  void Add(engine::Ref<engine::Object> original, const std::string& name);  // one more copy for the pool `name`
  engine::Ref<engine::Object> Root();

  engine::Ref<engine::Object> node_tf_;
  std::map<std::string, std::deque<engine::Ref<engine::Object>>> obj_dic_;
};
