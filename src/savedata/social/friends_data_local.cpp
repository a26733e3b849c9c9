#include "savedata/social/friends_data_local.h"

#include "core/collections/sequences.h"
#include "core/helpers/debug.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FriendsPresent) {
  FIELDS(requestKey, senderId, senderNickname, senderProfileImg, sendTime, expiredTime, isBeingTaken);
}
DESCRIBE(FriendsAppEventData) {
  FIELDS(FullOfFriendsType, LatestPresentResetTime, LatestPopupOpenTime, SendPresentCountYesterday);
  FIELDS(ReceivePresentCountYesterday, PopupOpenCount, RewardReceiveCount);
}
DESCRIBE(FriendsDataLocal) {
  FIELDS(MyList, ReceivedList, RequestList, FakeFriendSaveDatas, PresentList, AppEventData,
         CurrentPresentCount);
  FIELDS(CurrentPresentIndex, CurrentTutorialIndex, InteractionDatas);
}

namespace {

bool IsPlayer(const std::string& id) { return id == UidController::Instance->Id; }

template <class Map, class Test>
void RemoveIf(Map& map, const Test& test) {
  std::vector<std::string> keys;
  for (const auto& [key, value] : map) {
    if (test(key, value)) keys.push_back(key);
  }
  for (const std::string& key : keys) map.Remove(key);
}

}  // namespace

void FriendsAppEventData::TryAddOpenCount() {
  if (FriendInteractions::DaysSince(LatestPopupOpenTime) >= 1) PopupOpenCount = 0;
  LatestPopupOpenTime = AppUtils::GetGameTime().Ticks();
  ++PopupOpenCount;
}

void FriendsAppEventData::ResetPresentTime() {
  LatestPresentResetTime = AppUtils::GetGameTime().Ticks();
  SendPresentCountYesterday = 0;
  ReceivePresentCountYesterday = 0;
}

void FriendsDataLocal::SetList(Friends& list, const FriendList& friends, Known known) {
  RemoveIf(list, [&](const std::string& id, const auto&) {
    return !Vestra::Contains(friends, id, [](const auto& friendly) { return friendly->UniqueID; });
  });
  for (const auto& friendly : friends) {
    if (IsPlayer(friendly->UniqueID)) continue;
    const auto* saved = list.Find(friendly->UniqueID);
    if (saved && known == Known::Update) {
      (*saved)->Update(*friendly);
    } else {
      list.Set(friendly->UniqueID, Record(friendly));
    }
  }
}

void FriendsDataLocal::SetMyList(const FriendList& friends) { SetList(MyList, friends, Known::Update); }
void FriendsDataLocal::SetRequestList(const FriendList& friends) {
  SetList(RequestList, friends, Known::Update);
}
void FriendsDataLocal::SetReceivedList(const FriendList& friends) {
  SetList(ReceivedList, friends, Known::Replace);
}

void FriendsDataLocal::SetPresentList(const std::vector<FriendsPresent>& gifts) {
  RemoveIf(PresentList, [&](const std::string& sender, const FriendsPresent& present) {
    return !present.requestKey.empty() && !Vestra::Contains(gifts, sender, &FriendsPresent::senderId);
  });
  for (const FriendsPresent& gift : gifts) PresentList.Set(gift.senderId, gift);
}

void FriendsDataLocal::AddtoRequestList(const Ptr<FriendData>& friendly) {
  if (!IsPlayer(friendly->UniqueID)) RequestList.Set(friendly->UniqueID, Record(friendly));
}

void FriendsDataLocal::SetFakeFriendStatus(const std::string& id, FakeFriendStatus status) {
  if (!FakeFriendSaveDatas.Contains(id)) {
    const auto definition = FakeFriendsList::GetInstance()->GetFakeFriendData(id);
    if (!definition) return;
    FakeFriendSaveDatas.Set(id, Record(definition->Copy()));
  }
  (*FakeFriendSaveDatas.Find(id))->Status = status;
}

void FriendsDataLocal::SetFakeFriendImage(const std::string& id, int profile) {
  if (const auto* saved = FakeFriendSaveDatas.Find(id)) (*saved)->ProfileImg = profile;
}

