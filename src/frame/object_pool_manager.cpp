/*
 * Keeps a queue of hidden objects for each name. Init fills a queue with copies, GetObject takes
 * from the front and Recycle puts back at the end, finding the queue by the object's name; an
 * object renamed while in use is not taken back.
 */
#include "frame/object_pool_manager.h"

#include "engine/world.h"

using engine::Object;
using engine::Ref;

ObjectPoolManager::ObjectPoolManager() { Root(); }

Ref<Object> ObjectPoolManager::Root() {
  if (!node_tf_) {
    node_tf_ = engine::NewObject("ObjectsPool");
    engine::KeepAcrossScenes(node_tf_);
  }
  return node_tf_;
}

void ObjectPoolManager::Init(Ref<Object> original, int num, const std::string& exten) {
  const std::string name = original->Name() + exten;
  if (obj_dic_.contains(name)) return;
  // The entry must exist before Add, since Recycle ignores a name without a pool.
  obj_dic_[name];
  for (int i = 0; i < num; ++i) Add(original, name);
}

void ObjectPoolManager::Add(Ref<Object> original, const std::string& name) {
  const Ref<Object> copy = engine::Instantiate(original);
  copy->SetName(name);
  Recycle(copy);
}

Ref<Object> ObjectPoolManager::GetObject(const std::string& name) {
  const auto found = obj_dic_.find(name);
  if (found == obj_dic_.end()) return nullptr;
  std::deque<Ref<Object>>& pool = found->second;
  std::erase(pool, Ref<Object>());  // destroyed by someone else
  if (pool.empty()) return nullptr;
  const Ref<Object> object = pool.front();
  pool.pop_front();
  object->SetActive(true);
  // The last object is copied as it leaves, so a pool made with one copy still has one for the
  // next call.
  if (pool.empty()) Add(object, name);
  return object;
}

void ObjectPoolManager::Recycle(Ref<Object> obj) {
  const auto pool = obj_dic_.find(obj->Name());
  if (pool == obj_dic_.end()) return;
  obj->SetActive(false);
  obj->SetParent(Root(), engine::Keep::World);
  pool->second.push_back(obj);
}

void ObjectPoolManager::Clear() {
  for (auto& [name, pool] : obj_dic_)
    for (Ref<Object> object : pool)
      if (object) engine::Destroy(object);
  obj_dic_.clear();
  Root()->DestroyChildren();
}
