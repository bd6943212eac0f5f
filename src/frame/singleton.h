#pragma once

namespace Pellmora::Utils {

// The one instance of a plain class, made on first use and kept for the process.
//   class ObjectPoolManager : public Singleton<ObjectPoolManager> { … };   ObjectPoolManager::Instance().Clear();
template <class T>
class Singleton {
 public:
  static T& Instance() {
    CreateInstance();
    return *instance_;
  }
  static T& GetInstance() { return Instance(); }
  static void CreateInstance() {
    if (!instance_) instance_ = new T;
  }

 private:
  inline static T* instance_ = nullptr;
};

}  // namespace Pellmora::Utils

using Pellmora::Utils::Singleton;
