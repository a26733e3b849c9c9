/*
 * Decides which profile pictures the player has earned, records them in the save and announces
 * them. At start it loads the rows, grants what is already due and then listens for progress; each
 * change runs TryAddProfile with the condition it can affect. From there the rows go to
 * AddProfile, which writes their indexes to the save, and on to TryShowPopup, which waits for a
 * quiet lobby. The save is the record of ownership: HasImage reads it, and Earned leaves out what
 * it holds. The last part turns conditions into hints for pictures still locked.
 */
#include "social/profile/profile_image_controller.h"

#include "city/windows/window_manager.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/waits.h"
#include "platform/stream/broker.h"
#include "platform/text/texts.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/static_tables.h"
#include "scene/localized_text.h"
#include "scene/scene_game.h"
#include "ui/game_messages.h"
#include "ui/popups/base_popup.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

namespace {

// Tells whether the row names the condition, not whether it is met. The list stores plain
// integers, hence the cast; an empty list depends on nothing, not even on None.
bool DependsOn(const GDEProfileImageData& row, ProfileCondition condition) {
  return std::ranges::count(row.ConditionList, static_cast<int>(condition)) > 0;
}

std::vector<int> IndexesOf(const ProfileImageController::Rows& rows) {
  std::vector<int> indexes;
  for (const auto& row : rows) indexes.push_back(row->Index);
  return indexes;
}

// Puts a comma before each entry once there is text, so two keys give "A, B" and an empty list
// gives an empty string. Joining goes through InReadingOrder rather than +, so that right-to-left
// words keep their place.
template <class Words>
std::string Listed(const std::vector<std::string>& keys, Words wordsOf) {
  std::string text;
  for (const std::string& key : keys) text = InReadingOrder({text, text.empty() ? "" : ", ", wordsOf(key)});
  return text;
}

// Falls back to the key itself when the table has no such row, so the hint still names something.
template <class Table>
std::string NameOfRow(const std::string& key) {
  const auto row = GDEDataManager::Get<Table>(key);
  return row ? I2Format(row->NameKey) : key;
}

// The picture for a new level comes after the level itself.
bool IsTownQuiet() {
  // Without a window manager no town window can be in the way, so that counts as quiet. A queued
  // window blocks just like an open one.
  const auto windows = Ostrel::WindowManager::Instance;
  return !windows || !(windows->IsAnyWindowOpen() || windows->IsAnyWindowInQueue());
}

// All of these must hold at once. A missing LobbyUIController counts as not quiet, unlike a
// missing window manager in IsTownQuiet, so the popup waits until the lobby's UI exists.
bool IsLobbyQuiet() {
  const auto reward = UIViewController::CheckView<BasePopup>("GetReward");
  return ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby &&
         !(SceneGame::Exist() && SceneGame::Instance()->DoingQuest) && !DialogueController::IsProgress() &&
         IsTownQuiet() && UIViewController::Instance->IsEmpty() && !(reward && reward->IsShown()) &&
         LobbyUIController::Instance && LobbyUIController::Instance->GetCount() == 0;
}

}  // namespace

void ProfileImageController::OnMade() {
  using enum ProfileCondition;
  Instance = *this;
  for (Row& row : GDEDataManager::GetAllItems<Row>()) _profileImageDatas.push_back(row);
  // Catches up on pictures whose conditions were met before this start, without a popup. It must
  // follow the loop above, since Earned works from _profileImageDatas.
  AddProfile(Earned(), false);

  // Items and completed areas have no subscription here. Pictures that depend on them are picked
  // up by the catch-up above or by a direct call, as SetProfilePopup::Show makes for items.
  _userData->Level.Subscribe(this, [this] { TryAddProfile({NeedLevel}); });
  _userData->Quest->Completed.Changes().Subscribe(this, [this] { TryAddProfile({NeedCompleteQuests}); });
  Receive<AddLobbyObject>().Subscribe(this, [this] { TryAddProfile({NeedLobbyObjects}); });
  _userData->EventDataLocal->EventKey.Subscribe(this, [this] { TryAddProfile({NeedLocalEvents}); });
}

