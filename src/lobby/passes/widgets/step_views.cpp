/*
 * Shows the gifts of a pass, singly or step by step, and handles the taps on them. A
 * PassRewardView draws its slot from the pass's track, and a tap either has the pass accept the
 * gift or tells the player what is in the way. A PassStepView pairs the free and the VIP gift of
 * one step. PassStepRow fills places that stand in the template, while PassStepList builds a table
 * of entries and fills recycled cells from it as the list asks for them.
 */
#include "lobby/passes/widgets/step_views.h"

#include "core/collections/sequences.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/economy/get_effect.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/reward_data.h"
#include "scene/game_log.h"
#include "ui/behaviours/reward_image.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PassRewardView) {
  BASE(PassWidget);
  FIELDS(uiImageIcon, _buttonAccept, _buttonItem, _goVip, _goFree, _goLock, _goAlreadyReward, _goCanReceive,
         _goTicket, _fixed, _explains, _promisesVip);
}
DESCRIBE(NextRewardMiniPassItemView) { BASE(PassRewardView); }
DESCRIBE(LevelRewardMiniPassItemView) { BASE(PassRewardView); }
DESCRIBE(MiniPassReceiveNextButton) {
  BASE(PassWidget);
  FIELDS(_button);
}
DESCRIBE(PassStepWidget) { BASE(PassWidget); }
DESCRIBE(PassStepView) {
  BASE(PassStepWidget);
  FIELDS(_rewardFree, _rewardVip, _stepLevelIcon, _goBGUnlocked, _goBGLocked);
}
DESCRIBE(PassStepsView) { BASE(Component); }
DESCRIBE(PassStepRow) { BASE(PassStepsView); }
DESCRIBE(PassStepList) {
  BASE(PassStepsView);
  FIELDS(_header, _cell, _mission);
}

// --- A gift

void PassRewardView::OnWake() {
  OnPassTap(*this, _buttonAccept, {this, [this] { OnClickAccept(); }});
  OnPassTap(*this, _buttonItem, {this, [this] { OnClickItem(); }});
}

void PassRewardView::SetData(PassSlot slot) {
  slot_ = slot;
  Redraw(Pass());
}

void PassRewardView::Redraw(const PassSource& pass) {
  const PassTrack track = pass.Track();
  // The slot of the purchase has no reward to look up; it shows _goTicket, and its icon stays off
  // unless the template fixes it.
  const bool isTicket = slot_ == PassTrack::Purchase, isReceived = track.IsReceived(slot_);
  const bool isLocked = slot_.isVip && !track.isVip;
  const auto reward = isTicket ? std::nullopt : track.Reward(slot_);
  if (!_fixed) {
    uiImageIcon->SetOff();
    if (reward) uiImageIcon->SetIcon(*reward);
  }
  ShowIf(_goTicket, isTicket);
  ShowIf(_goVip, slot_.isVip);
  ShowIf(_goFree, !slot_.isVip);
  ShowIf(_goLock, isLocked);
  ShowIf(_goAlreadyReward, isReceived);
  // A promised VIP gift looks ready without being so: CanTake() still says no, and the tap ends in
  // the offer of the ticket.
  ShowIf(_goCanReceive, pass.CanTake(slot_) || (_promisesVip && isLocked && slot_.step <= pass.OpenStep()));
  const bool isItem = reward && reward->RewardType == RewardType::MissionGameItem;
  // This button stands only over an item that can't be taken yet, so that a tap tells about the
  // item.
  ShowIf(_buttonItem, isItem && !isReceived && !pass.CanTake(slot_));
}

void PassRewardView::OnClickAccept() {
  if (Pass().IsHeld()) {
    // What counts here is the look and not CanTake(), so a promised VIP gift also sets off the
    // event.
    if (_goCanReceive && _goCanReceive->IsActive()) Pass().OnHeldGiftTapped();
    return;
  }
  if (Pass().CanTake(slot_)) return Pass().Accept(slot_);
  Refuse(false);
}

void PassRewardView::OnClickItem() {
  // The state may have changed since the last draw, so it is asked again before refusing.
  if (!Pass().IsHeld() && !Pass().CanTake(slot_)) Refuse(true);
}

void PassRewardView::Refuse(bool showsItem) {
  // Quick taps would otherwise pile one shake upon another.
  StopTweens(Object(), true);
  Shake(Object(), {10, 10, 0}, 0.5f);
  const PassTrack track = Pass().Track();
  // The first reason that fits decides. A gift already received only shakes; a missing ticket
  // comes before the item's description, so a locked VIP item leads to the offer.
  if (track.IsReceived(slot_)) return;
  if (slot_.isVip && !track.isVip) return Pass().OfferTicket();
  // The reward is read without a check, because Redraw() shows the item button only where there is
  // a reward with an item.
  if (showsItem) return ItemInfoPopup::CheckAndShow(track.Reward(slot_)->Item);
  if (_explains) UIViewController::ShowView(Pass().HelpName());
}

void PassRewardView::GetEffect() {
  if (const auto icon = uiImageIcon->GetSprite())
    GetEffectController::Instance->Get(icon, uiImageIcon->Object().Position());
  // The marks are switched by hand, as a held pass sends no redraw. The next Redraw() works them
  // out from the track again.
  ShowIf(_goCanReceive, false);
  ShowIf(_goAlreadyReward, true);
}

static PassSlot NextToReach(const PassSource& pass) {
  // With 4 of 10 steps reached this is step 5; at step 10 it stays 10. The owner of the ticket
  // sees the VIP gift, others the free one.
  return {std::min(pass.Track().reachedStep + 1, pass.MaxStep()), pass.Track().isVip};
}

