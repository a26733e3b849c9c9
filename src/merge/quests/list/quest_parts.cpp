/*
 * Holds what the order rows and popups have in common: reading an order's facts from its table,
 * handing it in, leading to the lobby, and the small views for its texts, needs, icon, level and
 * event markers. QuestFacts is the hub, built anew from the order's id at each use, so the texts,
 * refusals and points all draw on the same table rows. Handing in first asks whether an event may
 * open, then completes the order, and adds event points only on success. The views keep no link to
 * the order and must be set again when it changes.
 */
#include "merge/quests/list/quest_parts.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "core/widgets/bubbleup_notice.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/effects.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "scene/fades.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "scene/scene_game.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(QuestTitleText) { BASE(Component); }
DESCRIBE(QuestDescText) { BASE(Component); }
DESCRIBE(QuestNeedView) {
  BASE(Component);
  FIELDS(_items, _textCount, _goComplete, _objInfo, _buttonInfo);
}
DESCRIBE(QuestScrollerCellItemIconView) {
  BASE(Component);
  FIELDS(_image);
}
DESCRIBE(QuestScrollerRowCellItemLevelTextView) {
  BASE(Component);
  FIELDS(_textLevel, _isOfEvent);
}
DESCRIBE(TargetEventCellItemView) {
  BASE(Component);
  FIELDS(targetEvent);
}

QuestFacts::QuestFacts(const IQuestProgress& quest) {
  // Custom orders have a table of their own, so the kind must be settled before the id is looked
  // up. For them coins, isDouble and opens keep their defaults; without a row, everything does.
  if (quest.As<ICustomQuestProgress>()) {
    const auto row = GDEDataManager::Get<GDECustomQuestData>(quest.Id);
    if (!row) return;
    title = row->Title, description = row->Desc, rewards = CustomQuestController::GetReward(quest.Id);
    eventPoints = CustomQuestController::GetQuestEventPoints(quest.Id);
  } else if (const auto row = QuestData::GetData(quest.Id)) {
    title = row->Title, description = row->Desc, rewards = QuestData::GetReward(quest.Id);
    coins = row->RewardCoin, isDouble = row->IsDoubleQuest;
    eventPoints = QuestController::GetQuestEventPoints(quest.Id);
    // The one place that sets opens, so the refusals below can use it to tell whether an order
    // opens an event.
    if (row->Type == "EventOpen" && row->LocalEvent) opens = *row->LocalEvent;
  }
}

int QuestFacts::PointsEarnedNow() const {
  // This is the number to show; HandIn passes on the plain eventPoints instead.
  return LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::Main_Task).empty() ? 0
                                                                                             : eventPoints;
}

// --- Handing in

bool RefuseWhileEventRuns(const IQuestProgress& quest) {
  const EventDataLocal& saved = *TheSave().EventDataLocal;
  // Saved event data is enough to refuse, even if the event has ended and only its reward waits;
  // the message then says so.
  if (!QuestFacts(quest).opens || !saved.GetData()) return false;
  BubbleupNoticeView::Toast(
      I2Format(saved.CheckGetReward() ? "UIEvent_AlreadyProgressGetReward" : "UIEvent_AlreadyProgress",
               I2Format(saved.GetData()->NameKey)));
  return true;
}

bool RefuseEventOpening(const IQuestProgress& quest) {
  // The running event is tested first, so the player gets one message and not two.
  if (RefuseWhileEventRuns(quest)) return true;
  const auto event = QuestFacts(quest).opens;
  // Zero stands both for an order that opens no event and for an event that has rested enough.
  const TimeSpan left = event ? TheSave().EventDataLocal->GetRestBefore(*event) : TimeSpan();
  if (left == TimeSpan()) return false;
  // Minutes and seconds are padded to two digits: one hour, five minutes and nine seconds read
  // "1:05:09".
  BubbleupNoticeView::Toast(
      I2Format("UIEvent_StillCooltime",
               Format("{}:{:02}:{:02}", left.HoursPart(), left.MinutesPart(), left.SecondsPart())));
  return true;
}

bool HandIn(const IQuestProgress& quest, const Vector3& place, bool isAD, std::vector<TakenItem>* taken) {
  const auto* custom = quest.As<ICustomQuestProgress>();
  // For other orders the refusal comes first and stops the &&, so a refused one never reaches
  // CompleteQuest. A custom order skips that test and leaves taken untouched.
  const bool isDone = custom ? CustomQuestController::Instance->CompleteQuest(
                                   {quest.Id, custom->AreaKey, custom->ObjIndex}, isAD)
                             : !RefuseEventOpening(quest) && TheOrders().CompleteQuest(quest.Id, taken, isAD);
  if (isDone) {
    LobbyEventController::Instance->AddCurrentEventPoint(QuestFacts(quest).eventPoints, quest.Id, place,
                                                         EventPointEarnedCategory::Main_Task);
  }
  return isDone;
}

static Task<> Lead(Callback<> onArrival) {
  const Ref<SceneGame> lobby = SceneGame::Instance();
  // Lowers the flag however the task ends, also if it is destroyed while it waits; otherwise the
  // lobby would go on believing that a quest is being shown.
  const Finally shown([lobby] {
    if (lobby) lobby->SetShowingQuest(false);
  });
  lobby->SetShowingQuest(true);
  ScreenController::Instance->Transition(ScreenState::Lobby);
  // The transition is only started above. The callback needs the lobby to be the current screen,
  // and comes 0.4 seconds after that.
  co_await ScreenController::Instance->WaitUntilScreen(ScreenState::Lobby);
  co_await Seconds(0.4f);
  onArrival();
}