Ref<GDEProfileImageData> ProfileImageController::IsProfileImage(std::string_view key) {
  return GDEDataManager::Get<Row>(key);
}

bool ProfileImageController::HasImage(int index) const {
  return _userData->ProfileData->ContainsProfileImage(index);
}

ProfileImageController::Rows ProfileImageController::GetOrderedList() const {
  Rows rows = _profileImageDatas;
  // False sorts before true, so owned pictures lead and Order decides within each group. An owned
  // picture of order 7 gives (false, 7) and comes before a locked one of order 2, which gives
  // (true, 2).
  std::ranges::stable_sort(rows, {},
                           [&](const Ref<Row>& row) { return std::pair(!HasImage(row->Index), row->Order); });
  return rows;
}

// --- Earning

bool ProfileImageController::CheckCondition(const Row& row) const {
  // Conditions are joined by "and". A row with an empty list passes, as all_of is true for
  // nothing.
  return std::ranges::all_of(row.ConditionList, [&](int condition) {
    return CheckCondition(row, static_cast<ProfileCondition>(condition));
  });
}

bool ProfileImageController::CheckCondition(const Row& row, ProfileCondition condition) const {
  using std::ranges::all_of;
  const UserData& save = *_userData;
  // Having an entry is not enough: one with the value 2 marks an item that an order asked for, and
  // doesn't count as collected.
  const auto isCollected = [&](const std::string& item) {
    constexpr int onlyWantedByAnOrder = 2;
    const auto entry = save.CollectionItems.find(DataItem::GetItemType(item));
    return entry != save.CollectionItems.end() && entry->second != onlyWantedByAnOrder;
  };
  switch (condition) {
    case ProfileCondition::None:
      return true;
    case ProfileCondition::NeedLevel:
      return save.Level.Get() >= row.NeedLevel;
    case ProfileCondition::NeedCompleteQuests:
      return all_of(row.NeedCompleteQuests, [&](int quest) { return save.Quest->Completed.Contains(quest); });
    case ProfileCondition::NeedItems:
      return all_of(row.NeedItems, isCollected);
    case ProfileCondition::NeedLobbyObjects:
      return all_of(row.NeedLobbyObjects,
                    [&](const auto& key) { return save.LobbyObjectData->HaveObject(key); });
    case ProfileCondition::NeedLocalEvents:
      return all_of(row.NeedLocalEvents, [&](const auto& event) { return HasPlayed(event); });
    case ProfileCondition::NeedCompleteArea:
      return all_of(row.NeedCompleteArea,
                    [&](const auto& area) { return _questManager->IsAreaCompleted(area); });
  }
  // Reached for a number in the table that matches no enumerator. It counts as unmet, so the
  // picture stays locked instead of being given away.
  return false;
}

bool ProfileImageController::HasPlayed(const std::string& localEvent) const {
  const EventDataLocal& events = *_userData->EventDataLocal;
  LocalEvent event;
  // A name that is no LocalEvent doesn't hold the picture back.
  if (!FromName(localEvent, event)) return true;
  // For this event one past completion is enough. The others go by level: with a top level of 30,
  // having reached 29 fails and 30 passes.
  if (event == LocalEvent::Lemon) return events.GetPastCompleteCount(localEvent) > 0;
  return events.GetReachMaxLevel(localEvent) >= EventLevelData::GetMaxLevel(localEvent);
}

ProfileImageController::Rows ProfileImageController::Earned() const {
  Rows rows = _profileImageDatas;
  // Ownership is tested first, so conditions are evaluated just for pictures still missing.
  std::erase_if(rows, [&](const Ref<Row>& row) { return HasImage(row->Index) || !CheckCondition(*row); });
  return rows;
}

