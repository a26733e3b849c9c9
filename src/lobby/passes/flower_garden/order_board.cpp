/*
 * Follows the flower garden's week and turns delivered flowers into gifts. FlowerWeek works out
 * the current state from the clock, the popup writes it to the save, and gifts are paid by that
 * saved state, which can lag behind the clock until the popup brings it up to date. Deliveries
 * reach the popup through OnDelivered, which moves the bar and pays a gift whenever it is full.
 * Opening the popup pays what is still due before the state may change. Smaller views draw the
 * days of the week, count the orders on the board's button and switch the garden's object on or
 * off.
 */
#include "lobby/passes/flower_garden/order_board.h"

#include <cmath>

#include "core/resources/atlas_config.h"
#include "core/time/time_util.h"
#include "core/widgets/hold_buttons.h"
#include "lobby/events/booster/booster_views.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/widgets/pass_source.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/reward_controller.h"
#include "merge/presses.h"
#include "merge/shop/shop_controller.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/flower_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/events.h"
#include "scene/game_time.h"
#include "scene/helpers/counting.h"
#include "scene/localized_text.h"
#include "scene/text_binding.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;
using enum FlowerWeek::FlowerEventType;

DESCRIBE(ScheduleItemFlowerBoardQuestView) {
  BASE(Component);
  FIELDS(_goFlower, _goBotanic, _goRest, _btnSelf);
}
DESCRIBE(ScheduleFlowerBoardQuestView) {
  BASE(Component);
  FIELDS(_items, _goTooltip, _txtRemainDays, _txtDayOfWeeks, slider, progress);
}
DESCRIBE(FlowerBoardQuestPopup) {
  BASE(BasePopup);
  FIELDS(Go_FlowerEvent, Go_PeriodicalEvent, Go_Waiting, Go_SubDescription, Go_GiftReady, Text_BoardCount,
         Text_RemainTime, Text_WatingRemainTime, Text_RewardItemCount, Text_PeriodicalNameKey);
  FIELDS(Btn_Info, Img_Reward, Slider_Flower, Button_MoveToMissiongame);
  OPERATIONS(Test_Levelup, Test_AddSend, Test_RemoveData);
}
DESCRIBE(FlowerBoardQuestButton) {
  BASE(Component);
  FIELDS(_textCount);
}
DESCRIBE(FlowerGardenOpenOnOff) { BASE(Component); }

namespace {

Ref<GDEFlowerBoardLevelData> GiftLevel(int level) {
  // Above this level no row is looked up. Null marks the end of the levels for NeedCount and
  // LevelUp.
  constexpr int highest = 99;
  return level <= highest ? GDEDataManager::Get<GDEFlowerBoardLevelData>(std::to_string(level)) : nullptr;
}

// IconOfGift and PayGift test the same three names, so a further currency has to be added in all
// three places.
bool IsMoney(std::string_view gift) { return gift == "Coin" || gift == "Diamond" || gift == "Energy"; }

Ptr<Sprite> IconOfGift(const std::string& gift, int count) {
  if (gift == "Coin") return CurrenciesData::GetCoinIcon(count);
  if (gift == "Diamond") return CurrenciesData::GetDiamondIcon(count);
  if (gift == "Energy") return CurrenciesData::GetEnergyIcon(count);
  const ItemType item = DataItem::GetItemType(gift);
  return item == ItemType::None ? AtlasConfig::Instance->GetShopIcon("Present")
                                : AtlasConfig::Instance->GetItemIcon(item);
}

// A name is tried as a currency, then as an item, and last as a shop product. In that last case
// the count is not used.
void PayGift(const std::string& gift, int count) {
  FundController& funds = *FundController::Instance;
  if (gift == "Coin") return funds.AddGold(count, FundController::CoinEarnedBy::ETC);
  if (gift == "Diamond")
    return funds.AddJewel(count, FundController::JewelEarnedBy::FlowerBoardQuest, {std::string("Reward")});
  if (gift == "Energy") return EnergyController::Instance->AddEnergy(count);
  const ItemType item = DataItem::GetItemType(gift);
  if (item == ItemType::None) return ShopController::Instance->PurchasedMsg_Force(gift);
  RewardController::Instance->GetReward(item, count);
}

}  // namespace

