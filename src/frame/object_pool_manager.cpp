#include "frame/object_pool_manager.h"

#include "engine/world.h"

using engine::Object;
using engine::Ref;

ObjectPoolManager::ObjectPoolManager() { Root(); }

Ref<Object> ObjectPoolManager::Root() {
  if (!nodeTf) {
    nodeTf = engine::NewObject("ObjectsPool");
    engine::KeepAcrossScenes(nodeTf);
  }
  return nodeTf;
}

void ObjectPoolManager::Init(Ref<Object> original, int num, const std::string& exten) {
  const std::string name = original->Name() + exten;
  if (m_objDic.contains(name)) return;
  m_objDic[name];
  for (int i = 0; i < num; ++i) Add(original, name);
}

void ObjectPoolManager::Add(Ref<Object> original, const std::string& name) {
  const Ref<Object> copy = engine::Instantiate(original);
  copy->SetName(name);
  Recycle(copy);
}

Ref<Object> ObjectPoolManager::GetObject(const std::string& name) {
  const auto found = m_objDic.find(name);
  if (found == m_objDic.end()) return nullptr;
  std::deque<Ref<Object>>& pool = found->second;
  std::erase(pool, Ref<Object>());  // destroyed by someone else
  if (pool.empty()) return nullptr;
  const Ref<Object> object = pool.front();
  pool.pop_front();
  object->SetActive(true);
  if (pool.empty()) Add(object, name);
  return object;
}

void ObjectPoolManager::Recycle(Ref<Object> obj) {
  const auto pool = m_objDic.find(obj->Name());
  if (pool == m_objDic.end()) return;
  obj->SetActive(false);
  obj->SetParent(Root(), engine::Keep::World);
  pool->second.push_back(obj);
}

void ObjectPoolManager::Clear() {
  for (auto& [name, pool] : m_objDic)
    for (Ref<Object> object : pool)
      if (object) engine::Destroy(object);
  m_objDic.clear();
  Root()->DestroyChildren();
}
