/*
 * Moves the summer calendar between a plain list, one unfolded group and the flash shop. A click
 * on an entry finds the popup above it and calls SetDetailView or SetShopView, which prepare the
 * scene and hand over to ChangeTo. That sets the state and runs a tween from 0 to 1, or from 1
 * back to 0 for the list. Each step lays out head, list, shop and entries from this one value, so
 * folding retraces unfolding. A running tween blocks further changes, and the remembered target
 * and list height serve the way back.
 */
#include "lobby/events/calendar/summer_calendar.h"

#include "core/reactive/click_streams.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/shop/packs/pack_banners.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "scene/text_binding.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(SummerCalendarButton) {
  BASE(LobbyEventCalendarButton);
  FIELDS(goSad, goHappy, _goEventText, _goPoint);
}
DESCRIBE(SummerCalendarItemView) {
  BASE(CalendarGroupEntry);
  FIELDS(_tweenGroup, _timerGroup, _textTitle, _textAreaName, _textTimer, _btnProgress, _goProgress, _goLock,
         _goComplete, _rectSliderLobbyEventShopView, _rectComplete);
}
DESCRIBE(SummerCalendarShopItemView) {
  BASE(Component);
  FIELDS(_tweenGroup, _btnTouch);
}
DESCRIBE(SummerCalendarPopup) {
  BASE(LobbyEventCalendarPopup);
  FIELDS(_shop, _banner, _uiItemSummerCalendarShop, _uiItemFlashShops, _titleGroup, _btnBackGroup,
         _topValueBoardText, _tweenGroupFlashShopTop, _topValueBoard, _botBannerBoard);
  FIELDS(_topValueBoardPoint, _rectBtn, _rectSummerShopList, _rectCalendar, _rectFlashShopDummy,
         _rectFlashShopTop, _rectFlashShop, _maskCalendar, _scrollRect);
  FIELDS(_goFlashShop, _textTimer, Text_EventPoint, Btn_InfoSummer, Btn_HideFlashShop, _tweenDuration);
}

namespace {

// An entry is this high at rest, and the two boards have this minimum height while the list is
// plain. The tween setters work from these numbers, so a new template height has to be matched
// here.
constexpr float entryHeight = 280, boardHeight = 220;

void SetHeight(SceneObject& object, float height) {
  RectTransform::Of(object).SetLength(Axis::Vertical, height);
}
void SetY(RectTransform& rect, float y) { rect.SetAnchoredPosition({rect.AnchoredPosition().x, y}); }

// What has faded out is not there for the finger either.
void SetOpacity(CanvasGroup& group, float alpha) {
  group.SetAlpha(alpha);
  group.Object().SetActive(alpha > 0);
}

// Going to the end first makes the index right even if the object stood before its sibling. From
// x, a, b with sibling a, x goes last, a is then at 0, and x lands at 1, right behind it. Without
// that step a would still be at 1 and x would end up behind b.
void PutAfter(SceneObject& object, const SceneObject& sibling) {
  object.MoveLast();
  object.SetSiblingIndex(sibling.SiblingIndex() + 1);
}

}  // namespace

// --- The button

void SummerCalendarButton::Construct() {
  LobbyEventCalendarButton::Construct();
  Receive<AddLobbyObject>().Subscribe(this, [this] { SetHappy(); });
  TheSave().LobbyEventLocal->GetEventPoint(LobbyEventKey(_lobbyEvent)).Subscribe(this, [this](int points) {
    // Exactly one of the two is asked to show: the points from 1 upwards, the event text at 0.
    ShowIf(_goPoint, points > 0);
    ShowIf(_goEventText, points <= 0);
  });
}

void SummerCalendarButton::SetHappy() {
  const bool hasGate = TheSave().LobbyObjectData->HaveObject("Summer_0_FrontGate_Main");
  ShowIf(goHappy, hasGate);
  ShowIf(goSad, !hasGate);
}

// --- The entries