// The given conditions narrow the result but don't replace the full check, which Earned has
// already made. A picture that needs level 10 and a quest is granted by NeedLevel if the quest is
// done by then, and otherwise later by NeedCompleteQuests.
void ProfileImageController::TryAddProfile(std::initializer_list<ProfileCondition> conditions,
                                           bool showPopup) {
  Rows rows = Earned();
  std::erase_if(rows, [&](const Ref<Row>& row) {
    return std::ranges::none_of(conditions, [&](ProfileCondition one) { return DependsOn(*row, one); });
  });
  AddProfile(rows, showPopup);
}

void ProfileImageController::AddProfile(const Rows& rows, bool showPopup) {
  if (rows.empty()) return;
  // Saved before the popup is even scheduled, so a long wait or a quit can't lose the picture. It
  // also keeps the next Earned from returning the same rows.
  _userData->ProfileData->AddProfileImage(IndexesOf(rows));
  if (showPopup) TryShowPopup(rows).OwnedBy(this);
}

// The rows are taken by value because the coroutine outlives its caller: a reference to the local
// list in TryAddProfile would dangle after the first wait.
Task<> ProfileImageController::TryShowPopup(Rows rows) {
  // A picture whose sole condition is None is given to everybody and is no news.
  std::erase_if(rows, [](const Ref<Row>& row) {
    return row->ConditionList.size() == 1 && DependsOn(*row, ProfileCondition::None);
  });
  if (rows.empty()) co_return;
  // One popup often follows another in the next frame.
  do {
    // Quiet has to last: after two frames it is tested again, and if something has opened
    // meanwhile the wait starts over.
    co_await Until(IsLobbyQuiet);
    co_await Frames(2);
  } while (!IsLobbyQuiet());
  // NewProfilePopup::Show reads this argument as a std::vector<int> at position 0, so type and
  // position must match there.
  UIViewController::ShowView("NewProfile", IndexesOf(rows));
}

// --- Hints

std::string ProfileImageController::GetDescription(int index) {
  const Ref<Row> row = IsProfileImage(std::to_string(index));
  // A hint written for the row wins. Otherwise each condition adds its own line.
  if (AppUtils::CheckI2Key(row->NeedDescKey)) return I2Format(row->NeedDescKey);
  return Joined(row->ConditionList, "\n", [&](int condition) {
    return GetDescription(*row, static_cast<ProfileCondition>(condition));
  });
}

std::string ProfileImageController::GetDescription(const Row& row, ProfileCondition condition) {
  switch (condition) {
    case ProfileCondition::NeedLevel:
      return I2Format("Toast_Profile_Level", row.NeedLevel);
    // Names the first quest of the list, while CheckCondition asks for all of them. An empty list
    // or an unknown quest leaves the title blank.
    case ProfileCondition::NeedCompleteQuests: {
      const auto quest =
          row.NeedCompleteQuests.empty() ? nullptr : QuestData::GetData(row.NeedCompleteQuests[0]);
      return I2Format("Toast_Profile_Quest", quest ? I2Format(quest->Title) : "");
    }
    case ProfileCondition::NeedItems:
      return I2Format("Toast_Profile_Item", Listed(row.NeedItems, [](const std::string& item) {
                        return I2Format("ItemName_" + item);
                      }));
    case ProfileCondition::NeedLobbyObjects:
      return I2Format("Toast_Profile_LobbyObject",
                      Listed(row.NeedLobbyObjects, NameOfRow<GDELobbyObjectData>));
    case ProfileCondition::NeedLocalEvents:
      return I2Format("Toast_Profile_LocalEvent", Listed(row.NeedLocalEvents, NameOfRow<GDELocalEventData>));
    // Shares the quest text and puts the name of the first area where the quest's title would go.
    case ProfileCondition::NeedCompleteArea:
      return I2Format("Toast_Profile_Quest",
                      row.NeedCompleteArea.empty() ? "" : NameOfRow<GDEMapAreaData>(row.NeedCompleteArea[0]));
    default:
      return {};
  }
}

}  // namespace Vestra