// --- The week

FlowerWeek FlowerWeek::At(DateTime now, bool hasPeriodicalEvent) {
  const DateTime monday = AppUtils::GetFlooredTime_Week(now);  // on a Sunday, the one that comes
  // Take Sunday the 7th: monday is the 8th, thursday the 11th and nextMonday the 15th.
  const DateTime thursday = monday.AddDays(3), nextMonday = monday.AddDays(7);
  // The end is the last second of Wednesday, not midnight. ShowWeek's wait of two seconds relies
  // on this.
  if (now < thursday) return {IsProgress, thursday - TimeSpan::Seconds(1)};
  // With the event the break is Thursday alone. On Friday the 12th at noon it ended at midnight,
  // so the state is IsPeriodical until the 15th; without the event the break itself lasts until
  // the 15th.
  const DateTime endOfBreak = hasPeriodicalEvent ? thursday.AddDays(1) : nextMonday;
  return now < endOfBreak ? FlowerWeek{OnCoolTime, endOfBreak} : FlowerWeek{IsPeriodical, nextMonday};
}

// Goes by the save and not by the clock, so flowers delivered just before the end can still earn
// their gift until SetCompleteTime moves the state on.
bool FlowerWeek::IsOpen() {
  return TheSave().FlowerBoardQuestLocal->OpenType.Get() == std::to_underlying(IsProgress);
}

void ScheduleItemFlowerBoardQuestView::OnWake() {
  _btnSelf->DoWhenPressed.Add(this, [this](bool isHeld) {
    // The tooltip belongs to the whole week, so the day asks its parent. Letting go hides it, and
    // holding a day without the pass doesn't show it.
    Object().FindAbove<ScheduleFlowerBoardQuestView>()->ShowTooltip(isHeld && state_ == State::Botanic);
  });
}

void ScheduleItemFlowerBoardQuestView::SetView(State state) {
  state_ = state;
  ShowIf(_goFlower, state == State::Flower);
  ShowIf(_goBotanic, state == State::Botanic);
  ShowIf(_goRest, state == State::Rest);
}

void ScheduleFlowerBoardQuestView::OnEnable() {
  ShowTooltip(false);
  Refresh();
  // Tied to the time the view is active, as OnEnable subscribes anew each time.
  TimeUtil::IntervalDay().Subscribe(TiesWhileActive(), [self = Ref(*this)] { self->Refresh(); });
}

void ScheduleFlowerBoardQuestView::Refresh() const {
  using enum ScheduleItemFlowerBoardQuestView::State;
  const DateTime now = GetGameTime().OfKind(DateKind::Unspecified);  // days of the calendar follow
  const int today = now.DayOfWeek();
  // Steps back to the Monday on or before today: Wednesday is 3 and gives 2 days, Sunday is 0 and
  // gives 6. Here Sunday closes the week, while FlowerWeek::At counts it to the next one.
  const DateTime monday = now.AddDays(-((today + 6) % 7));
  const bool takesPart = _periodicalEventManager->IsEventEnabled().Get();
  for (int day = 0; const auto& item : _items) {
    const bool hasPass = _periodicalEventManager->IsPassEnabledTime(monday.AddDays(day));
    // The pass comes before the flower days: its days show Botanic to those who take part and Rest
    // to others. Without the pass, 0 to 2 are Monday to Wednesday.
    item->SetView(hasPass ? (takesPart ? Botanic : Rest) : day < 3 ? Flower : Rest);
    ++day;
  }
  // This list starts on Sunday, unlike the items: Wednesday is 3 and gives 0.35. It needs seven
  // entries, as at() throws beyond its end.
  slider->SetValue(progress.at(today));
  if (Terms::IsRightToLeft()) slider->Object().SetLocalAngle(180);  // it runs with the days
}

