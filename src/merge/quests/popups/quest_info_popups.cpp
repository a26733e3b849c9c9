#include "merge/quests/popups/quest_info_popups.h"

#include "core/reactive/click_streams.h"
#include "core/widgets/bubbleup_notice.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/presses.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/session_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(QuestNeedView) {
  BASE(Component);
  FIELDS(_items, _textCount, _goComplete, _buttonInfo);
}
DESCRIBE(QuestInfoItemPopup) {
  BASE(BasePopup);
  FIELDS(_items, _rewards, _textTitle, _textDesc, _buttonComplete, _buttonNotComplete, HandIcon);
}
DESCRIBE(QuestInfoLevelPopup) {
  BASE(BasePopup);
  FIELDS(_textLevel, _buttonComplete, _buttonNotComplete);
}

using AppUtils::I2Format;

void ShowQuestInfo(Ptr<IQuestProgress> quest) {
  if (quest->As<QuestProgressLevel>())
    return UIViewController::GetView<QuestInfoLevelPopup>("QuestInfoLevel")->ShowQuest(quest);
  UIViewController::GetView<QuestInfoItemPopup>("QuestInfoItem")->ShowQuest(quest);
}

// Empty when it can.
static std::string WhyEventCantBegin(const GDEQuestData& row) {
  if (row.Type != "EventOpen" || !row.LocalEvent) return {};
  const EventDataLocal& saved = *UserData::Instance->EventDataLocal;
  if (const auto running = saved.GetData())
    return I2Format(saved.CheckGetReward() ? "UIEvent_AlreadyProgressGetReward" : "UIEvent_AlreadyProgress",
                    I2Format(running->NameKey));
  const TimeSpan left = saved.GetLatestFinishedTime(row.LocalEvent->Key) +
                        TimeSpan::Hours(row.LocalEvent->Cooltime) - AppUtils::GetGameTime();
  return left > TimeSpan() ? I2Format("UIEvent_StillCooltime", Format("{}:{:02}:{:02}", left.HoursPart(),
                                                                      left.MinutesPart(), left.SecondsPart()))
                           : "";
}

bool HandIn(const IQuestProgress& quest, bool isAD, std::vector<TakenItem>* taken) {
  if (const auto* custom = quest.As<ICustomQuestProgress>())
    return CustomQuestController::Instance->CompleteQuest({quest.Id, custom->AreaKey, custom->ObjIndex},
                                                          isAD);
  if (const std::string refusal = WhyEventCantBegin(*QuestData::GetData(quest.Id)); !refusal.empty()) {
    BubbleupNoticeView::Toast(refusal);
    return false;
  }
  return QuestController::Instance->CompleteQuest(quest.Id, taken, isAD);
}

QuestFacts::QuestFacts(const IQuestProgress& quest) {
  if (quest.As<ICustomQuestProgress>()) {
    const auto row = GDEDataManager::Get<GDECustomQuestData>(quest.Id);
    title = row->Title, description = row->Desc, rewards = CustomQuestController::GetReward(quest.Id);
  } else if (const auto row = QuestData::GetData(quest.Id)) {
    title = row->Title, description = row->Desc, rewards = QuestData::GetReward(quest.Id);
    coins = row->RewardCoin, isDouble = row->IsDoubleQuest;
  }
}

void QuestNeedView::OnWake() {
  OnClickSoundAsObservable(*_buttonInfo).Subscribe(this, [this] {
    onClick_ ? onClick_() : ItemInfoPopup::CheckAndShow(_item.Type);
  });
}

void QuestNeedView::SetData(const QuestItem& item, Callback<> onClick) {
  _item = item;
  onClick_ = std::move(onClick);
  for (const auto& view : _items)
    item.Type == ItemType::None ? view->SetItem(item.Currencies, item.Goal) : view->SetItem(item.Type);
  for (const auto& mark : _goComplete) mark->SetActive(item.IsComplete());
  _textCount->SetText(Format("{}/{}", item.Cur, item.Goal));
}

void QuestInfoItemPopup::Construct() {
  OnClickSoundAsObservable(*_buttonComplete, 0.5f).Subscribe(this, &QuestInfoItemPopup::OnClickComplete);
  OnClickSoundAsObservable(*_buttonNotComplete).Subscribe(this, &QuestInfoItemPopup::OnClickNotComplete);
}

void QuestInfoItemPopup::ShowQuest(Ptr<IQuestProgress> quest) {
  using AnalyticsController::FirstProgress;
  constexpr int lastWithHand = 1050;
  _quest = quest;
  const QuestFacts facts(*quest);
  const bool isComplete = quest->IsComplete();
  _textTitle->SetText(I2Format(facts.title));
  _textDesc->SetText(I2Format(facts.description));
  ShowEach(_rewards, facts.rewards, [](auto& view, ItemType reward) { view.SetData(reward); });
  ShowEach(_items, quest->As<QuestItems>()->Items,
           [](auto& view, const QuestItem& need) { view.SetData(need); });
  _buttonComplete->Object().SetActive(isComplete);
  _buttonNotComplete->Object().SetActive(!isComplete);
  HandIcon->SetActive(isComplete && quest->Id <= lastWithHand);
  if (isComplete && quest->Id == Define::FirstQuestId)
    AnalyticsController::ReportProgress(FirstProgress::First_Quest_Tapped);
  if (isComplete && quest->Id == 1020)
    AnalyticsController::ReportProgress(FirstProgress::Second_Quest_Tapped);
  Show();
}

// It goes first: the order may open another popup.
void QuestInfoItemPopup::OnClickComplete() {
  if (!IsShown()) return;
  ClearStack();
  Hide();
  if (!HandIn(*_quest, false)) return;
  for (const auto& view : _rewards) {
    if (view->IsActive()) view->EffectReward();
  }
  PlaySfx(SFX::xu_shiming_wanquande);
}

void QuestInfoItemPopup::OnClickNotComplete() {
  if (ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby) CountPress(LobbyPress::Find);
  Hide();
  ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::Main);
}

void QuestInfoLevelPopup::Construct() {
  _buttonNotComplete->OnClick.Add(this, [] { ShowToast("LevelNotEnough_Tips_01"); });
  OnClickSoundAsObservable(*_buttonComplete, 0.5f).Subscribe(this, [this] {
    ClearStack();
    Hide();
    if (HandIn(*_quest, false)) PlaySfx(SFX::xu_shiming_wanquande);
  });
}

void QuestInfoLevelPopup::ShowQuest(Ptr<IQuestProgress> quest) {
  _quest = quest;
  _textLevel->SetText(std::to_string(quest->As<QuestProgressLevel>()->LevelGoal));
  _buttonComplete->Object().SetActive(quest->IsComplete());
  _buttonNotComplete->Object().SetActive(!quest->IsComplete());
  Show();
}

}  // namespace Vestra
