/*
 * Queues messages and shows them one after another as bubbles. TryShowNext leaves the first in the
 * queue while a tutorial or a window is in the way, and is called again when that ends. A bubble
 * fades in, may fade out after a time for reading, and destroys itself; its OnDestroyed event then
 * makes the controller try the next. ClearActive detaches from that event first, so that its
 * caller decides whether another follows.
 */
#include "city/windows/tooltips/tooltip_message.h"

#include <algorithm>
#include <cmath>

#include "city/config/languages/localization.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/text/reading.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

namespace {

// By TooltipMessage::Type.
constexpr std::string_view messagePaths[] = {
    "Prefabs/UI/HUD/HUDTooltipMessage", "Prefabs/UI/HUD/HUDTooltipMessageReverse",
    "Prefabs/UI/HUD/DoubleTapHint", "Prefabs/UI/HUD/HudTooltipMessageExpedition"};

}  // namespace

DESCRIBE(TooltipMessage) {
  BASE(Component);
  FIELDS(Field, tail);
}

void TooltipMessage::Show(const Data& data) {
  constexpr float fade = 0.25f, usualDuration = 2.5f;
  Field->SetText(data.Text);
  // Comes after SetText, as it measures the text.
  FitToText();
  destroyOnDisable = data.DestroyOnDisable;
  Object().Find<Button>()->OnClick.Add(this, [this, callback = data.Callback] {
    Object().Find<Button>()->OnClick.Clear();
    Object().Destroy();
    callback();
  });

  CanvasGroup& group = *Object().Find<CanvasGroup>();
  group.SetAlpha(0);
  Sequence life;
  life.Append(FadeTo(group, 1, fade));
  // Without this the bubble stays until it is pressed or removed from outside.
  if (data.HideAfterDelay) {
    const float seconds = SecondsToRead(data.Text, data.Duration.value_or(usualDuration));
    life.AppendPause(seconds).Append(FadeTo(group, 0, fade));
    life.AppendCall(this, [this] { Object().Destroy(); });
  }
  // Kept out of the sequence above, because a movement without end would never let the next part
  // begin.
  if (data.Jumping)
    MoveLocalXTo(Object(), Object().LocalPosition().x + 30, 0.5f)
        .Eased(Ease::OutCubic)
        .Repeated(kEndless, Loop::ThereAndBack);
}

// A short word would cover its neighbours with a bubble for three lines.
void TooltipMessage::FitToText() {
  RectTransform& bubble = RectTransform::Of(Object());
  // What the bubble is wider than its text field, both sides together.
  const float border = bubble.Width() - RectTransform::Of(Field->Object()).Width();
  const float wished = std::ceil(Field->Wish(Axis::Horizontal).preferred) + border;
  // Only ever narrows the bubble. With a bubble of 300, a field of 260 and a text of 90.2, it
  // becomes 91 + 40 = 131 wide.
  bubble.SetSize({std::min(bubble.Width(), wished), bubble.Height()});
}

// From the point of its edge that is nearest to the button.
void TooltipMessage::PointAt(const RectTransform& button) {
  constexpr float corner = 42;
  const Rect bubble = RectTransform::Of(Object()).LocalRect();
  // Brought into the bubble's own coordinates, so that it can be compared with its rectangle.
  const Vector2 target = button.RectIn(Object()).Center();
  const bool isAboveOrBelow = target.y > bubble.Top() || target.y < bubble.y;
  Vector2 place = Max(bubble.Min(), Min(target, bubble.Max()));
  // Keeps the tail away from the rounded ends of the upper and lower edges: in a bubble from -100
  // to 100, an x of 90 becomes 58. The bubble has to be at least 84 wide for this range to exist.
  if (isAboveOrBelow) place.x = std::clamp(place.x, bubble.x + corner, bubble.Right() - corner);
  tail->SetActive(true);
  tail->SetLocalPosition(place);
}

void TooltipMessage::OnDisable() {
  if (destroyOnDisable) Object().Destroy();
}

DESCRIBE(TooltipMessageController) {
  BASE(Component);
  FIELDS(Type, pointsAt);
}

TooltipMessageController& TooltipMessageController::CreateDoubleTapController(SceneObject& go,
                                                                              bool allowWindowAndTutor) {
  TooltipMessageController& controller = go.Add<TooltipMessageController>();
  // Set before Show, which may create the bubble at once and chooses the prefab by this type.
  controller.Type = TooltipMessage::Type::DoubleTap;
  controller.Show({.Text = Localization::Loc("#MOBILE_SB_CONFIRM_TEXT2"),
                   .Jumping = true,
                   .AllowWindowAndTutor = allowWindowAndTutor,
                   .Duration = 1.5f});
  return controller;
}