void SummerCalendarItemView::SetShopGroupView(ProgressType) {
  AppUtils::I2Format(_textTitle, "AreaName_Summer" + _data.key);
  AppUtils::I2Format(_textAreaName, "AreaDesc_Summer" + _data.key);
}

// All three sets are hidden before one is shown, so nothing remains from an earlier state. A group
// whose progress type is not Progress shows the lock; otherwise 3 bought of 5 shows the progress
// and 5 of 5 the completion.
void SummerCalendarItemView::SetProgressObjects(ProgressType progress) {
  const auto [bought, needed] = _lobbyEventManager->GetShopRewardLevelCurrent(_lobbyEvent, _data.key);
  for (const auto* objects : {&_goProgress, &_goLock, &_goComplete}) ShowIf(*objects, false);
  if (progress != ProgressType::Progress) return ShowIf(_goLock, true);
  ShowIf(bought < needed ? _goProgress : _goComplete, true);
}

void SummerCalendarItemView::OpenGroup() { Object().FindAbove<SummerCalendarPopup>()->SetDetailView(*this); }

// From 0 to 1 the entry grows from 280 to 400, the arrow turns from 0 to -90 degrees and its x
// goes from 3 to -2.5. The group's opacity is set to 1 each time because a shrink may have left it
// faded out and switched off.
void SummerCalendarItemView::SetExpandTweenValue(float value) const {
  SetOpacity(*_timerGroup, value);
  SetOpacity(*_tweenGroup, 1);
  SetY(*_rectComplete, 70 + 40 * value);
  SetY(*_rectSliderLobbyEventShopView, 60 + 40 * value);
  SetHeight(Object(), entryHeight + 120 * value);
  _btnProgress->SetLocalAngle(-90 * value);
  _btnProgress->SetLocalPosition({3 - 5.5f * value, _btnProgress->LocalPosition().y, 0});
}

// The entry fades and gives up its room together: 280 high at 0, 140 at 0.5 and nothing at 1. The
// timer stays hidden throughout, as it belongs to the unfolded look alone.
void SummerCalendarItemView::SetShrinkTweenValue(float value) const {
  SetOpacity(*_timerGroup, 0);
  SetOpacity(*_tweenGroup, 1 - value);
  SetHeight(Object(), entryHeight * (1 - value));
}

void SummerCalendarShopItemView::OnWake() {
  OnClickSoundAsObservable(*_btnTouch).Subscribe(this, [this] {
    Object().FindAbove<SummerCalendarPopup>()->SetShopView();
  });
}

// Its content fades out while growing to 1.1 times its size, and the entry itself becomes 458 high
// to make room in the list.
void SummerCalendarShopItemView::SetExpandTweenValue(float value) const {
  SetOpacity(*_tweenGroup, 1 - value);
  _tweenGroup->Object().SetLocalScale(Vector3::One * (1 + 0.1f * value));
  SetHeight(Object(), entryHeight + 178 * value);
}

void SummerCalendarShopItemView::SetShrinkTweenValue(float value) const {
  SetOpacity(*_tweenGroup, 1 - value);
  // The scale is put back because SetExpandTweenValue may have left it enlarged; SetDefault relies
  // on this.
  _tweenGroup->Object().SetLocalScale(Vector3::One);
  SetHeight(Object(), entryHeight * (1 - value));
}

// --- The popup

void SummerCalendarPopup::Construct() {
  LobbyEventCalendarPopup::Construct();
  FollowPoints(*this, Text_EventPoint, _lobbyEvent);
  OnClickSoundAsObservable(*Btn_InfoSummer).Subscribe(this, [] {
    UIViewController::ShowView("TutorialSummerPoint");
  });
  OnClickSoundAsObservable(*Btn_HideFlashShop).Subscribe(this, &SummerCalendarPopup::SetListView);
}

