#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/movement.h"
#include "platform/scenes/scene_object.h"

// The lines that animation files are made of.
namespace platform {

// How far animations hold objects aside from where they stand. It lasts from one animation to the next.
class Shifts {
 public:
  Vector3 Of(const SceneObject& object) const;
  void Set(SceneObject& object, const Vector3& shift);

 private:
  struct Shift {
    Ref<SceneObject> object;
    Vector3 way;
  };
  std::vector<Shift> shifts_;
};

// One change of one value:
//
//   scale 0.86 > 1 in 0.3 OutBack 1.4         of the animated object itself
//   alpha > 0 in 0.25                         from what it is now
//   shift 0,-6 > 0,6 in 1.2 endless back      aside from where it stands, to and fro
//   angle 0 > 360 in 30 Linear endless of Sun/Rays
//   active off after 0.5 of Hint              at once, when its time has come
//   sprite star after 0.5 of Icon
//   DissolveHelper.Range 0 > 1 in 0.5         a number of a component
class ClipMove {
 public:
  void Spell(std::string& text) const { text += text_; }
  bool Unspell(std::string_view text);

  // None, with a warning, when the animated object lacks what it changes. The owner keeps the shifts.
  Ptr<internal::Movement> Make(SceneObject& animated, Counted& owner, Shifts& shifts) const;
  float End() const;  // of its first repeat

 private:
  std::string text_, value_, object_, from_, to_;
  internal::Movement::Options options_;
};

// Calls an operation of the components of the animated object: "OnAppeared at 0.3", or "OnAppeared" at the
// end.
class ClipCall {
 public:
  void Spell(std::string& text) const { text += text_; }
  bool Unspell(std::string_view text);

  const std::string& Operation() const { return operation_; }
  bool IsAtEnd() const { return isAtEnd_; }
  float At() const { return at_; }

 private:
  std::string text_, operation_;
  float at_ = 0;
  bool isAtEnd_ = true;
};

// Calls it on every component that has it. False when none does.
bool CallByName(SceneObject& object, std::string_view operation);

}  // namespace platform
