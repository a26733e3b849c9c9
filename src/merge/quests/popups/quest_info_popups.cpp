#include "merge/quests/popups/quest_info_popups.h"

#include "core/collections/sequences.h"
#include "core/reactive/click_streams.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/economy/level_controller.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/tabs/shop_popup.h"
#include "platform/object/described.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/events/session_events.h"
#include "telemetry/analytics/events/story_events.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(QuestInfoPopup) {
  BASE(BasePopup);
  FIELDS(_buttonComplete, _buttonNotComplete, _targetEventCellViews, _buttonInfo);
}
DESCRIBE(OrderInfoPopup) {
  BASE(QuestInfoPopup);
  FIELDS(_textTitle, _textDesc, _rewards, _coinReward, _paid, _unpaid);
}
DESCRIBE(QuestInfoItemPopup) {
  BASE(OrderInfoPopup);
  FIELDS(_items, _buttonNotComplete_Event, _buttonCantComplete_Event, _buttonGetCoins, _eventCoinInfo,
         HandIcon, CanEarnEventPointsObjView);
}
DESCRIBE(QuestInfoLevelPopup) {
  BASE(OrderInfoPopup);
  FIELDS(_textLevel, _textComplete, _reached);
}
DESCRIBE(EventQuestInfoLevelPopup) {
  BASE(QuestInfoPopup);
  FIELDS(_textTitle, _textDescription, _textLevel);
}
DESCRIBE(PlayerLevelPopup) {
  BASE(BasePopup);
  FIELDS(_textLevel, _textExp, _textDesc, _sliderExp, _rewards, _buttonLevelUp);
}

namespace {

Ref<GDEQuestData> MainRowOf(const IQuestProgress& quest) {
  return quest.As<ICustomQuestProgress>() ? nullptr : QuestData::GetData(quest.Id);
}

// Empty for an order that is paid with the lemon's coins; none for one that has to do with no event.
std::optional<std::string_view> EventOf(const Ref<GDEQuestData>& row) {
  if (row && row->LocalEvent) return row->LocalEvent->Key;
  if (row && !row->NeedEvent.empty()) return row->NeedEvent;
  if (row && QuestController::IsEventCoinQuest(*row)) return "";
  return {};
}

std::string_view HelpViewOf(const Ref<GDEQuestData>& row) {
  constexpr int firstOfCityMan = 23999;
  if (!row) return {};
  const std::string_view event = row->LocalEvent ? std::string_view(row->LocalEvent->Key) : "";
  if (event == "Fortress") return "TutorialEventFortressStart";
  if (event == "CityMan" || row->Id == firstOfCityMan) return "TutorialEventCityManStart";
  return row->Id == LocalEventController::LemonQuests[0] || EventOf(row) == "" ? "TutorialLemon" : "";
}

void CountInLobby(LobbyPress press) {
  if (ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby) CountPress(press);
}

}  // namespace

void ShowQuestInfo(Ptr<IQuestProgress> quest) {
  const auto* level = quest->As<QuestProgressLevel>();
  const std::string_view view = !level                       ? "QuestInfoItem"
                                : level->TargetEvent.empty() ? "QuestInfoLevel"
                                                             : "EventQuestInfoLevel";
  if (const auto popup = UIViewController::GetView<QuestInfoPopup>(view)) popup->ShowQuest(quest);
}

void QuestInfoPopup::Construct() {
  OnClickSoundAsObservable(*_buttonComplete, 0.5f).Subscribe(this, &QuestInfoPopup::OnClickComplete);
  if (_buttonInfo) _buttonInfo->OnClick.Add(this, [this] { UIViewController::ShowView(eventHelp_); });
}

void QuestInfoPopup::ShowQuest(Ptr<IQuestProgress> quest) {
  _quest = quest;
  _buttonComplete->Object().SetActive(quest->IsComplete());
  _buttonNotComplete->Object().SetActive(!quest->IsComplete());
  ShowEvent();
  Fill();
  Show();
}

