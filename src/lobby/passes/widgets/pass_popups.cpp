/*
 * Runs the popup of a pass with its guide, and the popup that sells the ticket. Opened with a
 * Guide, the pass is held, its waiting gifts are listed and then settled, and words are shown. A
 * tap then plays the effects for the listed gifts, releases the hold and may offer the ticket.
 * _tutorialType is the guide asked for and words_ the text reached so far. A purchase opens the
 * pass popup again, with a guide if it came after the event.
 */
#include "lobby/passes/widgets/pass_popups.h"

#include "lobby/dialogues/text_writer.h"
#include "merge/economy/get_effect.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "scene/localized_text.h"
#include "ui/popups/dialog_popups.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PassPopup) {
  BASE(BasePopup);
  FIELDS(_controller, _buttonBottom, _btnReceiveAll, _goGuide, _textDesc);
}
DESCRIBE(PassPurchasePopup) {
  BASE(ShopItemPopupBase);
  FIELDS(_goDefault, _goAfterEvent, _termEventEnd);
  OPERATIONS(TestShowEffect);
}

static void ThrowConfetti() { GetEffectController::Instance->SpawnDespawnEffect("FX_Paperconfetti"); }

void PassPopup::Construct() {
  _textWriter = New<TextWriter>();
  const auto receiveAll = [this] {
    // The button and a tap on a held gift do the same. The handler hides _goGuide at once, so a
    // second tap during the effects does nothing.
    if (_goGuide->IsActive()) OnReceiveAllButtonClicked().OwnedBy(this);
  };
  _btnReceiveAll->OnClick.Add(this, receiveAll);
  Pass().OnHeldGiftTapped.Add(this, receiveAll);
  OnPassTap(*this, _buttonBottom,
            {this, [this] { _controller->Object().Find<PassStepList>()->MoveToBottom(); }});
}

void PassPopup::Show(bool instantAction, const ViewArguments& args) {
  // Read before the base call, which may change it.
  const bool wasThere = View->IsVisible();
  // The guide may be the second argument or the first; the second wins if both are there.
  _tutorialType = args.Get(1, args.Get(0, Guide::None));
  words_ = Guide::None;
  ShowIf(_goGuide, false);
  // Held before the base shows the popup, so that nothing can be unlocked in the meantime.
  Pass().Hold(_tutorialType != Guide::None);
  BasePopup::Show(instantAction, args);

  const auto waiting = Pass().IsHeld() ? Pass().Track().HighestIncomplete(Pass().OpenStep()) : std::nullopt;
  // A guide starts one step before the highest that still has a gift: 7 gives 6, and 0 stays 0.
  // Otherwise the list starts at the step opened last.
  _controller->Reload(waiting ? std::max(*waiting - 1, 0) : Pass().OpenStep());
  // A popup that was already visible is not expected to finish showing again, so the guide is
  // started by hand.
  if (wasThere) OnFinishedShow();
}

void PassPopup::Show(int step) {
  Show();
  _controller->Reload(step);
}

void PassPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // Closing in the middle of the guide skips OnGuideEnds, so the hold is released here too.
  Pass().Hold(false);
}

// --- The guide

void PassPopup::OnFinishedShow() {
  // Words that are already there mean that the guide has begun; a second start would replace the
  // list of gifts after they were paid.
  if (_tutorialType == Guide::None || words_ != Guide::None) return;
  // Listed before OnGuideBegins settles them, as they would be missing from the list afterwards.
  const UnreceivedPassRewards gifts = Pass().Unreceived();
  _getAllUnreceived = gifts.slots;
  OnGuideBegins(gifts);
  Say(_tutorialType);
}

// They are paid before they are shown, so that leaving the game loses none.
void PassPopup::OnGuideBegins(const UnreceivedPassRewards&) { Pass().Settle(); }

void PassPopup::Say(Guide words) {
  words_ = words;
  ShowIf(_goGuide, true);
  _textWriter->StartWriter(*_textDesc, AppUtils::I2Format(TermOf(words)), 30);
}