void ScheduleFlowerBoardQuestView::ShowTooltip(bool onOff) const {
  ShowIf(_goTooltip, onOff);
  if (!onOff) return;
  // A started day counts as a whole one: 0.5 days left are shown as 1 with the singular, 1.2 as 2
  // with the plural.
  const int days = static_cast<int>(std::ceil(_periodicalEventManager->GetEventRemainTime().TotalDays()));
  const char* const unit = days == 1 ? "DurationInfo_JustDay" : "DurationInfo_JustDays";
  AppUtils::I2SetFont(_txtRemainDays, InReadingOrder({std::to_string(days), " ", AppUtils::I2Format(unit)}));
  AppUtils::I2Format(_txtDayOfWeeks, "FlowerBoard_PassDays",
                     _periodicalEventManager->GetEventPassDayOfWeekStr(true));
}

// --- The popup

FlowerBoardQuestLocal& FlowerBoardQuestPopup::Saved() const { return *_userData->FlowerBoardQuestLocal; }

void FlowerBoardQuestPopup::Construct() {
  cards_ = Object().FindAllBelow<FlowerBoardQuestItemView>(Inactive::Include);
  Btn_Info->DoWhenPressed.Add(this, [this](bool isHeld) { ShowIf(Go_SubDescription, isHeld); });
  Button_MoveToMissiongame->OnClick.Add(this, [this] {
    Close();
    ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::FlowerGarden);
  });
  // The value at the time of subscribing is skipped here and below, as opening the popup draws
  // everything anyway. Later steps of beforeCount_ redraw the count while it runs.
  _periodicalEventManager->IsPassEnabled().Values().Skip(1).Subscribe(this, [this] { ShowHeader(); });
  beforeCount_.Values().Skip(1).Subscribe(this, [this] { ShowGift(); });
}

void FlowerBoardQuestPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SetView();
}

void FlowerBoardQuestPopup::SetView() {
  ShowIf(Go_SubDescription, false);
  // On a board the player has no need of the way there.
  ShowIf(Button_MoveToMissiongame, MergeBoardController::Current() == MergeBoardIdent::None);
  ShowWeek();
  for (int index = 0; const auto& card : cards_) card->SetView(index++);
}

void FlowerBoardQuestPopup::OnStartHide() {
  BasePopup::OnStartHide();
  timer_.Stop();
  // Stopping the job loses no gift: the flowers stay in SendCount, and ShowWeek pays for them when
  // the popup opens again.
  if (filling_) filling_->Stop();
}

// The gifts begin anew with each state but the break, so a state that still holds is not set again.
void FlowerBoardQuestPopup::SetCompleteTime() {
  const FlowerWeek week = FlowerWeek::At(GetGameTime(), _periodicalEventManager->IsEventEnabled().Get());
  const auto saved = static_cast<FlowerWeek::FlowerEventType>(Saved().OpenType.Get());
  // Must be read before CompleteTime is written below.
  const bool isFirstWeek = Saved().CompleteTime == DateTime();
  // On Sunday the 14th FlowerWeek::At already answers IsProgress, but a pass saved with its end on
  // Monday the 15th goes on until then, as long as it is enabled.
  const bool passGoesOn = saved == IsPeriodical && GetGameTime() <= Saved().CompleteTime &&
                          _periodicalEventManager->IsPassEnabled().Get();
  if (passGoesOn) return;
  // The same state with another end belongs to another week: IsProgress saved until the 10th
  // doesn't hold when the new end is the 17th. A first week has no saved end to compare, so the
  // state is enough.
  const bool holds = saved == week.state && (isFirstWeek || Saved().CompleteTime == week.end);
  Saved().CompleteTime = week.end;
  if (!holds) Saved().SetOpenType(std::to_underlying(week.state));
}

