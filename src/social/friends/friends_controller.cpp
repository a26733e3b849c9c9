/*
 * Joins the backend's friends, requests and presents with the scripted friends and hands them out
 * as lists by id. Each getter first asks whether its data is old, refreshes it if so, and then
 * builds a fresh map from the save, or from memory for recommendations. Presents are taken in two
 * steps: TakePresents marks them in the save and answers the backend, and BookPresents later
 * counts those that the backend no longer holds. Changes in the saved lists and statuses lead to
 * Count, which feeds the totals.
 */
#include "social/friends/friends_controller.h"

#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "platform/content/terms.h"
#include "platform/stream/timing.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/friends_data_local.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/static_tables.h"
#include "scene/game_time.h"
#include "scene/helpers/collections.h"
#include "social/common/guide_bubbles.h"
#include "social/friends/service/nakama_friend_service.h"
#include "telemetry/analytics/events/social_events.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

namespace {

using Friends = FriendsController::Friends;

Friends ById(const FriendsController::Told& friends) {
  Friends list;
  // Of two entries with the same id the later one stays.
  for (const auto& friendly : friends) list[friendly->UniqueID] = friendly;
  return list;
}

Friends CopyOf(const FriendsDataLocal::Friends& saved) {
  // A map of its own, so the filters below can erase from it without touching the saved list.
  Friends list;
  for (const auto& [id, friendly] : saved) list[id] = Ptr<FriendData>(friendly);
  return list;
}

// Without the player himself, and without those who have never played.
void KeepPlayers(Friends& list) {
  list.erase(UidController::Instance->Id);
  // Walks over a copy, because erasing from the map being walked would break the loop.
  for (const auto& [id, friendly] : Friends(list)) {
    if (friendly->Level == 0) list.erase(id);
  }
}

void RemoveAll(Friends& list, const FriendsDataLocal::Friends& others) {
  for (const auto& [id, friendly] : others) list.erase(id);
}

FriendsPresent PresentOf(const GiftRequestModel& gift) {
  // A gift may come without its sender's profile; then the name is empty and the picture 0.
  return {.requestKey = gift.RequestKey,
          .senderId = gift.SenderID,
          .senderNickname = gift.From ? gift.From->Name : "",
          .senderProfileImg = gift.From ? gift.From->ProfileImage : 0,
          .sendTime = gift.RegDate.Ticks(),
          .expiredTime = gift.ExpireDate.Ticks()};
}

}  // namespace

void FriendsController::OnMade() {
  Instance = *this;
  const auto read = [](std::string_view key, int& value) {
    // Without a row the value keeps what it had before.
    if (const auto row = GDEDataManager::Get<GDEGame_BaseData>(key)) value = row->Var_1;
  };
  read("Friends_MaxFriendCount", MaxFriendCount);
  read("Friends_MaxFriendRequestCount", MaxFriendRequestCount);
  read("SetNickname_ChangeCost", NicknameChangeCost);

  GetTotalObservable().Subscribe(this, &FriendsController::Count);
  // Saved copies keep the picture they were made with, so a changed script has to be carried over
  // to them.
  for (const auto& script : _fakeFriendsList->FakeFriendDatas)
    Saved().SetFakeFriendImage(script->UniqueID, script->ProfileImg);
  TranslateFakes();
  Terms::LanguageChanged().Add(this, &FriendsController::TranslateFakes);
  if (Saved().CurrentTutorialIndex.Get() > FriendsTutorial::FriendsControllerBtn)
    GetMyPresentList().OwnedBy(this);
}

void FriendsController::TranslateFakes() {
  for (const auto& script : _fakeFriendsList->FakeFriendDatas) script->TranslateName();
  // The copies in the save have names of their own and do not follow the scripts.
  for (const auto& [id, friendly] : Saved().FakeFriendSaveDatas) friendly->TranslateName();
}

FriendsDataLocal& FriendsController::Saved() const { return *_userData->FriendsData; }

// --- Counts