void SummerCalendarPopup::Show(bool instantAction, const ViewArguments& args) {
  // The flag leads past SetDefaultView, which is what would fold everything up and reset the
  // state.
  if (args.Get(0, false)) return LobbyEventCalendarPopup::Show(instantAction, args);
  View->SetStartBehaviour(ViewStart::None);  // a new one would not wait
  ShowAfterNews(instantAction).OwnedBy(this);
}

Task<> SummerCalendarPopup::ShowAfterNews(bool instantAction) {
  co_await _lobbyEventManager->TryShowShopGroupOpenFX(_lobbyEvent);
  LobbyEventCalendarPopup::Show(instantAction);
  SetDefaultView();
  _banner->SetView(_lobbyEvent);
}

// A pack may have been bought in a popup above it.
void SummerCalendarPopup::OnFinishedShow() { _banner->SetView(_lobbyEvent); }

void SummerCalendarPopup::TryPurchase(const std::string& key, const Image& picture) {
  _shop->Sell(key, picture, *this);
}

std::vector<Ref<SummerCalendarItemView>> SummerCalendarPopup::Groups() const {
  return _rectCalendar->Object().FindAllBelow<SummerCalendarItemView>(Inactive::Include);
}

// The head hides its countdown while something is unfolded, and that shows it instead.
void SummerCalendarPopup::OnLateUpdate() {
  // The countdown writes to _textRemainTime alone, so its text is copied on each late update
  // instead of running a second countdown. In the Detail state the target is set, because
  // SetDetailView stores it before changing the state.
  if (_state == State::Shop) _textTimer->SetText(_textRemainTime->GetText());
  if (_state == State::Detail) _expandDetailTarget->SetTimerText(_textRemainTime->GetText());
}

LobbyEventController::ShopRows SummerCalendarPopup::GetFlashShopDatas() const {
  auto rows = EventShopGrid::OnSale(_lobbyEvent, "");
  // Rows without an item key would otherwise take up places, and SetShopView counts places to pick
  // the premium ones.
  std::erase_if(rows, [](const auto& row) { return row->ItemKey.empty(); });
  return rows;
}

void SummerCalendarPopup::SetDefaultView() {
  // A tween that went on running would write its own values over those set below.
  tween_.Kill();
  _state = State::List;
  SetDetailViewTweenValue(0);
  SetShopViewTweenValue(0);
  _scrollRect->SetAxes(false, true);
  // This comes after the two setters, which treat the groups as shrinking; at 0 the expand setter
  // also puts arrow, slider and completion mark back to their list positions.
  for (const auto& group : Groups()) group->SetExpandTweenValue(0);
  _uiItemSummerCalendarShop->SetDefault();
}

void SummerCalendarPopup::SetListView() {
  if (_state != State::List && !tween_.IsActive()) ChangeTo(State::List);
}

void SummerCalendarPopup::SetDetailView(SummerCalendarItemView& target) {
  // While a group is unfolded, any call folds it again, whichever entry was passed. SetListView
  // itself ignores the call if a tween is still running.
  if (_state == State::Detail) return SetListView();
  if (tween_.IsActive()) return;
  // The target must be stored before ChangeTo, since the tween uses it to tell the entry that
  // grows from those that shrink.
  _expandDetailTarget = target;
  PutAfter(_rectSummerShopList->Object(), target.Object());
  _shop->SetView(target.GetGroupKey());
  // The other entries fold away to nothing, so the list is brought back to its start over the same
  // duration.
  MoveAnchoredYTo(*_rectCalendar, 0, _tweenDuration);
  ChangeTo(State::Detail);
}

void SummerCalendarPopup::SetShopView() {
  constexpr int premiumGoods = 3;
  if (tween_.IsActive()) return;
  ShowEach(_uiItemFlashShops, GetFlashShopDatas(), [place = 0](auto& view, const auto& row) mutable {
    // Places 0, 1 and 2 are premium, so this depends on the rows coming in their order.
    view.SetPremium(place++ < premiumGoods);
    view.SetView(DataLobbyEventShop(*row));
  });
  PutAfter(_rectFlashShopDummy->Object(), _uiItemSummerCalendarShop->Object());
  // The height is taken before the entries start to shrink. The mask's padding is a share of it,
  // and a height read during the tween would change along with the content.
  _sizeCalendarList = _rectCalendar->Height();
  ChangeTo(State::Shop);
}

