#pragma once

#include "city/hud/widgets/component_window.h"
#include "platform/ui/button.h"

namespace Ostrel {

// Opens another window over its own. That one is given the owner as its data.
class OpenWindowButton final : public platform::Button, public IOwnedWidget {
 public:
  static void Describe(platform::Description<OpenWindowButton>);
  void Init(IOwner& owner) override;

 private:
  std::string windowToOpenPath;
};

}  // namespace Ostrel