int FriendsController::RemainFriendsCount() const {
  // The list can be longer than the limit: 22 friends with room for 20 leave 0, not -2. Scripted
  // friends take no place.
  return std::max(0, MaxFriendCount - static_cast<int>(Saved().MyList.Size()));
}

int FriendsController::FakeCount(FakeFriendStatus status) const {
  return static_cast<int>(Saved().GetFakeFriends(status).size());
}

std::string FriendsController::CountText() const {
  const int scripted = FakeCount(FakeFriendStatus::Friend),
            all = static_cast<int>(Saved().MyList.Size()) + scripted;
  // With a limit of 20, 18 real and 2 scripted friends show (20/20). One more real friend makes
  // 21, and the limit grows by the scripted ones to (21/22).
  return Format("({}/{})", all, all > MaxFriendCount ? MaxFriendCount + scripted : MaxFriendCount);
}

// A request that was refused counts no longer either.
SignalStream FriendsController::GetTotalObservable() const {
  // Count works from these sources. A new one there needs its stream here, or the totals go stale.
  return Merge(Saved().ReceivedList.SizeChanges(true).Signal(),
               Saved().PresentList.SizeChanges(true).Signal(), Saved().MyList.SizeChanges(true).Signal(),
               FakeFriendsUpdate::Receive(FakeFriendStatus::Received),
               FakeFriendsUpdate::Receive(FakeFriendStatus::Friend),
               FakeFriendsUpdate::Receive(FakeFriendStatus::Reject))
      .GatherPerFrame();
}

void FriendsController::Count() {
  // Set before the total, which is built from it and so contains the requests too.
  requestCount_.Set(static_cast<int>(Saved().ReceivedList.Size()) + FakeCount(FakeFriendStatus::Received));
  totalCount_.Set(requestCount_.Get() + Saved().GetPresentCount());
}

// --- What the backend has told

double FriendsController::GetCoolTimeSec(FriendsViewType viewType) const {
  const DateTime fetched = viewType == FriendsViewType::MyFriends         ? ReloadCooltime_MyList
                           : viewType == FriendsViewType::Recommended     ? ReloadCooltime_Recommend
                           : viewType == FriendsViewType::RemoveMyFriends ? ReloadCooltime_Remove
                                                                          : ReloadCooltime_ReceivedList;
  // The time that has passed since the fetch, not the time still to wait.
  return (GetGameTime() - fetched).TotalSeconds();
}

// Who asks meanwhile gets the saved lists.
Task<> FriendsController::RefreshFriends() {
  ReloadCooltime_Remove = ReloadCooltime_ReceivedList = GetGameTime();
  // After a failure the saved lists stay as they were. The times set above stay too, so the next
  // attempt waits for the cooldown.
  if (!co_await TheFriendService().UpdateFriends()) co_return;
  const FriendsBook& book = TheFriendService().Book();
  SetMyList(UserModelExtension::ConvertData(book.GetList()));
  SetReceivedList(UserModelExtension::ConvertData(book.PendingReceivedList()));
  SetRequestList(UserModelExtension::ConvertData(book.PendingRequestList()));
}

void FriendsController::SetMyList(const Told& friends) {
  // A reference into the save: the flag set below makes sure that the event is logged once.
  int& wasFull = Saved().AppEventData.FullOfFriendsType;
  if (std::ssize(friends) >= MaxFriendCount && wasFull == 0) {
    wasFull = 1;
    AnalyticsController::LogEvent_FRIENDS_FIRST_20_PEOPLE();
  }
  ReloadCooltime_MyList = GetGameTime();
  Saved().SetMyList(friends);
}

void FriendsController::SetReceivedList(const Told& friends) {
  ReloadCooltime_ReceivedList = GetGameTime();
  Saved().SetReceivedList(friends);
}

void FriendsController::SetRequestList(const Told& friends) { Saved().SetRequestList(friends); }

void FriendsController::SetRecommendList(const Told& friends) {
  ReloadCooltime_Recommend = GetGameTime();
  // Kept in memory, unlike the three lists above, which go into the save.
  recommendList = ById(friends);
}

// --- The lists

