#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/scene_object.h"

namespace platform {

struct Type;

// A call that a template writes as text: ".Buy", ".ShowTab 3", "Tabs/Second.Open". The operation belongs to
// the nearest object from the control upwards that has it; with a path, to the object there.
class TemplateCall {
 public:
  void Spell(std::string& text) const;
  bool Unspell(std::string_view text);

  // Hands over the written argument, else the given value when the operation takes one of its kind. An
  // unknown operation is logged.
  void Run(const SceneObject& from, const Type* type = nullptr, const void* value = nullptr) const;
  bool IsKnownFrom(const SceneObject& from) const;

 private:
  struct Target;
  Target Find(const SceneObject& from) const;

  std::string path_, operation_, argument_;
  bool hasArgument_ = false;
};

using TemplateCalls = std::vector<TemplateCall>;

}  // namespace platform
