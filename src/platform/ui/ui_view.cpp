/*
 * Takes a view from hidden to visible and back through two passing states. Show and Hide lead to
 * Change, which sets the state, starts a fade and a growth and raises the start event; the end of
 * the growth calls Finish, which settles the state and leaves the end event to a later frame. The
 * list of visible views is common to all views and holds references that can go empty, so it is
 * swept before it is handed out.
 */
#include "platform/ui/ui_view.h"

#include <algorithm>

#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/canvas.h"

namespace platform {

DESCRIBE(UIView) {
  BASE(Component);
  FIELDS(name, category, start);
}

namespace {

std::vector<Ref<UIView>>& Visible() {
  static std::vector<Ref<UIView>> views;
  return views;
}

}  // namespace

void UIView::ListenToBackKey() {
  static const auto listens =
      MakeForGood([] { return Input::OnBack().Add(Platform(), [] { Publish(ViewButtonMessage{"Back"}); }); });
  (void)listens;
}

const std::vector<Ref<UIView>>& UIView::VisibleViews() {
  std::erase_if(Visible(), [](const Ref<UIView>& view) { return !view; });
  return Visible();
}

Ref<UIView> UIView::FindVisible(std::string_view name) {
  const auto& views = VisibleViews();
  const auto found =
      std::ranges::find_if(views, [&](const Ref<UIView>& view) { return view->ViewName() == name; });
  return found == views.end() ? nullptr : *found;
}

std::string UIView::ViewName() const {
  if (!name.empty()) return name;
  constexpr std::string_view before = "View - ", after = "(Clone)";
  std::string_view own = Object().Name();
  if (own.starts_with(before)) own.remove_prefix(before.size());
  if (own.ends_with(after)) own.remove_suffix(after.size());
  return std::string(own);
}

void UIView::OnWake() {
  ListenToBackKey();
  Object().SetActive(false);
  StartLater().OwnedBy(this);
}

void UIView::OnDestroy() { std::erase(Visible(), Ref<UIView>(*this)); }

// The frame's wait lets the creator set the start behaviour or show the view first. A Show
// followed by a Hide in that time also counts as use, so the view stays hidden.
Task<> UIView::StartLater() {
  co_await NextFrame();
  if (!wasUsed_ && start == ViewStart::Show) Show();
}

void UIView::Show(bool instantly) {
  if (state_ == ViewState::Showing || state_ == ViewState::Visible) return;
  Change(ViewState::Showing, instantly);
}

void UIView::Hide(bool instantly) {
  if (state_ == ViewState::Hiding || state_ == ViewState::Hidden) return;
  Change(ViewState::Hiding, instantly);
}

// A change in the middle of another one goes on from where things stand, and the other one never ends.
void UIView::Change(ViewState passing, bool instantly) {
  const bool in = passing == ViewState::Showing;
  // Read before state_ is overwritten below.
  const bool fromRest = state_ == ViewState::Hidden;
  wasUsed_ = true;
  // A killed growth does not call Finish, and a stopped ending_ does not raise its event, so
  // nothing of the earlier change comes through later.
  fade_.Kill();
  growth_.Kill();
  if (ending_) ending_->Stop();
  state_ = passing;
  if (in) {
    std::erase(Visible(), Ref<UIView>(*this));
    Visible().push_back(*this);
    Object().SetActive(true);
  }
  Animate(in, fromRest);
  (in ? OnShowStart : OnHideStart).RaiseFenced();
  // A listener of the start event may have turned the view round; then the tweens belong to the
  // opposite change and must not be completed here.
  if (instantly && state_ == passing) growth_.Complete(), fade_.Complete();
}

void UIView::Animate(bool in, bool fromRest) {
  constexpr float fadeIn = .12f, openTime = .3f, closeTime = .25f;
  CanvasGroup& group = Object().FindOrAdd<CanvasGroup>();
  const Ref<SceneObject> panel = Object().FindChild("Panel");
  if (fromRest) {
    group.SetAlpha(0);
    if (panel) panel->SetLocalScale(Vector3::One * .86f);
  }
  fade_ = platform::Animate(&group, group.Alpha(), in ? 1.0f : 0.0f, in ? fadeIn : closeTime,
                            [&group](float alpha) { group.SetAlpha(alpha); });
  fade_.Eased(Ease::Linear).Unscaled();
  const Ref<SceneObject> grows = panel ? panel : Ref<SceneObject>(Object());
  // Without a panel the scale runs from 1 to 1. Nothing grows, but the tween still has to run, as
  // its end is what calls Finish.
  const float from = panel ? panel->LocalScale().x : 1;
  growth_ = platform::Animate(this, from, panel && !in ? .92f : 1.0f, in ? openTime : closeTime,
                              [grows](float scale) {
                                if (grows) grows->SetLocalScale(Vector3::One * scale);
                              });
  // Finish hangs on the growth because the fade is not longer: 0.12 against 0.3 seconds on
  // showing, 0.25 for both on hiding.
  growth_.Eased(in ? Ease::OutBack : Ease::InQuad, 1.4f).Unscaled().OnCompleted(this, &UIView::Finish);
}

void UIView::Finish() {
  const bool in = state_ == ViewState::Showing;
  state_ = in ? ViewState::Visible : ViewState::Hidden;
  if (!in) {
    std::erase(Visible(), Ref<UIView>(*this));
    Object().SetActive(false);
  }
  ending_ = TellEndLater(in).OwnedBy(this);
}

Task<> UIView::TellEndLater(bool shown) {
  co_await NextFrame();
  (shown ? OnShowEnd : OnHideEnd).RaiseFenced();
}

}  // namespace platform
