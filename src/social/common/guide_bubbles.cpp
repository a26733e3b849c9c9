/*
 * Shows speech bubbles according to what the player's saved data say: GuideProfile follows the
 * nickname, GuideFriends the current step of the friends' tutorial. Both subscribe in OnInjected,
 * and their screens can switch them through OnOff as well. GuideProfile has its words typed by the
 * TextWriter of the base class, while GuideFriends binds its text at once and moves a hand beside
 * it.
 */
#include "social/common/guide_bubbles.h"

#include "lobby/dialogues/text_writer.h"
#include "platform/content/terms.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/localize.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/social/friends_data_local.h"
#include "scene/text_binding.h"
#include "ui/controls/ui_event_handle_manage.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuideUI) {
  BASE(Component);
  FIELDS(_text, _buttonHide);
}

void GuideUI::TryStartWriter() {
  constexpr float lettersPerSecond = 30;
  const Ref<Localize> binding = _text ? _text->Object().Find<Localize>() : nullptr;
  if (!binding) return;
  // Only the first call reads the term, because the typing takes it off the text. It also adds the
  // listener, so that a change of language comes back here and types the new words.
  if (!_writer) {
    _writer = New<TextWriter>();
    term_ = binding->Term();
    Terms::LanguageChanged().Add(this, &GuideUI::TryStartWriter);
  }
  const std::string words = AppUtils::I2Format(term_);
  // The same words are not typed again when the bubble is merely shown once more.
  if (!_writer->IsEqualLastString(words)) _writer->StartWriter(*_text, words, lettersPerSecond);
}

DESCRIBE(GuideProfile) { BASE(GuideUI); }

void GuideProfile::OnInjected() {
  _userData->ProfileData->NickName.Subscribe(this, [this](const std::string& name) { OnOff(name.empty()); });
  if (_buttonHide) _buttonHide->OnClick.Add(this, [this] { Object().SetActive(false); });
}

void GuideProfile::OnOff(bool onOff) {
  Object().SetActive(onOff);
  if (onOff) TryStartWriter();
  forceHide = !onOff;
}

DESCRIBE(GuideFriends) {
  BASE(GuideUI);
  FIELDS(tutorialType, handType);
}

void GuideFriends::OnInjected() {
  // The term is built from tutorialType, which must be set by now: 3 gives GuideFriends_3.
  AppUtils::I2Format(_text, Format("GuideFriends_{}", tutorialType));
  _userData->FriendsData->CurrentTutorialIndex.Subscribe(
      this, [this](int step) { FollowStep(step).OwnedBy(this); });
}

Task<> GuideFriends::FollowStep(int step) {
  // Only the bubble of the first step lets the screen settle for a moment; the others answer at
  // once.
  if (step == FriendsTutorial::FriendsBtn && tutorialType == step) co_await Seconds(1.5f);
  // Asked after the wait, since OnOff may have been called during it.
  if (forceHide) co_return;
  step = _userData->FriendsData->CurrentTutorialIndex.Get();  // a quick player is further by now
  Object().SetActive(step == tutorialType);
  if (step == tutorialType) co_await SetHandTweenAsync(step);
}

void GuideFriends::OnOff(bool onOff) {
  forceHide = !onOff;
  if (!onOff) {
    Object().SetActive(false);
    // OnOff(true) starts the movement afresh if this step is still the current one.
    StopTweens(handType);
  } else if (_userData->FriendsData->CurrentTutorialIndex.Get() == tutorialType) {
    Object().SetActive(true);
    SetHandTweenAsync(tutorialType).OwnedBy(this);
  }
}

Task<> GuideFriends::SetHandTweenAsync(int Type) {
  // The hand may be set later than the bubble, so the task waits for it instead of failing.
  if (!handType) co_await Until([this] { return static_cast<bool>(handType); });
  SceneObject& hand = *handType;
  StopTweens(hand);
  // The pulse further down runs for the bubble and the movement for the hand, so both have to be
  // stopped before a new one begins.
  StopTweens(*this);
  if (Type < FriendsTutorial::FriendsBtn || Type >= FriendsTutorial::Done) co_return;

  // The first three steps let the hand glide to its resting place, the other three let it pulse
  // there.
  if (Type < FriendsTutorial::AcceptFriendBtn) {
    const bool isInLobby = Type == FriendsTutorial::FriendsBtn;
    if (!isInLobby) hand.SetLocalPosition({0, 115, 0});
    hand.SetLocalAngle(isInLobby ? 180 : 135);
    const Ref<UIEventHandleManage> controls = UIEventHandleManage::Instance;
    MoveLocalTo(hand, {}, 1).Eased(controls ? controls->Curve : Curve::Soft()).Repeated(kEndless);
    co_return;
  }
  hand.SetLocalPosition({});
  // A pulse that was stopped halfway would have left the hand smaller.
  hand.SetLocalScale(Vector3::One);
  if (Type == FriendsTutorial::AcceptFriendBtn) hand.SetLocalAngle(0);
  Sequence pulse;
  pulse.Append(ScaleTo(hand, 0.8f, 0.25f).Repeated(2, Loop::ThereAndBack)).AppendPause(0.75f);
  pulse.Repeated(kEndless).For(*this).OwnedBy(*this);
}

void GuideFriends::PlaceAt(const SceneObject& target, float inwards) {
  Object().SetPosition(target.Position());
  const Vector3 place = Object().LocalPosition();
  // The local place is read only after the world position is set. With inwards 40, a bubble at x
  // 300 goes to 260, or to 340 where the language runs from right to left.
  Object().SetLocalPosition({place.x + (Terms::IsRightToLeft() ? inwards : -inwards), place.y, 0});
}

}  // namespace Vestra