std::string_view PassPopup::TermOf(Guide words) const {
  if (words == Guide::AlreadyPurchased) return "UISeasonStep_TutorialAlreadyPurchased";
  if (words == Guide::AfterPurchase) return "UISeasonStep_TutorialAfterPurchase";
  // Relies on _getAllUnreceived being filled before Say. Without gifts, the text depends on
  // whether steps are left to open.
  if (!_getAllUnreceived.empty()) return "UISeasonStep_TutorialReceiveAll";
  return Pass().OpenStep() < Pass().MaxStep() ? "UISeasonStep_TutorialAfterEvent"
                                              : "UISeasonStep_TutorialPurchaseRecommendation";
}

Task<> PassPopup::OnReceiveAllButtonClicked() {
  // Kept because Say and a new Show change words_ while this task may still be waiting.
  const Guide words = words_;
  ShowIf(_goGuide, false);
  if (words == Guide::AfterEvent) {
    const bool isVip = Pass().Track().isVip;
    OnReceiveAll();
    // A VIP gets a second text first. The next tap comes back with AlreadyPurchased, passes over
    // this block and plays the effects.
    if (isVip) {
      Say(Guide::AlreadyPurchased);
      co_return;
    }
  }
  if (words == Guide::AfterPurchase) ThrowConfetti();
  co_await StartReceiveAllRewardsFX();
  co_await OnGuideEnds(words);
}

Task<> PassPopup::StartReceiveAllRewardsFX() {
  const Finally end([this] { _tutorialType = Guide::None; });  // he may leave, whatever becomes of the show
  // Emptied as it is taken, so the gifts are shown once. They play step by step, and just for the
  // steps on view.
  const std::vector<PassSlot> gifts = std::exchange(_getAllUnreceived, {});
  for (const auto& step : _controller->ShownSteps()) co_await step->GetEffectAsync(gifts);
}

Task<> PassPopup::OnGuideEnds(Guide lastWords) {
  Pass().Hold(false);
  // A VIP ends with AlreadyPurchased and so gets no offer, nor does a player who has opened no
  // step.
  if (lastWords == Guide::AfterEvent && Pass().OpenStep() > 0) Pass().OfferTicket(true);
  co_return;
}

// --- The ticket

void PassPurchasePopup::Show(bool instantAction, const ViewArguments& args) {
  targetKey = PassSource::Of(*this).ShopKey();
  isAfterEvent = args.Get(0, false);
  ShowIf(_goDefault, !isAfterEvent);
  ShowIf(_goAfterEvent, isAfterEvent);
  ShopItemPopupBase::Show(instantAction, args);
}

void PassPurchasePopup::OnPurchaseButtonClicked() {
  // Asked at the tap, since the season may end while the popup is open.
  if (!PassSource::Of(*this).IsRunning()) return OnTooLate();
  Purchase(true).OwnedBy(this);
}

void PassPurchasePopup::OnTooLate() {
  if (!PassSource::Of(*this).SellsTicket())
    return DialogPopup::Instance->DialogForget("Tooltip_EventEndDesc", "NameKey_GoldenTicket");
  UIViewController::GetView<RequestPopup>("Request")->DialogForget(
      _termEventEnd, "NameKey_GoldenTicket", "SeasonPassPopup_btn_activate", "Text_Cancel",
      {this, [this] { Purchase(true).OwnedBy(this); }});
}

void PassPurchasePopup::AfterPurchaseAction() {
  // Hiding comes first, or it would close the popup opened next. It also releases a hold, which
  // the new guide then sets again.
  _viewManager->HideAll();
  UIViewController::ShowView(PassSource::Of(*this).PopupName(),
                             isAfterEvent ? PassPopup::Guide::AfterPurchase : PassPopup::Guide::None);
  ThrowConfetti();
}

}  // namespace Vestra