// What the last moments of a week have earned is paid before the next one begins.
void FlowerBoardQuestPopup::ShowWeek() {
  // Each round takes at least 1 off SendCount, so this ends when too few flowers are left for a
  // gift. SetCompleteTime may close the gifts, hence the order.
  while (OnTryGetRewardClicked()) {
  }
  SetCompleteTime();
  ShowHeader();
  if (filling_) filling_->Stop();
  // A slide left over from FillBar would overwrite the value set next.
  StopTweens(Slider_Flower);
  Slider_Flower->SetValue(Filled());
  beforeCount_.Set(Saved().SendCount.Get());
  // The gift depends on the level too, so it is drawn even if the count has stayed the same.
  ShowGift();
  const auto onTimeUp = [this] {
    // Time is up at Wednesday 23:59:59; two seconds later it is Thursday and FlowerWeek::At gives
    // the next state. Asked at once, it would still find the old one. The popup may have closed
    // during the wait.
    InSeconds(2, this, [this] {
      if (IsShown()) ShowWeek();
    });
  };
  timer_.Start(*this, FlowerWeek::IsOpen() ? Text_RemainTime : Text_WatingRemainTime, Saved().CompleteTime,
               {this, onTimeUp}, {TimeForm::Seconds});
}

void FlowerBoardQuestPopup::ShowHeader() const {
  const bool hasPass = _periodicalEventManager->IsPassEnabled().Get();
  ShowIf(Go_FlowerEvent, FlowerWeek::IsOpen());
  ShowIf(Go_PeriodicalEvent, hasPass);
  // Flowers and pass are shown independently of each other; the waiting sign needs both to be off.
  ShowIf(Go_Waiting, !hasPass && !FlowerWeek::IsOpen());
  if (hasPass) AppUtils::I2Format(Text_PeriodicalNameKey, _periodicalEventManager->GetEventData()->NameKey);
}

// The bars move when the rewards of the order have been shown.
void FlowerBoardQuestPopup::OnDelivered() {
  // All cards are counted again, because the flowers just handed over may have been counted by
  // other orders too.
  for (const auto& card : cards_) card->Refresh();
  PassSource::Of(*this).Hold(true);
  InSeconds(1.8f, this, [this] { PassSource::Of(*this).Hold(false); });
  // Two jobs at once would both move the bar and pay. The new one reads SendCount afresh, so it
  // also covers what the stopped one had left.
  if (filling_) filling_->Stop();
  filling_ = FillBar().OwnedBy(this);
}

// --- Gifts

const GDEFlowerBoardLevelData& FlowerBoardQuestPopup::Gift() const { return *GiftLevel(Saved().Level.Get()); }

int FlowerBoardQuestPopup::NeedCount() const {
  // The next level's row says how much is needed. At the last level its own row is used again, and
  // at least 1 keeps Filled from dividing by zero and the paying loops from running on.
  const auto next = GiftLevel(Saved().Level.Get() + 1);
  return std::max(next ? next->NeedExp : Gift().NeedExp, 1);
}

float FlowerBoardQuestPopup::Filled() const {
  // 7 flowers of 10 give 0.7, and 23 of 10 stay at 1. The cast keeps the division from dropping
  // the fraction.
  return std::min(static_cast<float>(Saved().SendCount.Get()) / NeedCount(), 1.0f);
}

// Shows the first gift of the level, though OnTryGetRewardClicked pays all of them. The ready sign
// follows the saved count, while the text follows the running one.
void FlowerBoardQuestPopup::ShowGift() const {
  const std::string& gift = Gift().RewardItem.at(0);
  const int count = Gift().RewardItemCount.at(0);
  Img_Reward->SetSprite(IconOfGift(gift, count));
  ShowIf(Text_RewardItemCount, count > 1);
  Text_RewardItemCount->SetText(Format("{}{}", IsMoney(gift) ? "+" : "x", count));
  ShowIf(Go_GiftReady, Saved().SendCount.Get() >= NeedCount());
  Text_BoardCount->SetText(Format("{} / {}", beforeCount_.Get(), NeedCount()));
}

