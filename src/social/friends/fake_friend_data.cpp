/*
 * Brings scripted friends to life beside the real ones: it reads their scripts from JSON, decides
 * when each may turn up and send presents, and keeps their progress in the save. The scripts
 * themselves carry no progress. Setting a status puts a copy of the script into the save under its
 * id, and later questions about the status read that copy. StartAppear leads from the conditions
 * to the first status, and the signal published with it lets listeners count again.
 */
#include "social/friends/fake_friend_data.h"

#include "merge/economy/level_controller.h"
#include "platform/data/json.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/social/friends_data_local.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "social/friends/friends_controller.h"

namespace Vestra {

using namespace platform;

// Copy goes through JSON, so a new field has to be named here or it comes back with its default.
DESCRIBE(FakeFriendData) {
  BASE(IFriendData);
  FIELDS(CurrentName, CurrentImage, AppearTimingType, AppearTimingValue, AppearType, GrowType, GrowValue);
  FIELDS(RemovableType, SendGiftType, SendGiftValue, Status, FriendState);
}
DESCRIBE(FakeFriendsList) { FIELDS(FakeFriendDatas); }

Ptr<FakeFriendData> FakeFriendData::Copy() const {
  const auto copy = FromJson<Ptr<FakeFriendData>>(ToJson(*this));
  // Times and counts belong to the base and are described there, so they would come along in the
  // JSON.
  copy->InteractionDatas.clear();
  copy->InteractedDatas.clear();
  copy->InteractionCount.clear();
  return copy;
}

void FakeFriendData::TranslateName() {
  const std::string key = "FakeFriends_" + CurrentName;
  // CurrentName is never overwritten, so this can run again after a change of language. Without a
  // translation it is shown as it stands.
  Name = AppUtils::CheckI2Key(key) ? AppUtils::I2Format(key) : CurrentName;
}

FakeFriendStatus FakeFriendData::GetFakeFriendStatus() const {
  const auto* saved = TheSave().FriendsData->FakeFriendSaveDatas.Find(UniqueID);
  // Find gives a pointer to the entry, null when he has not been saved yet.
  return saved ? (*saved)->Status : FakeFriendStatus::None;
}

void FakeFriendData::SetFakeFriendStatus(FakeFriendStatus status) {
  auto& saved = TheSave().FriendsData->FakeFriendSaveDatas;
  // Only the first status makes a copy. Later ones keep the saved one, and with it the times and
  // counts gathered so far.
  if (!saved.Contains(UniqueID)) saved.Set(UniqueID, Record(Copy()));
  TheSave().FriendsData->SetFakeFriendStatus(UniqueID, status);
  // Comes after the change, so that whoever counts on this signal finds the new status.
  FakeFriendsUpdate::Publish(status);
}

bool FakeFriendData::CheckCanAppear() const {
  if (TheSave().FriendsData->MyList.Contains(UniqueID) ||
      TheSave().FriendsData->ReceivedList.Contains(UniqueID))
    return false;
  // A refusal is a status too, so somebody rejected does not turn up again.
  if (GetFakeFriendStatus() != FakeFriendStatus::None) return false;
  const UserData& save = TheSave();
  if (AppearTimingType == AppearTimingType::QuestCleared)
    return save.Quest->Completed.Contains(AppearTimingValue);
  // With a value of 5, level 4 is too early and level 5 will do. The timing None sets no
  // condition.
  return AppearTimingType != AppearTimingType::LevelAchievement || save.Level.Get() >= AppearTimingValue;
}

void FakeFriendData::TryAppear() {
  if (AppearType == AppearType::Recommended) return SetFakeFriendStatus(FakeFriendStatus::Recommended);
  if (AppearType != AppearType::Received) return;
  // An existing copy keeps its status; just the signal goes out.
  if (TheSave().FriendsData->FakeFriendSaveDatas.Contains(UniqueID))
    return FakeFriendsUpdate::Publish(FakeFriendStatus::Received);
  SetFakeFriendStatus(FakeFriendStatus::Received);
}

bool FakeFriendData::CheckCanSendGift() const {
  const auto hasRested = [&](int days) {
    return FriendInteractions::CanDoAgain(InteractedDatas, FriendInteractions::Receive, days);
  };
  switch (SendGiftType) {
    case SendGiftType::Number:
      // With a value of 3 he may send at counts 0, 1 and 2, on different days, and stops at 3.
      return GetInteractionCount(FriendInteractions::Receive) < SendGiftValue && hasRested(1);
    case SendGiftType::SteadyPeriod:
      return hasRested(SendGiftValue);
    case SendGiftType::SteadyTime: {
      // The hour comes from the script and not from the saved copy. With 18 he waits until 18:00;
      // without a script just the day's rest counts.
      const auto script = FriendsController::Instance->GetFakeFriendData(UniqueID);
      return hasRested(1) && (!script || AppUtils::GetGameTime().Hour() >= script->SendGiftValue);
    }
    default:
      return false;
  }
}

void FakeFriendData::TrySendGift() {
  LatestAccessTime = AppUtils::GetGameTime().Ticks();
  // This asks InteractionDatas, the player's side, while CheckCanSendGift asks InteractedDatas,
  // which is stamped below. Both have to be a day old.
  if (!CheckCanInteractionFriend(FriendInteractions::Receive)) return;
  InteractedDatas[std::string(FriendInteractions::Receive)] = LatestAccessTime;
  TheSave().FriendsData->AddPresent(*this);
}

int FakeFriendData::GetCurrentExp() const {
  if (GrowType != GrowType::EXPRatio) return 0;
  // The fraction is cut off: half of 1001 gives 500.
  return static_cast<int>(GrowValue * static_cast<float>(TheSave().Exp.Get()));
}

int FakeFriendData::GetCurrentLevel() const {
  return GrowType == GrowType::EXPRatio ? LevelController::GetLevelByExp(GetCurrentExp()) : Level;
}

void FakeFriendsUpdate::Publish(FakeFriendStatus status) { platform::Publish(FakeFriendsUpdate{status}); }

SignalStream FakeFriendsUpdate::Receive(FakeFriendStatus status) {
  const auto concerns = [status](const FakeFriendsUpdate& update) {
    // An update without a status concerns every listener.
    return update.targetStatus == status || update.targetStatus == FakeFriendStatus::None;
  };
  return platform::Receive<FakeFriendsUpdate>().Filter(concerns).GatherPerFrame();
}

Ptr<FakeFriendsList> FakeFriendsList::GetInstance() {
  constexpr std::string_view file = "Friends/FakeFriendsList.json";
  auto list = New<FakeFriendsList>();
  // Without the file the list stays empty.
  if (const auto text = ReadContent(file)) FromJson(*text, *list, {.file = file});
  int id = 0;
  for (const auto& friendly : list->FakeFriendDatas) {
    friendly->TranslateName();
    friendly->ProfileImg = friendly->CurrentImage;
    friendly->Level = static_cast<int>(friendly->GrowValue);
    friendly->LatestAccessTime = AppUtils::GetGameTime().Ticks();
    // The ids follow the order in the file: "-1", "-2" and so on. Saved copies are found by them,
    // so moving or removing an entry gives the later ones somebody else's progress.
    friendly->UniqueID = std::to_string(--id);
  }
  return list;
}

Ptr<FakeFriendData> FakeFriendsList::GetFakeFriendData(std::string_view uniqueID) const {
  const auto found =
      std::ranges::find(FakeFriendDatas, uniqueID, [](const auto& data) { return data->UniqueID; });
  return found == FakeFriendDatas.end() ? nullptr : *found;
}

void FakeFriendsList::StartAppear() {
  for (const auto& friendly : FakeFriendDatas) {
    if (friendly->CheckCanAppear()) friendly->TryAppear();
  }
}

std::vector<Ptr<FakeFriendData>> FakeFriendsList::GetRecommendedList() const {
  // A second vector of the same pointers, so erasing from it leaves the full list alone.
  auto found = FakeFriendDatas;
  std::erase_if(found, [](const auto& one) {
    return one->AppearType != AppearType::Recommended || !one->CheckCanAppear();
  });
  return found;
}

void FakeFriendsList::AddDebugFakeFriends(int id) {
  // A positive id cannot meet the negative ones from GetInstance.
  const auto friendly = FakeFriendDatas.emplace_back(New<FakeFriendData>());
  friendly->Name = friendly->CurrentName = Format("Name_{}", id);
  friendly->UniqueID = std::to_string(id);
  friendly->Level = 10;
  friendly->ProfileImg = 9;
  friendly->LatestAccessTime = AppUtils::GetGameTime().Ticks();
}

}  // namespace Vestra