void QuestInfoPopup::ShowEvent() {
  ShowMarkers(_targetEventCellViews, EventOf(MainRowOf(*_quest)));
  eventHelp_ = HelpViewOf(MainRowOf(*_quest));
  if (_buttonInfo) _buttonInfo->Object().SetActive(!eventHelp_.empty());
}

// It goes first: the order may open another popup.
void QuestInfoPopup::OnClickComplete() {
  if (!IsShown() || RefuseEventOpening(*_quest)) return;
  ClearStack();
  Hide();
  if (!HandIn(*_quest, _buttonComplete->Object().Position())) return;
  OnHandedIn();
  PlaySfx(SFX::xu_shiming_wanquande);
}

void OrderInfoPopup::Fill() {
  const QuestFacts facts(*_quest);
  _textTitle->SetQuest(*_quest);
  _textDesc->SetQuest(*_quest);
  ShowEach(_rewards, facts.rewards, [](auto& view, ItemType reward) { view.SetData(reward); });
  _coinReward->Object().SetActive(facts.coins > 0);
  _coinReward->SetData(Currencies::Coin, facts.coins);
  _coinReward->SetCount(facts.coins);
  isPaid_ = !facts.rewards.empty() || facts.coins > 0;
  _paid->SetActive(isPaid_);
  _unpaid->SetActive(!isPaid_);
}

void OrderInfoPopup::OnHandedIn() {
  for (const auto& view : _rewards) {
    if (view->IsActive()) view->EffectReward();
  }
  if (_coinReward->IsActive()) _coinReward->EffectReward();
}

// --- For items

void QuestInfoItemPopup::Construct() {
  QuestInfoPopup::Construct();
  OnClickSoundAsObservable(*_buttonNotComplete).Subscribe(this, &QuestInfoItemPopup::OnClickNotComplete);
  OnClickSoundAsObservable(*_buttonNotComplete_Event)
      .Subscribe(this, &QuestInfoItemPopup::OnClickNotComplete_Event);
  OnClickSoundAsObservable(*_buttonCantComplete_Event)
      .Subscribe(this, &QuestInfoItemPopup::OnClickCantCompleteEvent);
  OnClickSoundAsObservable(*_buttonGetCoins).Subscribe(this, &QuestInfoItemPopup::OnClickGetCoins);
}

void QuestInfoItemPopup::Fill() {
  using AnalyticsController::FirstProgress;
  OrderInfoPopup::Fill();
  const auto row = MainRowOf(*_quest);
  _eventCoinInfo->SetActive(row && row->LocalEvent && row->LocalEvent->Key == NameOf(LocalEvent::Lemon));
  ShowNeeds(_items, *_quest);
  ShowButtons();
  SetText(GetPoint());
  if (!_quest->IsComplete() || !row) return;
  if (_quest->Id == Define::FirstQuestId)
    AnalyticsController::ReportProgress(FirstProgress::First_Quest_Tapped);
  if (_quest->Id == 1020) AnalyticsController::ReportProgress(FirstProgress::Second_Quest_Tapped);
}

void QuestInfoItemPopup::ShowButtons() {
  constexpr int lastWithHand = 1050;
  const bool isComplete = _quest->IsComplete(),
             isBlocked = MainRowOf(*_quest) && TheOrders().IsEventAlreadyProgress(_quest->Id);
  const auto lacks = [&](auto kind) {
    return std::ranges::any_of(_quest->As<QuestItems>()->Items,
                               [&](const QuestItem& need) { return !need.IsComplete() && kind(need); });
  };
  const bool lacksItem = lacks([](const QuestItem& need) { return need.Type != ItemType::None; });
  const bool lacksCoins = lacks([](const QuestItem& need) { return need.Currencies == Currencies::Coin; });
  const bool lacksOther = lacks([](const QuestItem& need) {
    return need.Type == ItemType::None && need.Currencies != Currencies::Coin;
  });
  _buttonComplete->Object().SetActive(isComplete && !isBlocked);
  _buttonCantComplete_Event->Object().SetActive(isComplete && isBlocked);
  _buttonNotComplete->Object().SetActive(lacksItem && !lacksOther);
  _buttonNotComplete_Event->Object().SetActive(lacksOther);
  _buttonGetCoins->Object().SetActive(lacksCoins && !lacksItem && !lacksOther);
  HandIcon->SetActive(isComplete && !isBlocked && _quest->Id <= lastWithHand);
}