void FriendsController::AddFakes(Friends& list, FakeFriendStatus status) const {
  Friends scripted;
  for (const auto& [id, friendly] : Saved().GetFakeFriends(status)) scripted[id] = *friendly;
  AppCommonUtils::Merge(list, {scripted});
}

Task<Friends> FriendsController::GetMyList() {
  // Goes by the time that RefreshFriends sets before it asks, not by the one from SetMyList.
  if (GetCoolTimeSec(FriendsViewType::RemoveMyFriends) > reloadCooltimeSec) co_await RefreshFriends();
  Friends list = CopyOf(Saved().MyList);
  AddFakes(list, FakeFriendStatus::Friend);
  list.erase(UidController::Instance->Id);
  co_return list;
}

Task<Friends> FriendsController::GetMyPresentList() {
  // Needed even when the presents are fresh, and below it tells friends from former friends.
  const Friends friends = co_await GetMyList();
  // A new day makes the list old even if the seconds have not run out.
  const bool isOld = (GetGameTime() - ReloadCooltime_PresentList).TotalSeconds() > reloadCooltimeSec ||
                     AppUtils::GetFlooredDiffDays(ReloadCooltime_PresentList) >= 1;
  if (!isOld) co_return friends;

  // Set before the first wait, so a second call meanwhile returns at the check above and does not
  // fetch twice.
  ReloadCooltime_PresentList = GetGameTime();
  // Settles the presents already being taken before SetPresentList brings in the new ones.
  co_await BookPresents();
  const auto requests = co_await TheFriendService().GetRequestsList();
  if (!requests) co_return friends;
  std::vector<FriendsPresent> presents;
  Senders formerFriends;
  for (const auto& request : *requests) {
    // The answer can hold requests of other kinds, which are skipped.
    const auto* gift = dynamic_cast<const GiftRequestModel*>(request.Get());
    if (!gift) continue;
    FriendsPresent& present = presents.emplace_back(PresentOf(*gift));
    if (friends.contains(gift->SenderID)) continue;
    // Who has parted since has no row in which they could be taken. Each of his presents counts for itself.
    const auto former = New<FriendData>();
    // Presents are looked up by sender id, so the row and the present must both carry the request
    // key. Two gifts with the keys a and b become two senders, a and b.
    former->UniqueID = present.senderId = present.requestKey;
    formerFriends.push_back(former);
  }
  // Must come before TakePresents, which looks up each sender's present in the save.
  Saved().SetPresentList(presents);
  if (!formerFriends.empty() && co_await TakePresents(formerFriends)) co_await BookPresents();
  co_return friends;
}

// --- Their presents

Task<std::optional<FriendsController::Senders>> FriendsController::TakePresents(Senders from) {
  std::vector<std::string> keys;
  // Each sender must have a saved present, as the result is used unchecked.
  for (const auto& sender : from) keys.push_back(Saved().GetPresent(sender->UniqueID)->requestKey);
  const auto waiting = co_await TheFriendService().StillWaiting(keys);
  if (!waiting) co_return std::nullopt;
  // Whoever cannot begin is dropped, so the caller gets back just those whose presents are now
  // being taken.
  std::erase_if(from, [&](const auto& sender) { return !Saved().BeginTaking(sender->UniqueID, *waiting); });
  // Saved before the backend is answered: if the game ends in between, the mark is still there and
  // BookPresents can finish the count.
  if (!from.empty()) SaveEverywhere();
  // Without an answer it is open whether they were taken, so nothing is counted here and the marks
  // are left for BookPresents.
  if (!co_await TheFriendService().RespondGiftRequest(*waiting)) co_return std::nullopt;
  co_return from;
}

void FriendsController::CountPresents(int count, const Vector3& shownAt) {
  // The count and the event points rise together and are then saved at once.
  Saved().CurrentPresentCount.Set(Saved().CurrentPresentCount.Get() + count);
  LobbyEventController::Instance->AddCurrentFriendEventPoint(count, shownAt);
  SaveEverywhere();
}