void SummerCalendarPopup::ChangeTo(State state) {
  const bool folds = state == State::List;
  // On the way back it is the state being left that picks the setter, so _state is read before it
  // is overwritten. From Detail to List, folds and isDetail are both true, and the detail setter
  // runs from 1 to 0.
  const bool isDetail = (folds ? _state : state) == State::Detail;
  _state = state;
  // The list stays fixed while a group is unfolded and can scroll vertically in the other two
  // states.
  _scrollRect->SetAxes(false, state != State::Detail);
  tween_ =
      Animate(this, folds ? 1.0f : 0.0f, folds ? 0.0f : 1.0f, _tweenDuration, [this, isDetail](float value) {
        if (isDetail) return SetDetailViewTweenValue(value);
        SetShopViewTweenValue(value);
      });
}

// Both unfolded states share this head. At 1 the title has given way to the back button, the
// board's minimum height has gone from 220 to 168, and the button's x from -150 to -3.
void SummerCalendarPopup::SetHeadTweenValue(float value) const {
  SetOpacity(*_titleGroup, 1 - value);
  SetOpacity(*_btnBackGroup, value);
  SetOpacity(*_topValueBoardText, 1 - value);
  _topValueBoard->SetMinimum({-1, boardHeight - 52 * value});
  SetY(*_topValueBoardPoint, 40 + 50 * value);
  _rectBtn->SetAnchoredPosition({-150 + 147 * value, _rectBtn->AnchoredPosition().y});
}

void SummerCalendarPopup::SetDetailViewTweenValue(float value) const {
  SetHeadTweenValue(value);
  _botBannerBoard->SetMinimum({-1, boardHeight * (1 - value)});
  // The shop list waits for the first 0.3 of the way and then catches up: its height is 0 at 0.3,
  // 500 at 0.65 and 1000 at 1.
  SetHeight(_rectSummerShopList->Object(), std::max(value - 0.3f, 0.0f) / 0.7f * 1000);
  ShowIf(_rectSummerShopList, value > 0.3f);
  for (const auto& group : Groups()) {
    // The target is left out because shrinking and expanding both write an entry's height and
    // opacity. Before a first target is chosen, every group takes this path.
    if (group != _expandDetailTarget) group->SetShrinkTweenValue(value);
  }
  _uiItemSummerCalendarShop->SetShrinkTweenValue(value);
  if (_expandDetailTarget) _expandDetailTarget->SetExpandTweenValue(value);
}

void SummerCalendarPopup::SetShopViewTweenValue(float value) const {
  SetHeadTweenValue(value);
  _maskCalendar->SetPadding({0, _sizeCalendarList * value}, {});
  _tweenGroupFlashShopTop->SetAlpha(value);
  SetHeight(_rectFlashShopTop->Object(), 340 + 118 * value);
  // At 0 the shop lies its own height and 10 more below its final place. With a height of 900 that
  // is -910, then -455 halfway and 0 at the end.
  SetY(*_rectFlashShop, -(1 - value) * (_rectFlashShop->Height() + 10));
  ShowIf(_goFlashShop, value > 0);
  ShowIf(_rectFlashShopDummy, value > 0);
  // The placeholder sits right behind the shop entry and grows with the value, so the list makes
  // room there while the groups fold away.
  SetHeight(_rectFlashShopDummy->Object(), 750 * value);
  for (const auto& group : Groups()) group->SetShrinkTweenValue(value);
  _uiItemSummerCalendarShop->SetExpandTweenValue(value);
}

}  // namespace Vestra
