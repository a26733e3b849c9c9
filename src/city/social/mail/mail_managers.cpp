#include "city/social/mail/mail_managers.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/progress/events_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/social_requests.h"
#include "city/net/vorsk_messenger.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;
using Pushed = VorskMessenger::MessageType;

namespace {

VorskMessenger& PushChannel() { return *NetworkController::Instance->VorskMessenger; }
Ptr<Friend> KnownPlayer(int id) { return TheSocial().GetFriendById(id); }

// An entry may be a bare id, which is as old as can be.
std::map<int, std::int64_t> GetFriendsIdsAndTimestamps(const JsonObject& data, std::string_view key) {
  std::map<int, std::int64_t> times;
  for (const JsonValue& entry : data.GetArray(key).value_or(JsonArray())) {
    const bool isBare = entry.Kind() != JsonKind::Object;
    const int id = isBare ? entry.ToInt() : entry.AsObject().GetNonNullInt("playerId");
    if (KnownPlayer(id)) times[id] = isBare ? 0 : entry.AsObject()["time"].ToLong();
  }
  return times;
}

// Those whose status is that of being done with are left out.
std::vector<Notification> ReadStored(const JsonValue& records, std::string_view friendKey, int doneStatus) {
  std::vector<Notification> open;
  if (records.Kind() != JsonKind::Object) return open;
  for (const auto& [id, record] : records.AsObject()) {
    if (record.AsObject().GetInt("status", 0) != doneStatus)
      open.push_back(Notification::Stored(JsonValue(id).ToInt(), record.AsObject(), friendKey));
  }
  return open;
}

auto MissingFrom(const std::vector<Notification>& fresh) {
  return [&fresh](const IMailMessage& listed) {
    return std::ranges::count(fresh, listed.Id, &Notification::RequestId) == 0;
  };
}

bool IsPartyRunning(int eventId) {
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(eventId);
  const Ptr<Entity> club = party ? OwnCity().GetEntityByEntityId(party->EntityId) : nullptr;
  return club && !club->IsIn(EntityStateType::Waiting);
}

}  // namespace

// --- The managers

void RequestMessagesManager::Watch(IRequestMessage& message) {
  message.OnAccepted.Add(this, [this, request = Ref(message)] { OnRequestAccepted(*request); });
}

void GiftMessagesManager::Watch(IGiftMessage& message) {
  message.State.Changes().Subscribe(this, [this, gift = Ref(message)] { OnGiftStateChanged(*gift); });
}

int WaitingMailCount() {
  const ProfileController& player = TheProfile();
  const auto canReceive = [](const Ptr<IGiftMessage>& gift) {
    return gift->State.Get() == GiftMessageState::CanReceive;
  };
  return player.RequestMessagesManager->MessagesCount() +
         static_cast<int>(std::ranges::count_if(player.GiftMessagesManager->Messages(), canReceive));
}

void OnMailChanged(Counted& owner, Vestra::Callback<> handler) {
  const ProfileController& player = TheProfile();
  const auto tell = [handler] { handler(); };
  player.RequestMessagesManager->OnNewMessage.Add(owner, tell);
  player.RequestMessagesManager->OnMessageRemoved.Add(owner, tell);
  player.GiftMessagesManager->OnNewMessage.Add(owner, tell);
  player.GiftMessagesManager->OnMessageRemoved.Add(owner, tell);
  player.GiftMessagesManager->OnGiftStateChanged.Add(owner, tell);
}

// --- GiftSource

void GiftSource::AddGift(IGiftMessage& gift) {
  if (gift.IsOver() || Gifts.Contains(gift.Id)) return;
  gift.State.Changes().Subscribe(
      this, [this] { Gifts.RemoveIf([](const IGiftMessage& one) { return one.IsOver(); }); });
  Gifts.Add(gift);
}

void GiftSource::OnFriendLeft(Vestra::Callback<int> handler) {
  TheSocial().OnFriendStatusChanged.Add(this, [handler](Friend& other, FriendStatus, FriendStatus status) {
    if (status == FriendStatus::Removed) handler(other.PlayerId);
  });
}

// --- CommunityGiftManager

Ptr<Vestra::RequestResult<>> CommunityGiftManager::Init() {
  const auto result = New<Vestra::RequestResult<>>();
  const auto take = [this, result](const std::vector<NetworkRequests::CommunityGift>& waiting) {
    for (const auto& gift : waiting) AddGift(*New<CommunityGiftMessage>(gift));
    result->OnResult();
  };
  NetworkController::Instance->SendRequest(NetworkRequests::GetEncouragementsRequest({this, take}), true,
                                           true);
  TheLoader().SetTag("sgd1");
  return result;
}

void CommunityGiftManager::UseCode(std::string_view code) {
  NetworkController::Instance->SendRequest(
      NetworkRequests::UseCodeRequest(code, true, {this, [this](const NetworkRequests::CommunityGift& gift) {
                                                     AddGift(*New<CommunityGiftMessage>(gift));
                                                   }}));
}

// --- WakeUpData

void WakeUpData::Init(const JsonObject& profile) {
  const JsonObject wakeUp = profile.GetObject("wake_up").value_or(JsonObject());
  for (const auto& [id, time] : GetFriendsIdsAndTimestamps(wakeUp, "not_awakened_friends"))
    playersRequestedWakeUp.insert(id);
  for (const auto& [id, time] : GetFriendsIdsAndTimestamps(wakeUp, "awakened_friends"))
    AddGift(*New<WakeUpGiftMessage>(id, time, true));
  if (wakeUp.GetBool("wake_up", false)) AddOwnGift(wakeUp);

  OnFriendLeft(
      {this, [this](int id) { Gifts.RemoveIf([id](const IGiftMessage& gift) { return gift.Id == id; }); }});
  PushChannel().Subscribe(Pushed::wake_up, this, [this](const JsonObject& message) {
    OnReturned(message.GetNonNullInt("friend_id"), message["time"].ToLong());
  });
  PushChannel().OnUpdateData.Add(this, [this] {
    CityServer().GetWakeUpState({this, [this](const JsonObject& state) {
                                   for (const auto& [id, time] :
                                        GetFriendsIdsAndTimestamps(state, "awakened_friends"))
                                     OnReturned(id, time);
                                 }});
  });
}

