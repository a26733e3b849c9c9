#pragma once

#include <string>

#include "platform/loop/task.h"
#include "platform/scenes/component.h"

// Small buttons in popups and screens that open and close popups.
namespace platform {
class Button;
class UIView;
}  // namespace platform

namespace Vestra {

class BasePopup;

// Stands on the popup's own object and closes it.
class ButtonHidePopup final : public platform::Component {
 public:
  static void Describe(platform::Description<ButtonHidePopup>);

 private:
  static constexpr float ReleaseTime = 0.75f;  // s before a popup that has just come can be closed

  void OnWake() override;
  void OnEnable() override;
  void Click();
  platform::Task<> Release();

  platform::Ref<platform::Button> button_;
  platform::Ref<platform::UIView> view_;
  platform::Ref<BasePopup> popup_;
};

class ShowViewButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ShowViewButton>);

 private:
  void OnStart() override;

  std::string _name;
  bool _hideAll = true;  // before it opens
};

// For anything that can be touched.
class ShowViewOnPointerClick final : public platform::Component {
 public:
  static void Describe(platform::Description<ShowViewOnPointerClick>);

 private:
  void OnStart() override;
  void Click();

  std::string _name;
};

class ClearUIStackButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ClearUIStackButton>);

 private:
  void OnStart() override;
};

}  // namespace Vestra
