#pragma once

#include "platform/container/need.h"
#include "platform/ui/ui_view.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/top_ui_type.h"

namespace Vestra {

// The base of all popups of the merge game. It stands beside its view and ties it to the stack of popups and
// to the two HUDs. A popup that takes values overrides Show, reads them and then calls the base.
class BasePopup : public platform::Component {
 public:
  static void Describe(platform::Description<BasePopup>);

  virtual void Show(bool instantAction = false, const ViewArguments& args = {});
  virtual void Hide(bool instantAction = false);
  virtual bool CanHide() { return true; }
  void Close();      // for the buttons of templates
  void HideForce();  // at once, also from the middle of the stack
  void ClearStack();

  bool IsShown() const { return isShown; }  // from the start of its show to the start of its hide
  platform::UIView& GetView() const { return *View; }
  bool UseBackButton() const { return _useBackButton; }
  void SetBackButton(bool value) { _useBackButton = value; }
  bool IsPushingTop() const;

 protected:
  virtual void OnStartShow();
  virtual void OnStartHide();
  virtual void OnFinishedShow() {}
  virtual void OnFinishedHide() {}
  // Its needs are filled: the place to listen to others, also for a popup that has never been shown.
  virtual void Construct() {}

  // Unlike IsShown, also of a popup that takes no part in the stack.
  bool IsOpen() const { return View->IsShowing() || View->IsVisible(); }

  platform::Ref<platform::UIView> View;
  platform::Need<UIViewController> _viewManager;

 private:
  void OnInjected() final;
  void ConstructBase();
  bool IsGone(std::string_view error) const;

  bool _useStack = true, _useBackButton = true;
  TopUIType _topUIType = TopUIType::All;
  bool isShown = false;
};

}  // namespace Vestra
