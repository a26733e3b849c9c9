#pragma once

#include <cstdint>
#include <string>

#include "platform/object/counted.h"

namespace platform {

class ComponentTriggers;
class SceneObject;
enum class Keep;
template <class T>
class Description;

// The moments of a frame at which components are called, in this order.
enum class Turn : std::uint8_t { Start, FixedStep, Update, LateUpdate };
inline constexpr int kTurns = 4;

// What a scene object can do. A class overrides the callbacks that it needs; one that it lacks costs nothing.
// An error in a callback is logged and ends only that callback.
class Component : public Counted {
 public:
  static void Describe(Description<Component>);

  // The object that carries it, from OnInjected on; raises when the component has been destroyed.
  SceneObject& Object() const;
  bool HasObject() const { return object_ != nullptr; }

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsActive() const;  // enabled, on an object that is active in the scene
  bool HasStarted() const { return started_; }

  void Destroy();     // at the end of the frame; until then it goes on as before
  void DestroyNow();  // inside the call

  // Ends what is tied to it as soon as the object is switched off, or the component is destroyed.
  Counted& TiesWhileActive();

  ComponentTriggers* Triggers();  // see triggers.h; none when it has gone

  std::string LogName() const;  // "object's name (class)"

 protected:
  Component();

 private:
  virtual void OnInjected() {}  // its needs are filled and the whole tree stands, but nothing is awake yet
  virtual void OnWake() {}      // once, inside the call that makes it, also on an inactive object
  virtual void OnEnable() {}    // each time it becomes active, inside the call that changes it
  virtual void OnStart() {}     // once, in the first frame in which it is active, before its first update
  virtual void OnFixedStep();   // once for every step of game time: none, one or several times a frame
  virtual void OnUpdate();      // every frame while it is active
  virtual void OnLateUpdate();  // every frame, after all updates, tweens and animations
  virtual void OnDisable() {}   // each time it stops being active
  virtual void OnDestroy() {}   // once, after OnDisable; its object and references to it are still there
  virtual void OnParentChange(Keep) {}  // its object has another parent; not while it is made
  virtual void OnChildrenChange() {}    // a child came, left or took another place among the others
  virtual void OnPause(bool) {}         // the program goes to the background, or comes back
  virtual void OnFocus(bool) {}         // the program gets the keys and the pointer, or loses them
  virtual void OnQuit() {}              // the program ends, before anything is destroyed

  // Lower ones are called first in every turn, equal ones in the order in which they became active.
  virtual int CallOrder() const { return 0; }

 private:
  friend class SceneObject;
  friend class TurnRows;
  friend void CallComponents(Turn turn);
  friend void DestroyDoomed();
  friend class Application;

  enum class Life : std::uint8_t { Stored, Waking, Awake, Gone };
  static constexpr std::uint32_t kAbsent = ~0u;

  void Inject();
  void Wake();
  void Start();
  void FollowActivity();  // of itself and its object
  void CallOnChange();
  void JoinTurns();
  void LeaveTurns();
  void SayGoodbye();  // OnDisable and OnDestroy
  void Release();     // from its object, which empties all references to it

  SceneObject* object_ = nullptr;
  Ptr<Counted> tiesWhileActive_;
  Ptr<ComponentTriggers> triggers_;
  std::uint32_t places_[kTurns] = {kAbsent, kAbsent, kAbsent, kAbsent};  // in the rows of the turns
  std::uint8_t lacks_ = 0;  // one bit for each turn in which its class has no callback
  Life life_ = Life::Stored;
  bool enabled_ = true;
  bool active_ = false;
  bool started_ = false;
  bool doomed_ = false;
};

}  // namespace platform