Task<> FlowerBoardQuestPopup::FillBar() {
  constexpr float seconds = 0.6f;
  // With 13 flowers for a need of 10, the bar fills, the gift is paid and 3 remain; the next round
  // shows the new gift and moves the bar to 3. One round runs even if no gift is due.
  do {
    co_await Seconds(1);
    ShowGift();
    AppCommonUtils::Anim(beforeCount_, Saved().SendCount.Get(), seconds, TiesWhileActive());
    co_await SlideTo(*Slider_Flower, Filled(), seconds).Ended();
  } while (OnTryGetRewardClicked());
}

bool FlowerBoardQuestPopup::OnTryGetRewardClicked() {
  const int need = NeedCount();
  if (!FlowerWeek::IsOpen() || Saved().SendCount.Get() < need) return false;
  PlayClick();
  // This stays the row of the old level, so the event logged after LevelUp still names the gift
  // that was paid.
  const GDEFlowerBoardLevelData& gifts = Gift();
  const std::string& first = gifts.RewardItem.at(0);
  const Vector3 place = Img_Reward->Object().Position();
  if (const ItemType item = DataItem::GetItemType(first); !IsMoney(first) && item != ItemType::None) {
    GetEffectController::Instance->Get(item, place);
  } else {
    GetEffectController::Instance->Get(IconOfGift(first, gifts.RewardItemCount.at(0)), place);
  }
  // Both lists must be equally long, as at() throws when a count is missing.
  for (std::size_t i = 0; i < gifts.RewardItem.size(); ++i)
    PayGift(gifts.RewardItem[i], gifts.RewardItemCount.at(i));
  // Flowers beyond the need are kept for the next gift.
  Saved().SendCount.Set(Saved().SendCount.Get() - need);
  LevelUp();
  AnalyticsController::LogEvent_EVENT_FLOWER_GET_GIFT(first, gifts.RewardItemCount.at(0), "Flower");
  return true;
}

void FlowerBoardQuestPopup::LevelUp() {
  // At the last level nothing changes, so its gift can be earned again and again.
  if (const int next = Saved().Level.Get() + 1; GiftLevel(next)) Saved().Level.Set(next);
}

void FlowerBoardQuestPopup::Test_Levelup() {
  LevelUp();
  ShowWeek();
}

void FlowerBoardQuestPopup::Test_AddSend() {
  Saved().SendCount.Set(Saved().SendCount.Get() + 10);
  OnDelivered();
}

void FlowerBoardQuestPopup::Test_RemoveData() {
  Saved().Level.Set(1);
  Saved().SendCount.Set(0);
  Saved().OpenType.Set(std::to_underlying(IsProgress));
  // The orders are cleared before SetView, so that the cards find empty slots and ask for new
  // ones.
  Saved().Opened.Clear();
  SetView();
}

// --- On the boards

void FlowerBoardQuestButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [] {
    CountPress(BoardPress::FlowerQuest);
    PlayClick();
    UIViewController::ShowView(FlowerBoardQuestPopup::ViewName);
  });
}

void FlowerBoardQuestButton::OnEnable() {
  _flowerBoardQuestController->ObservableAvailableQuestCount()
      .StartWith(_flowerBoardQuestController->GetAvailableQuestCount())
      .Subscribe(TiesWhileActive(), [text = _textCount](int count) {
        ShowIf(text, count > 0);
        text->SetText(std::to_string(count));
      });
}

void FlowerGardenOpenOnOff::OnWake() {
  // Tied to the component and not to its active time, because the handler may switch the object
  // off and must still hear the change that switches it on again.
  _userData->Quest->Completed.SizeChanges(true).Subscribe(this, [this] {
    Object().SetActive(_userData->Quest->Completed.Contains(LobbyEventChangeablesButton::FlowerGardenQuest));
  });
}

}  // namespace Vestra