void QuestInfoItemPopup::OnHandedIn() {
  OrderInfoPopup::OnHandedIn();
  if (MainRowOf(*_quest) && Contains(LocalEventController::LemonQuests, _quest->Id))
    AnalyticsController::LogEvent_RESTAURANT_STARTS(MainRowOf(*_quest));
}

void QuestInfoItemPopup::OnClickNotComplete() {
  CountInLobby(LobbyPress::Find);
  GoToBoard(MergeBoardIdent::Main);
  Hide();
}

void QuestInfoItemPopup::OnClickNotComplete_Event() {
  CountInLobby(LobbyPress::Find);
  Hide();
  const EventDataLocal& event = events_->Saved();
  const bool isLemon = event.CheckEventKey(LocalEvent::Lemon);
  if (isLemon && event.IsProgress()) {
    GoToBoard(MergeBoardIdent::LemonTree);
  } else if (isLemon && event.CheckGetReward()) {
    events_->ShowEventEndPopup();
  } else if (QuestData::GetData(LocalEventController::LemonQuests[0])) {
    ScreenController::Instance->Transition(ScreenState::Lobby);
  }
}

void QuestInfoItemPopup::OnClickGetCoins() { ShopButton::OpenBank(Ostrel::BankType::Coins); }

void QuestInfoItemPopup::OnClickCantCompleteEvent() {
  CountInLobby(LobbyPress::ETC);
  RefuseWhileEventRuns(*_quest);
}

// --- For a level

void QuestInfoLevelPopup::Construct() {
  QuestInfoPopup::Construct();
  _buttonNotComplete->OnClick.Add(this, [] { ShowToast("LevelNotEnough_Tips_01"); });
}

void QuestInfoLevelPopup::Fill() {
  OrderInfoPopup::Fill();
  _textLevel->SetText(std::to_string(_quest->As<QuestProgressLevel>()->LevelGoal));
  _textComplete->SetText(I2Format(IsPaid() ? "SeasonPassPopup_btn_claim" : "Board_Go"));
  _reached->SetActive(_quest->IsComplete());
}

void EventQuestInfoLevelPopup::Fill() {
  const QuestProgressLevel& quest = *_quest->As<QuestProgressLevel>();
  _textLevel->SetText(std::to_string(quest.LevelGoal));
  const std::string name = I2Format(GDEDataManager::Get<GDELocalEventData>(quest.TargetEvent)->NameKey);
  _textTitle->SetText(I2Format("EventQuestTitle_Unlocksat", name, quest.LevelGoal));
  _textDescription->SetText(I2Format("EventQuestDesc_CollectXP", name, quest.LevelGoal));
}

// --- The player's own

void PlayerLevelPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SetData();
}

void PlayerLevelPopup::SetData() {
  const LevelController& player = *level_;
  const int gathered = player.Exp().Get() - player.StartExp();
  _buttonLevelUp->SetInteractable(player.PossibleLevelUp.Get());
  _textLevel->SetText(std::to_string(player.Level().Get()));
  _textExp->SetText(player.NextExp() < 1 ? std::to_string(gathered)
                                         : Format("{}/{}", gathered, player.NextExp() - player.StartExp()));
  _sliderExp->SetValue(player.LevelUpPercent());
  _textDesc->SetText(
      I2Format(player.IsReachMaxLevel() ? "UIPlayerLevel_ReachMaxLevel" : "UIPlayerLevel_CanNotLevelUp"));

  std::vector<ItemType> rewards;
  if (!player.IsReachMaxLevel()) {
    // A level's row is paid on leaving it.
    for (const std::string& name : LevelData::GetData(player.Level().Get())->Reward) {
      if (Ref<GDEItemData> item; DataItem::GetDataByName(name, item)) rewards.push_back(item->ItemType());
    }
  }
  ShowEach(_rewards, rewards, [](ItemRewardView& view, ItemType reward) { view.SetData(reward); });
}

}  // namespace Vestra