// Owned by the quest controller and not by the caller, whose row or popup is usually closed by
// then.
void LeadToLobby(Callback<> onArrival) { Lead(std::move(onArrival)).OwnedBy(QuestController::Instance); }

// --- Texts

static void Say(const Component& label, const std::string& term) {
  // An empty term blanks the label without a lookup. The object itself must carry the Text.
  label.Object().Find<Text>()->SetText(term.empty() ? "" : I2Format(term));
}

void QuestTitleText::SetQuest(const IQuestProgress& quest) { Say(*this, QuestFacts(quest).title); }

void QuestDescText::SetQuest(const IQuestProgress& quest) { Say(*this, QuestFacts(quest).description); }

void QuestDescText::SetQuest(const Ref<GDELocalEventData>& event) {
  // The empty key holds the colours for no event. A key that is not listed matches nothing and
  // leaves the label's colours alone.
  static constexpr struct {
    std::string_view key;
    unsigned text, outline, shadow;
  } palettes[] = {{"", 0xA45A34, 0xA45A34, 0xA45A34},
                  {"Lemon", 0x8B46A0, 0x8B46A0, 0x8B46A0},
                  {"CityMan", 0xC03764, 0xC83958, 0xAB1E6A},
                  {"Fortress", 0xB04A3B, 0xB44432, 0x7D3220}};
  const auto colorOf = [](unsigned rgb) {
    // Takes one byte for each channel: 0xA45A34 gives 164, 90 and 52, so about 0.64, 0.35 and
    // 0.20, with full alpha.
    return Color((rgb >> 16) / 255.0f, (rgb >> 8 & 255) / 255.0f, (rgb & 255) / 255.0f, 1);
  };
  Text& label = *Object().Find<Text>();
  for (const auto& [key, text, outline, shadow] : palettes) {
    if (key != (event ? std::string_view(event->Key) : "")) continue;
    // On a label with an outline only the outline and shadow are passed on, and the palette's text
    // colour goes unused.
    Object().Find<OutlineEffect>() ? AppCommonUtils::SetSubColor(label, colorOf(outline), colorOf(shadow))
                                   : label.SetColor(colorOf(text));
  }
}

// --- Needs

void QuestNeedView::OnWake() {
  UniRxAssistant::OnClickSoundAsObservable(*_buttonInfo).Subscribe(this, [this] {
    // Both are read at the press, so a view that is set again answers for its new need.
    // ItemInfoPopup gets the type as it is, ItemType::None included.
    onClick_ ? onClick_() : ItemInfoPopup::CheckAndShow(_item.Type);
  });
}

void QuestNeedView::SetData(const QuestItem& item, Callback<> onClick) {
  _item = item;
  onClick_ = std::move(onClick);
  // ItemType::None marks a need for currency, whose view takes the goal as the amount; other needs
  // are drawn from their type.
  for (const auto& view : _items)
    item.Type == ItemType::None ? view->SetItem(item.Currencies, item.Goal) : view->SetItem(item.Type);
  for (const auto& mark : _goComplete) mark->SetActive(item.IsComplete());
  // The mark is for items still wanted: currency has none, and a completed need loses it.
  if (_objInfo) _objInfo->SetActive(item.Type != ItemType::None && !item.IsComplete());
  _textCount->SetText(Format("{}/{}", item.Cur, item.Goal));
}

void ShowNeeds(const QuestNeedViews& views, const IQuestProgress& quest) {
  const auto* needs = quest.As<QuestItems>();
  // An order without QuestItems passes an empty list instead of skipping the call.
  ShowEach(views, needs ? needs->Items : std::vector<QuestItem>(),
           [](QuestNeedView& view, const QuestItem& need) { view.SetData(need); });
}

// --- Signs

void QuestScrollerCellItemIconView::SetIcon(const IQuestProgress& data) {
  std::string area;
  if (const auto* custom = data.As<ICustomQuestProgress>()) {
    // The table's area key is preferred; if there is none, the order's own key is used, whatever
    // the failed call left in area.
    if (!QuestData::TryGetAreaKey(custom->AreaKey, area)) area = custom->AreaKey;
  } else if (const auto row = QuestData::GetData(data.Id)) {
    area = row->CompleteAreaKey.empty() ? row->AreaGroupKey : row->CompleteAreaKey;
  }
  _image->SetSprite(AtlasConfig::Instance->GetQuestIcon(area));
  // Hides the image if the atlas has no icon for the area. It is set both ways, so a later order
  // with an icon shows it again.
  _image->Object().SetActive(static_cast<bool>(_image->GetSprite()));
}

void QuestScrollerRowCellItemLevelTextView::SetData(const QuestProgressLevel* data) {
  // The two sides must differ: an empty TargetEvent shows on a label with _isOfEvent false, a
  // filled one on a label with it true.
  Object().SetActive(data && data->TargetEvent.empty() != _isOfEvent);
  if (data) _textLevel->SetText(std::to_string(data->LevelGoal));
}

bool TargetEventCellItemView::Matches(LocalEvent target, std::string_view eventKey) {
  // The default target is ruled out before the names are compared, so a marker left unset shows
  // for no key. With an empty key only Lemon matches.
  return eventKey.empty() ? target == LocalEvent::Lemon
                          : target != LocalEvent{} && eventKey == NameOf(target);
}

void ShowMarkers(const EventMarkers& markers, std::optional<std::string_view> eventKey) {
  // No key and an empty key differ: nullopt hides every marker, while "" still shows those for
  // Lemon.
  for (const auto& marker : markers)
    eventKey ? marker->CheckTargetEvent(*eventKey) : marker->Object().SetActive(false);
}

}  // namespace Vestra