void TooltipMessageController::Show(TooltipMessage::Data data) {
  tooltipMessagesQueue.push_back(std::move(data));
  if (CanShow()) TryShowNext();
}

void TooltipMessageController::TryShowNext() {
  if (tooltipMessagesQueue.empty()) return;
  // A copy, for the entry leaves the queue below while its data is still needed.
  const TooltipMessage::Data next = tooltipMessagesQueue.front();
  const auto waitFor = [this](Event<>& moment, Counted& owner) {
    // Waits for one occurrence and then runs all the checks again, as a window may be open when
    // the tutorial ends. The subscription is kept so that ClearAll can cut it.
    waiting_ = ValuesOf(moment, owner).First().Subscribe(this, &TooltipMessageController::TryShowNext);
  };
  if (!next.AllowWindowAndTutor) {
    TutorialController& tutorials = TheTutorials();
    WindowManager& windows = TheWindows();
    if (tutorials.IsActive()) return waitFor(tutorials.OnInactive, tutorials);
    if (windows.IsAnyWindowInQueueOrOpen()) return waitFor(windows.OnLastWindowClosed, windows);
  }
  tooltipMessagesQueue.pop_front();
  // Remembered so that KeepIfCovered can queue it again.
  shown_ = next;
  ShowNext(next);
}

void TooltipMessageController::ShowNext(const TooltipMessage::Data& data) {
  CityAudioController::Instance->PlaySound(AudioClipType::QuestNew);
  activeTooltipMessage = ResourcesManagerExt::InstantiatePrefab<TooltipMessage>(
      *ResourcesManager::Instance, messagePaths[static_cast<std::size_t>(Type)],
      data.Parent ? &data.Parent->Object() : &Object());
  SceneObject& message = activeTooltipMessage->Object();
  const bool isLeft = Type == TooltipMessage::Type::LeftQuest;
  const Vector2 anchor(isLeft ? 0 : 1, 0.5f);
  RectTransform::Of(message).SetAnchors(anchor, anchor);
  if (data.Target) {
    // The distance from the target's pivot to its left edge: a width of 80 with a pivot of 0.5
    // gives 40. The bubble starts at the pivot and is moved aside by this, to the left for
    // LeftQuest and otherwise to the right.
    const float aside = data.Target->Width() * data.Target->Pivot().x;
    message.SetPosition(data.Target->Object().Position());
    message.SetLocalPosition(message.LocalPosition() + Vector3(isLeft ? -aside : aside, 0, 0));
  }
  activeTooltipMessage->OnDestroyed.Add(this, &TooltipMessageController::OnMessageGone);
  activeTooltipMessage->Show(data);
  // Has to follow Show, which changes the bubble's width. The message's own target takes
  // precedence over pointsAt; with neither, PointAt isn't called.
  if (const auto& button = data.Target ? data.Target : pointsAt) activeTooltipMessage->PointAt(*button);
}

void TooltipMessageController::OnMessageGone() {
  activeTooltipMessage = nullptr;
  // While the controller itself is ending, no further bubble may be created.
  if (!Object().IsEnding()) TryShowNext();
}

void TooltipMessageController::ClearActive(bool showNext) {
  if (!activeTooltipMessage) return;
  // Otherwise the destruction would show the next message even when showNext is false.
  activeTooltipMessage->OnDestroyed.Remove(this, &TooltipMessageController::OnMessageGone);
  SceneObject& message = std::exchange(activeTooltipMessage, nullptr)->Object();
  // A message already on its way out has had its turn and isn't queued again.
  if (showNext && !message.IsDoomed()) KeepIfCovered();
  message.Destroy();
  if (showNext) TryShowNext();
}

void TooltipMessageController::KeepIfCovered() {
  // Goes to the front, so that it is shown again before those that were queued after it.
  if (TheWindows().IsAnyWindowOpen()) tooltipMessagesQueue.push_front(shown_);
}

void TooltipMessageController::ClearAll() {
  // Cut first, so that the end of a tutorial or the closing of a window no longer calls
  // TryShowNext for what was cleared.
  if (waiting_) waiting_->Cut();
  ClearActive(false);
  tooltipMessagesQueue.clear();
}

}  // namespace Ostrel