// One of those who have called him stands for all.
void WakeUpData::AddOwnGift(const JsonObject& wakeUp) {
  const auto callers = GetFriendsIdsAndTimestamps(wakeUp, "wake_up_friends");
  if (callers.empty()) return;
  const auto [id, time] = *std::next(callers.begin(), RandomInt(0, static_cast<int>(callers.size())));
  AddGift(*New<WakeUpGiftMessage>(id, time, false));
}

void WakeUpData::OnReturned(int playerId, std::int64_t time) {
  if (Gifts.Contains(playerId)) return;
  AddGift(*New<WakeUpGiftMessage>(playerId, time, true));
  if (const Ptr<Friend> returned = KnownPlayer(playerId); returned && Gifts.Contains(playerId))
    returned->Awoke();
}

void WakeUpData::WakeUp(int playerId) {
  playersRequestedWakeUp.insert(playerId);
  NetworkController::Instance->SendRequest(NetworkRequests::WakeUpRequestRequest({playerId}));
}

// --- RequestsManager

void RequestsManager::Init(const JsonObject& profile) {
  const auto forget = [this](const IMailMessage& message) { removed.insert(message.Id); };
  Gifts.OnMessageRemoved.Add(this, forget);
  Requests.OnMessageRemoved.Add(this, forget);
  Take(profile);
  for (const JsonValue& id : profile.GetArray("requestedPlayers").value_or(JsonArray()))
    AskedFriends.insert(id.ToInt());
  askedOn_ = DateTime::UtcNow().Date();

  OnFriendLeft({this, [this](int id) {
                  const auto isHis = [id](const IMailMessage& message) { return message.PlayerId == id; };
                  Requests.RemoveIf(isHis);
                  Gifts.RemoveIf(isHis);
                }});
  TheEvents().OnLootEvent.Add(this, &RequestsManager::OnLootEvent);
  PushChannel().Subscribe(Pushed::create, this,
                          [this](const JsonObject& message) { AddRequest(Notification::Pushed(message)); });
  PushChannel().Subscribe(Pushed::accept, this,
                          [this](const JsonObject& message) { AddAnswer(Notification::Pushed(message)); });
  PushChannel().OnUpdateData.Add(this, [this] { CityServer().GetRequests({this, &RequestsManager::Take}); });
}

void RequestsManager::Take(const JsonObject& lists) {
  constexpr int accepted = 1, received = 2;
  const std::vector<Notification> requests = ReadStored(lists["requests"], "game_player_id", accepted);
  Requests.RemoveIf(MissingFrom(requests));
  for (const Notification& about : requests) AddRequest(about);

  std::vector<Notification> answers = ReadStored(lists["requestsAccepted"], "game_friend_id", received);
  std::erase_if(answers, [&](const Notification& about) {
    const bool isOver = removed.contains(about.RequestId) || GiftNotification::HasExpired(about);
    if (about.IsItem || isOver || IsPartyRunning(about.ItemId)) return false;
    NetworkController::Instance->SendRequest(
        NetworkRequests::ResolveRequestRequest::Expire({about.RequestId}));
    return true;
  });
  Gifts.RemoveIf(MissingFrom(answers));
  for (const Notification& about : answers) AddAnswer(about);
}

bool RequestsManager::IsWelcome(const Notification& about) const {
  return !removed.contains(about.RequestId) && KnownPlayer(about.PlayerId);
}

void RequestsManager::AddRequest(const Notification& about) {
  if (!IsWelcome(about) || Requests.Contains(about.RequestId)) return;
  const auto request = New<RequestNotification>(about);
  request->OnAccepted.Add(
      this, [this] { Requests.RemoveIf([](const RequestNotification& one) { return one.Accepted; }); });
  Requests.Add(*request);
}

void RequestsManager::AddAnswer(const Notification& about) {
  if (IsWelcome(about) && !Gifts.Contains(about.RequestId)) AddGift(*New<GiftNotification>(about));
}

// The server's days begin at midnight in Greenwich.
const std::set<int>& RequestsManager::AskedToday() {
  const DateTime today = DateTime::UtcNow().Date();
  if (std::exchange(askedOn_, today) != today) AskedFriends.clear();
  return AskedFriends;
}

void RequestsManager::SendRequests(const std::vector<Ptr<Friend>>& friends, int itemId, bool isItem) {
  std::vector<int> ids;
  for (const Ptr<Friend>& asked : friends) ids.push_back(asked->PlayerId);
  AskedToday();
  AskedFriends.insert(ids.begin(), ids.end());
  NetworkController::Instance->SendRequest(NetworkRequests::SendRequestRequest(ids, itemId, isItem));
}

// Those who wanted to come to this party are too late.
void RequestsManager::OnLootEvent(int eventId) {
  std::vector<int> late;
  Gifts.RemoveIf([&](const IGiftMessage& gift) {
    const Notification& about = static_cast<const GiftNotification&>(gift).About;
    if (about.IsItem || about.ItemId != eventId) return false;
    late.push_back(gift.Id);
    return true;
  });
  NetworkController::Instance->SendRequest(NetworkRequests::ResolveRequestRequest::Expire(late));
}

}  // namespace Ostrel
