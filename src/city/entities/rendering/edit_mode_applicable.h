#pragma once

#include <vector>

#include "platform/scenes/component.h"

namespace Ostrel {

enum class EditMode;

// What makes way while the player rearranges the city.
struct IEditModeApplicable {
  virtual void ApplyEditMode(EditMode mode, bool apply) = 0;

 protected:
  ~IEditModeApplicable() = default;
};

// Passes the mode on to others.
class EditModeApplicable final : public platform::Component, public IEditModeApplicable {
 public:
  static void Describe(platform::Description<EditModeApplicable>);

  void AddDelegate(platform::Ref<IEditModeApplicable> delegate) { editModeDelegates.push_back(delegate); }
  void ApplyEditMode(EditMode mode, bool apply) override;

 private:
  std::vector<platform::Ref<IEditModeApplicable>> editModeDelegates;
};

}  // namespace Ostrel