void NextRewardMiniPassItemView::Redraw(const PassSource& pass) {
  // The slot must be chosen before the base draws, since that reads slot_. Whatever SetData() put
  // there is replaced.
  slot_ = pass.NextToTake().value_or(NextToReach(pass));
  PassRewardView::Redraw(pass);
}

void LevelRewardMiniPassItemView::Redraw(const PassSource& pass) {
  slot_ = NextToReach(pass);
  PassRewardView::Redraw(pass);
}

void MiniPassReceiveNextButton::OnWake() {
  OnPassTap(*this, _button, {this, [this] {
                               // The gift is looked up at the tap, not remembered from the last
                               // draw, so two taps in a row take two different gifts.
                               if (const auto next = Pass().NextToTake(); next && !Pass().IsHeld())
                                 Pass().Accept(*next);
                             }});
}

void MiniPassReceiveNextButton::Redraw(const PassSource& pass) {
  ShowIf(_button, pass.NextToTake().has_value());
}

// --- A step

void PassStepWidget::SetData(int step) {
  _step = step;
  Redraw(Pass());
}

void PassStepView::SetData(int step) {
  // Both gifts get their slots before the base stores the step and redraws the row.
  _rewardFree->SetData({step, false});
  _rewardVip->SetData({step, true});
  PassStepWidget::SetData(step);
}

void PassStepView::Redraw(const PassSource& pass) {
  if (_stepLevelIcon) _stepLevelIcon->Show(_step, pass.OpenStep(), pass.MaxStep());
  ShowIf(_goBGUnlocked, _step <= pass.OpenStep());
  ShowIf(_goBGLocked, _step > pass.OpenStep());
}

// The list is taken by value, because the coroutine still reads it after its waits. The free gift
// flies first; when both are due the step takes 0.1 + 0.125 seconds, and when neither is, it adds
// no wait.
Task<> PassStepView::GetEffectAsync(std::vector<PassSlot> unreceived) {
  for (const Ref<PassRewardView>& gift : std::vector{_rewardFree, _rewardVip}) {
    if (!Contains(unreceived, gift->Slot())) continue;
    gift->GetEffect();
    co_await Seconds(gift->Slot().isVip ? 0.125f : 0.1f);
  }
}

// --- All steps

void PassStepRow::Reload(int) {
  const int top = PassSource::Of(*this).MaxStep();
  // Inactive places are included, so that one hidden by an earlier Reload() can come back. The
  // step rises only for places that are used: with 8 places and 5 steps, the last 3 are hidden and
  // each is logged.
  for (int step = 1; const auto& view : Object().FindAllBelow<PassStepView>(Inactive::Include)) {
    ShowIf(view, step <= top);
    if (step > top) {
      AppUtils::Error("Reload Error");  // the template has more places than the pass has steps
      continue;
    }
    view->SetData(step++);
  }
}

std::vector<Ref<PassStepView>> PassStepRow::ShownSteps() const {
  return Object().FindAllBelow<PassStepView>();
}

void PassStepList::ReloadData(float ratio) {
  const PassSource& pass = PassSource::Of(*this);
  _datas = {{_header}};
  for (int step = 0; step <= pass.MaxStep(); ++step) {
    // With step 3 open, the mission row comes between steps 3 and 4 and carries step 4 as well.
    // When the last step is open, there is no mission row.
    if (_mission && step == pass.OpenStep() + 1) _datas.push_back({_mission, step});
    _datas.push_back({_cell, step});
  }
  GetScroller().SetSource(*this);
  GetScroller().ReloadData(ratio);
}

void PassStepList::Reload(int firstShown) {
  ReloadData(0);
  // For 0 the list stays at its start, with the heading in view; a jump to step 0 would pass over
  // it.
  if (firstShown == 0) return;
  MoveToStep(firstShown, 0);
  // A list that has never been shown knows its height only after the layout.
  AtEndOfFrame(this, [this, firstShown] { MoveToStep(firstShown, 0); });
}

void PassStepList::ReloadCurrent() {
  // The position must be read first, as ReloadData(0) goes back to the start.
  const float position = GetScroller().ScrollPosition();
  ReloadData(0);
  GetScroller().SetScrollPosition(position);
}

void PassStepList::MoveToStep(int step, float second) {
  // The first match wins, so a jump to the first step not open lands on the mission row, if there
  // is one. The heading keeps step -1, and a step that is not in the table moves nothing.
  const auto entry = std::ranges::find(_datas, step, &Entry::step);
  if (entry != _datas.end()) GetScroller().JumpTo(static_cast<int>(entry - _datas.begin()), second);
}

void PassStepList::MoveToBottom() { MoveToStep(PassSource::Of(*this).MaxStep(), 1); }

float PassStepList::GetCellViewSize(RecyclingList&, int row) {
  // The size comes from the template, so it is known before a row has a cell.
  return RectTransform::Of(_datas.at(row).kind->Object()).Size().y;
}

ListCell& PassStepList::GetCellView(RecyclingList& list, int row) {
  const Entry& entry = _datas.at(row);
  ListCell& cell = list.TakeCell(entry.kind);
  // A recycled cell may still show another step, so it is filled each time it is taken. A kind
  // without a PassStepWidget is left as it is.
  if (const auto view = cell.Object().Find<PassStepWidget>()) view->SetData(entry.step);
  return cell;
}

std::vector<Ref<PassStepView>> PassStepList::ShownSteps() const {
  std::vector<Ref<PassStepView>> steps;
  for (const auto& cell : GetScroller().ActiveCells()) {
    // Headings and mission rows drop out here unless they hold a PassStepView.
    if (const auto view = cell->Object().Find<PassStepView>()) steps.push_back(view);
  }
  return steps;
}

}  // namespace Vestra