// The game may have ended, or lost its connection, before it heard that they are his.
Task<> FriendsController::BookPresents() {
  // The list is taken before the wait, and the loop below works through this same one.
  const std::vector<FriendsPresent> asked = Saved().PresentsBeingTaken();
  std::vector<std::string> keys;
  for (const FriendsPresent& present : asked) keys.push_back(present.requestKey);
  const auto waiting = co_await TheFriendService().StillWaiting(keys);
  // Without an answer nothing is decided, and the same presents are asked about next time.
  if (!waiting) co_return;
  int taken = 0;
  for (const FriendsPresent& present : asked) {
    // What the backend still holds has not been taken. Of three asked with one still waiting, two
    // are removed and counted.
    if (Contains(*waiting, present.requestKey)) continue;
    Saved().PresentList.Remove(present.senderId);
    // Former friends are listed under a request key and are not found here, so their presents add
    // to the total but to nobody's familiarity.
    if (const auto* sender = Saved().MyList.Find(present.senderId))
      (*sender)->AddInteractionCount(FriendInteractions::Receive, 1);
    ++taken;
  }
  if (taken > 0) CountPresents(taken, {});
}

Task<Friends> FriendsController::GetRequests(FakeFriendStatus direction) {
  if (GetCoolTimeSec(FriendsViewType::Received) > reloadCooltimeSec) co_await RefreshFriends();
  Friends list = CopyOf(direction == FakeFriendStatus::Received ? Saved().ReceivedList : Saved().RequestList);
  AddFakes(list, direction);
  // A request from somebody who is a friend by now is not shown.
  RemoveAll(list, Saved().MyList);
  KeepPlayers(list);
  co_return list;
}

Task<Friends> FriendsController::GetRecommendedList(std::string searchInput) {
  const Ref<NakamaFriendService> service = NakamaFriendService::Instance;
  Friends list;
  // Stays true when no request was needed. After a failed one the filter at the end is left out.
  bool isAnswered = true;
  if (!searchInput.empty()) {
    const auto found = co_await service->GetRecommendedFriendsListAsync(searchInput);
    // A search without a result ends here, so scripted friends are not offered in its place.
    if (!found || found->empty()) co_return list;
    list = ById(UserModelExtension::ConvertData(*found));
  } else {
    if (GetCoolTimeSec(FriendsViewType::Recommended) > reloadCooltimeSec_Recommend) {
      // Set before the wait, so a failed request also has to sit out the cooldown. Success sets it
      // again.
      ReloadCooltime_Recommend = GetGameTime();
      const auto found = co_await service->GetRecommendedFriendsListAsync("");
      isAnswered = found.has_value();
      if (found) SetRecommendList(UserModelExtension::ConvertData(*found));
    }
    list = recommendList;
  }
  AddFakes(list, FakeFriendStatus::Recommended);
  if (isAnswered) KeepStrangers(list);
  co_return list;
}

void FriendsController::KeepStrangers(Friends& list) const {
  // Seven entries lose two: the sixth is erased until five are left. Its key is copied first,
  // since erasing destroys the entry that holds it.
  constexpr int most = 5;
  // People already known go before the list is cut, or they would use up places meant for
  // strangers.
  for (const auto* known : {&Saved().MyList, &Saved().RequestList, &Saved().ReceivedList})
    RemoveAll(list, *known);
  KeepPlayers(list);
  while (list.size() > most) list.erase(std::string((list.begin() + most)->first));
}

// --- Scripted friends

void FriendsController::Init_Fake() {
  // Comes first, so that those who turn up now are already in the save for the loop.
  _fakeFriendsList->StartAppear();
  for (const auto& [id, friendly] : Saved().FakeFriendSaveDatas) {
    // Presents come before the change below: somebody whose request is accepted in this round is
    // not a friend yet and sends nothing until the next one.
    if (friendly->Status == FakeFriendStatus::Friend && friendly->CheckCanSendGift()) friendly->TrySendGift();
    // These are in the save already, so setting the status adds no entry to the map during the
    // loop.
    if (friendly->Status == FakeFriendStatus::Request)
      friendly->SetFakeFriendStatus(FakeFriendStatus::Friend);
  }
}

}  // namespace Vestra
