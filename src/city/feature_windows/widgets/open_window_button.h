#pragma once

#include "city/hud/widgets/component_window.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

// Opens another window over its own. That one is given the owner as its data.
class OpenWindowButton final : public platform::Button, public IOwnedWidget {
 public:
  static void Describe(platform::Description<OpenWindowButton>);
  void Init(IOwner& owner) override;

 private:
  std::string windowToOpenPath;
};

// What such a button opens. Its template puts it together from widgets, which read the data of the first
// window.
class OwnedWindow final : public BaseWindow, public IWindowFromData<platform::Ref<IOwner>>, public IOwner {
 public:
  static void Describe(platform::Description<OwnedWindow>);
  using BaseWindow::Init;
  void Init(const platform::Ref<IOwner>& owner) override;

 private:
  const platform::Counted& Model() const override { return owner_->Model(); }
  void CloseOwner() override { Close(); }

  platform::Ref<IOwner> owner_;
};

}  // namespace Ostrel
