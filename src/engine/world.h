#pragma once

#include <string_view>

#include "engine/object.h"

namespace engine {

// The scene's objects. Templates stand outside: they are never found, stepped or shown.

// By name among active objects, in tree order; with a path ("Canvas/Page/Row") the first part is such an object and
// the rest may be hidden. Empty when missing.
Ref<Object> Find(std::string_view name_or_path);
std::vector<Ref<Object>> Roots();
template <class T>
std::vector<Ref<T>> FindAll(bool hidden = false) {
  std::vector<Ref<T>> all;
  for (Ref<Object> root : Roots())
    for (Ref<T> found : root->GetAllInChildren<T>(hidden)) all.push_back(found);
  return all;
}
template <class T>
Ref<T> FindFirst() {
  const auto all = FindAll<T>();
  return all.empty() ? Ref<T>() : all.front();
}

Ref<Object> NewObject(std::string name, Ref<Object> parent = {});

// A copy of a template or of a live object with all below it, named "<name>(Clone)". References inside the original
// point into the copy. OnCreate and OnEnable have run when this returns, unless something above is hidden.
Ref<Object> Instantiate(Ref<Object> original, Ref<Object> parent = {}, Keep keep = Keep::Local);
Ref<Object> Instantiate(Ref<Object> original, Vec3 position, Quat rotation, Ref<Object> parent = {});

// At once: OnDisable, OnDestroy, every handle reads as empty, no search finds it. The memory goes at the end of the
// frame, so a component may finish the handler in which it destroyed itself; its object() is empty from then on.
void Destroy(Ref<Object> object);
void Destroy(Ref<Component> component);
void Destroy(Ref<Object> object, float after_seconds);  // scaled
void KeepAcrossScenes(Ref<Object> object);              // makes it a root

// For loaders: builds an object tree outside the scene. The owner destroys it with Destroy().
Ref<Object> NewTemplateObject(std::string name, Ref<Object> parent = {});

}  // namespace engine
