#pragma once

#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {

ENUM(ViewState, Hidden, Showing, Visible, Hiding);
ENUM(ViewStart, None, Show);

// A control of the view framework was used; the device's back key is the button "Back".
struct ViewButtonMessage {
  std::string button;
};

// A screen that shows and hides itself. It is active from the start of its show to the end of its hide. The
// start events come inside the call, after state and list are set; the end events never do, not even for an
// instant change.
class UIView final : public Component {
 public:
  static void Describe(Description<UIView>);

  // "View - Shop(Clone)" is the view "Shop", unless the template says otherwise.
  std::string ViewName() const;
  const std::string& Category() const { return category; }
  ViewState State() const { return state_; }
  bool IsShowing() const { return state_ == ViewState::Showing; }
  bool IsVisible() const { return state_ == ViewState::Visible; }
  bool IsHiding() const { return state_ == ViewState::Hiding; }
  bool IsHidden() const { return state_ == ViewState::Hidden; }

  void Show(bool instantly = false);
  void Hide(bool instantly = false);
  // What it does in its next frame, if nobody has shown or hidden it by then.
  void SetStartBehaviour(ViewStart behaviour) { start = behaviour; }

  Event<> OnShowStart, OnShowEnd, OnHideStart, OnHideEnd;

  // All that are showing, visible or hiding, in the order of showing.
  static const std::vector<Ref<UIView>>& VisibleViews();
  static Ref<UIView> FindVisible(std::string_view name);
  // From now on the back key sends its message. The first view sees to it; who listens without any calls it.
  static void ListenToBackKey();

 private:
  void OnWake() override;
  void OnDestroy() override;
  Task<> StartLater();
  Task<> TellEndLater(bool shown);
  void Change(ViewState passing, bool instantly);
  void Finish();
  void Animate(bool in, bool fromRest);

  std::string name;
  std::string category = "default";
  ViewStart start = ViewStart::None;

  ViewState state_ = ViewState::Hidden;
  bool wasUsed_ = false;
  Ptr<Job> ending_;
  Tween fade_, growth_;
};

}  // namespace platform