OrderedMap<std::string, Ref<IFriendData>> FriendsDataLocal::GetFakeFriends(FakeFriendStatus status) const {
  OrderedMap<std::string, Ref<IFriendData>> found;
  for (const auto& [id, friendly] : FakeFriendSaveDatas) {
    if (friendly->Status == status) found[friendly->UniqueID] = Ref<FakeFriendData>(friendly);
  }
  return found;
}

void FriendsDataLocal::AddPresent(const IFriendData& friendly) {
  const std::string& id = friendly.UniqueID;
  PresentList.Set(id, {.senderId = id,
                       .senderNickname = friendly.Name,
                       .senderProfileImg = friendly.ProfileImg,
                       .sendTime = AppUtils::GetGameTime().Ticks(),
                       .expiredTime = AppUtils::GetFlooredGameTime_Day().AddDays(1).Ticks()});
}

int FriendsDataLocal::GetPresentCount() const {
  int count = 0;
  for (const auto& [sender, present] : PresentList) {
    if (present.requestKey.empty()) {
      const auto* friendly = FakeFriendSaveDatas.Find(sender);
      count += friendly && (*friendly)->Status == FakeFriendStatus::Friend &&
               (*friendly)->CheckCanInteractionFriend(FriendInteractions::Receive);
    } else {
      const auto* friendly = MyList.Find(sender);
      count += friendly && (*friendly)->CheckInteraction(FriendInteractions::Receive, 1);
    }
  }
  return count;
}

bool FriendsDataLocal::CanGive(const IFriendData& friendly) const {
  return friendly.CheckCanInteractionFriend(FriendInteractions::Give) &&
         CheckInteraction(friendly.UniqueID, std::string(FriendInteractions::Give));
}

bool FriendsDataLocal::CanReceive(const IFriendData& friendly) const {
  return friendly.CheckCanInteractionFriend(FriendInteractions::Receive) && GetPresent(friendly.UniqueID) &&
         CheckInteraction(friendly.UniqueID, std::string(FriendInteractions::Receive));
}

void FriendsDataLocal::TakePresent(IFriendData& friendly) {
  friendly.AddInteraction(FriendInteractions::Receive, true);
  PresentList.Remove(friendly.UniqueID);
}

bool FriendsDataLocal::BeginTaking(const std::string& sender, const std::vector<std::string>& inbox) {
  const FriendsPresent* const present = GetPresent(sender);
  if (!present) return false;
  FriendsPresent asked = *present;
  asked.isBeingTaken = Vestra::Contains(inbox, asked.requestKey);
  if (asked.isBeingTaken) {
    PresentList.Set(sender, asked);
  } else {
    PresentList.Remove(sender);
  }
  return asked.isBeingTaken;
}

std::vector<FriendsPresent> FriendsDataLocal::PresentsBeingTaken() const {
  std::vector<FriendsPresent> asked;
  for (const auto& [sender, present] : PresentList) {
    if (present.isBeingTaken) asked.push_back(present);
  }
  return asked;
}

void FriendsDataLocal::TryTutorial(int value) {
  if (CurrentTutorialIndex.Get() < value) CurrentTutorialIndex.Set(value);
}

void FriendsDataLocal::AddInteraction(const std::string& uid, const std::string& key) {
  std::vector<std::string> old;
  for (const auto& [id, data] : InteractionDatas) {
    if (data->CheckCanRemove(key)) old.push_back(id);
  }
  for (const std::string& id : old) InteractionDatas.erase(id);
  InteractionDatas[uid]->AddInteraction(key);
  Debug::LogFormat("[Friend_log] AddInteraction FriendDataLocal: {} _ {}", uid, key);
}

bool FriendsDataLocal::CheckInteraction(const std::string& uid, const std::string& key) const {
  const auto data = Find(InteractionDatas, uid);
  if (!data) return true;
  const int days = FriendInteractions::DaysSince(data->GetInteraction(key));
  Debug::LogFormat("[Friend_log] CheckInteraction FriendDataLocal: {} _ {}", uid, days);
  return days >= 1;
}

}  // namespace Vestra
