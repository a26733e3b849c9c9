#pragma once

#include "platform/scenes/scene.h"
#include "platform/scenes/template.h"
#include "telemetry/report.h"

// Classes of which there is one, reached by X::Instance->Do(). What half the game asks has a short way beside
// its class, as TheProfile() and TheInventory(). That one raises while there is none; X::Instance tells.
namespace Vestra {

namespace internal {

template <class T>
std::string FullNameOf() {
  return platform::ReadableName(typeid(T).name());
}

// X::Instance of a class whose object is looked up or made when somebody asks for it.
template <class T, platform::Ref<T> (*find)()>
class FoundInstance {
 public:
  operator platform::Ref<T>() const { return find(); }
  explicit operator bool() const { return static_cast<bool>(find()); }
  T* operator->() const { return &*find(); }
  T& operator*() const { return *find(); }
};

}  // namespace internal

// A scene object that registers itself when it wakes. A newer one takes the place of the older.
template <class T>
class SingletonBehaviour : public platform::Component {
 public:
  static inline platform::Ref<T> Instance;
  bool destroyed = false;

 protected:
  void OnWake() override {
    if (Instance && !Instance->destroyed) {
      Report::Error("Trying to create a second instance of a singleton: " + LogName(), 1);
    }
    Instance = static_cast<T&>(*this);
  }
  void OnDestroy() override { destroyed = true; }
};

// Made when it is first asked for, and there until the program ends.
template <class T>
class Singleton : public platform::Counted {
  static platform::Ref<T> FindOrMake() {
    static platform::Ref<T> instance;
    if (!instance) {
      const platform::Ptr<T> made = platform::New<T>();
      platform::KeepWith(platform::Program(), made);
      instance = made;
    }
    return instance;
  }

 public:
  static constexpr internal::FoundInstance<T, &FindOrMake> Instance;
};

// The first one survives all loads; a later one destroys itself and its whole object when it wakes. A class
// that overrides OnWake calls this one first and goes on only while HasObject() holds.
template <class T>
class MonoSingleton : public platform::Component {
 public:
  static inline platform::Ref<T> Instance;

 protected:
  void OnWake() override {
    if (Instance) return Object().DestroyNow();
    Object().SurviveLoads();
    Instance = static_cast<T&>(*this);
  }
};

// Looked up in the scenes or made when it is asked for. Once one has been destroyed the program counts as
// ending, and no other is made.
template <class T>
class DontDestroyOnLoadSingleton : public platform::Component {
  static platform::Ref<T> FindOrMake() {
    if (applicationIsQuitting) {
      Report::Error("[Singleton] Instance '" + internal::FullNameOf<T>() +
                        "' already destroyed on application quit. Won't create again - returning null.",
                    1);
      return {};
    }
    if (!instance) CreateInstance();
    return instance;
  }
  static void CreateInstance() {
    const auto found = platform::Scenes::FindAll<T>();
    if (found.size() > 1) {
      Report::Error(
          "[Singleton] Something went really wrong  - there should never be more than 1 singleton! Reopening "
          "the scene "
          "might fix it.",
          1);
    }
    if (found.size() == 1) {
      instance = found.front();
      return;
    }
    platform::SceneObject& object = platform::SceneObject::Make();
    instance = object.Add<T>();
    object.SurviveLoads();
  }

  static inline platform::Ref<T> instance;
  static inline bool applicationIsQuitting = false;

 public:
  static constexpr internal::FoundInstance<T, &FindOrMake> Instance;

 protected:
  void OnDestroy() override { applicationIsQuitting = true; }
};

namespace Framework {

// Looked up in the loaded scenes; never made.
template <class T>
class Singleton : public platform::Component {
 protected:
  static platform::Ref<T> Find() {
    if (!_instance) _instance = platform::Scenes::Find<T>();
    return _instance;
  }
  static inline platform::Ref<T> _instance;

  void OnDestroy() override {
    if (_instance == static_cast<T*>(this)) _instance = nullptr;
  }

 public:
  static constexpr internal::FoundInstance<T, &Find> Instance;
  static bool IsValid() { return static_cast<bool>(_instance); }
};

namespace internal {

using namespace Vestra::internal;

template <class T>
platform::Ref<T> MakeObjectWith() {
  return platform::SceneObject::Make(FullNameOf<T>()).template Add<T>();
}

// From the template that has the name of the class.
template <class T>
platform::Ref<T> LoadObjectWith() {
  const auto original = platform::Template::Load(FullNameOf<T>());
  if (!original || !original->Root().template Find<T>()) return {};
  platform::SceneObject& copy = platform::Instantiate(*original);
  copy.SetName(FullNameOf<T>());
  return copy.template Find<T>();
}

// Looked up, or else made, until the program ends.
template <class T, platform::Ref<T> (*make)()>
class MadeSingleton : public Singleton<T> {
  static platform::Ref<T> FindOrMake() {
    if (!Singleton<T>::Find() && !_quitting) Singleton<T>::_instance = make();
    return Singleton<T>::Find();
  }
  static inline bool _quitting = false;

 public:
  static constexpr internal::FoundInstance<T, &FindOrMake> Instance;

 protected:
  void OnQuit() override { _quitting = true; }
};

// Survives all loads; a second one fails to wake.
template <class Base>
class Unique : public Base {
 protected:
  void OnWake() override {
    if (Base::IsValid()) platform::Raise("Duplicated manager");
    this->Object().SurviveLoads();
  }
};

}  // namespace internal

template <class T>
using AutoCreateSingleton = internal::MadeSingleton<T, &internal::MakeObjectWith<T>>;
template <class T>
using AutoLoadSingleton = internal::MadeSingleton<T, &internal::LoadObjectWith<T>>;
template <class T>
using Manager = internal::Unique<Singleton<T>>;
template <class T>
using AutoCreateManager = internal::Unique<AutoCreateSingleton<T>>;
template <class T>
using AutoLoadManager = internal::Unique<AutoLoadSingleton<T>>;

}  // namespace Framework

}  // namespace Vestra
