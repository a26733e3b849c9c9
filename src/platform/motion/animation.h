#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/content.h"
#include "platform/motion/clip_lines.h"
#include "platform/object/enum.h"

// What an animator plays. A file in content/animations reads so:
//
//   {"entry": "Closed",
//    "states": {
//      "Open": {"moves": ["scale 0.86 > 1 in 0.3 OutBack 1.4", "alpha 0 > 1 in 0.12"],
//               "calls": ["OnAppeared"]},
//      "Spin": {"moves": ["angle 0 > 360 in 2 Linear of Wheel"], "loop": true}},
//    "switches": ["Open > Spin when Speed > 0.5", "Spin > Open when Speed < 0.5 and not locked"]}
namespace platform {

struct AnimationState {
  static void Describe(Description<AnimationState>);

  float Length() const;  // of one round

  std::vector<ClipMove> moves;
  std::vector<ClipCall> calls;
  float seconds = 0;  // when it lasts longer than its moves
  bool loop = false;
  std::string then;  // the state that follows when it is over
};

// The way from one state to another: "Open > Spin when Speed > 0.5 in 0.2". "any" is every other state.
class AnimationSwitch {
 public:
  struct Condition {
    enum class Kind { On, Off, Above, Below } kind = Kind::On;
    std::string name;
    float limit = 0;
  };

  void Spell(std::string& text) const { text += text_; }
  bool Unspell(std::string_view text);

  bool LeadsFrom(std::string_view state) const;
  const std::string& To() const { return to_; }
  float Seconds() const { return seconds_; }  // for which the switch counts as going on
  const std::vector<Condition>& Conditions() const { return conditions_; }
  bool Asks(std::string_view name) const;

 private:
  std::string text_, from_, to_;
  std::vector<Condition> conditions_;
  float seconds_ = 0;
};

class AnimationController final : public Counted {
 public:
  static void Describe(Description<AnimationController>);
  // "window" is content/animations/window.json. Empty when there is no such file.
  static Ptr<AnimationController> Load(std::string_view name);
  static Ptr<AnimationController> Read(std::string_view json, std::string_view name, Problems& problems);

  const std::string& Name() const { return name_; }
  const std::string& Entry() const { return entry; }
  const AnimationState* Find(std::string_view state) const;
  const std::vector<AnimationSwitch>& Switches() const { return switches; }

 private:
  std::string name_;
  std::string entry;  // where it begins; without one the object rests
  std::map<std::string, AnimationState, std::less<>> states;
  std::vector<AnimationSwitch> switches;
};

}  // namespace platform
