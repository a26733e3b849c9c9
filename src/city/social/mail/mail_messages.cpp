#include "city/social/mail/mail_messages.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/config/progress/events_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/states/timer_states.h"
#include "city/net/network_controller.h"
#include "city/net/requests/social_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "core/time/time_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

DateTime LocalTimeOf(std::int64_t serverTime) {
  return Vestra::TheTime().ServerTimestampToClientTime(serverTime);
}

Notification ReadNotification(int id, int playerId, const std::string& type, const JsonObject& adInfo,
                              const JsonObject& data) {
  const bool isItem = type == "request";
  return {id, playerId, isItem, adInfo.GetNonNullInt(isItem ? "itemId" : "eventId"),
          LocalTimeOf(data["createdAt"].ToLong())};
}

}  // namespace

void IGiftMessage::ExpireAfter(TimeSpan lifetime) {
  if (ReceiveDate + lifetime <= DateTime::Now()) return State.Set(GiftMessageState::Expired);
  timer = TheProfile().TimerManager->MakeTimer(ReceiveDate + lifetime);
  timer->OnTimer.Add(this, [this] { State.Set(GiftMessageState::Expired); });
}

// The answer keeps the gift: it is paid also when its sender leaves meanwhile.
void IGiftMessage::Receive() {
  if (State.Get() != GiftMessageState::CanReceive) return;
  if (timer) timer->Stop(false);
  Ask({ProfileController::Instance, [gift = Ptr(*this)](bool isGranted) {
         if (isGranted) gift->Grant();
         gift->State.Set(isGranted ? GiftMessageState::Received : GiftMessageState::Expired);
       }});
  State.Set(GiftMessageState::WaitingForResponse);
}

void IGiftMessage::Grant() { AwardController::Instance->GiveAwards(Resources()); }

// --- Between friends

Notification Notification::Stored(int id, const JsonObject& data, std::string_view friendKey) {
  return ReadNotification(id, data.GetNonNullInt(friendKey), data["type"].AsText(), data, data);
}

Notification Notification::Pushed(const JsonObject& data) {
  return ReadNotification(data.GetNonNullInt("request_id"), data.GetNonNullInt("friend_id"),
                          data["subtype"].AsText(), data["adInfo"].AsObject(), data);
}

Resources Notification::Item() const {
  return IsItem ? Resources{New<ItemResource>(ItemId, 1)} : Resources{};
}

std::string Notification::PartyKey(int eventId) {
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(eventId);
  std::string name = party ? party->LocalizationId : "PARTY";
  std::erase(name, '#');
  return name;
}

void RequestNotification::Accept() {
  if (std::exchange(Accepted, true)) return;
  NetworkController::Instance->SendRequest(NetworkRequests::ResolveRequestRequest::AcceptRequest(Id));
  OnAccepted();
}

std::string RequestNotification::Text() const {
  if (!About.IsItem) return Localization::Loc("#MOBILE_NEWS_" + Notification::PartyKey(About.ItemId));
  return Localization::LocEx("#NEWS_REQUEST", Format("#CONSUME_{}", About.ItemId));
}

GiftNotification::GiftNotification(const Notification& about)
    : IGiftMessage(MailMessageType::Gift, about.RequestId, about.PlayerId, about.ReceiveDate), About(about) {
  ExpireAfter(Lifetime);
}

std::string GiftNotification::Text() const {
  if (!About.IsItem)
    return Localization::Loc(Format("#MOBILE_NEWS_{}_RECEIVED", Notification::PartyKey(About.ItemId)));
  return Localization::LocEx("#MOBILE_NEWS_REQUEST_RECEIVED",
                             JsonObject{{"item", Format("#CONSUME_{}", About.ItemId)}});
}

void GiftNotification::Ask(Vestra::Callback<bool> answer) {
  NetworkController::Instance->SendRequest(NetworkRequests::ResolveRequestRequest::ReceiveGift(Id, answer));
}

void GiftNotification::Grant() {
  if (About.IsItem) return IGiftMessage::Grant();
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(About.ItemId);
  const Ptr<Entity> club = party ? OwnCity().GetEntityByEntityId(party->EntityId) : nullptr;
  auto* running = club && !club->Stored() ? club->StateAs<EventState>() : nullptr;
  if (running && running->FreePlacesCount() > 0) running->AddNewMember(About.PlayerId, false);
}

// --- For waking up

Resources WakeUpGiftMessage::Reward() {
  const Ptr<ActionData> action = TheDataBase().GetActionData(ACTION_ID_REWARD_FOR_WAING_UP);
  return action && action->Awards ? *action->Awards : Ostrel::Resources();
}

WakeUpGiftMessage::WakeUpGiftMessage(int playerId, std::int64_t serverTime, bool wakeUpByMe)
    : IGiftMessage(MailMessageType::WakeUpGift, wakeUpByMe ? playerId : OwnId, playerId,
                   LocalTimeOf(serverTime)),
      WakeUpByMe(wakeUpByMe) {
  ExpireAfter(TimeSpan::Days(5));
}

std::string WakeUpGiftMessage::Text() const {
  return Localization::Loc(WakeUpByMe ? "#FRIEND_RETURNED" : "#FRIEND_RETURNED_GIFT");
}

void WakeUpGiftMessage::Ask(Vestra::Callback<bool> answer) {
  NetworkController::Instance->SendRequest(WakeUpByMe
                                               ? NetworkRequests::GetWakeUpAwardRequest(*PlayerId, answer)
                                               : NetworkRequests::WakeUpRequest(answer));
}

// --- From the game

CommunityGiftMessage::CommunityGiftMessage(const NetworkRequests::CommunityGift& gift)
    : IGiftMessage(MailMessageType::CommunityGift, gift.Id, {}, gift.ReceiveDate),
      type_(gift.Origin.Type),
      awards_(gift.Origin.Resources) {}

std::string CommunityGiftMessage::Text() const {
  using NetworkRequests::CommunityGiftType;
  if (type_ == CommunityGiftType::Simple) return Localization::Loc("#PUSH_NOTIFICATIONS_GIFT");
  if (type_ == CommunityGiftType::Weekly) return Localization::Loc("#MOBILE_COMMUNITY_GIFT");
  static constexpr std::string_view occasions[] = {"SPRING",   "SUMMER",       "AUTUMN",      "WINTER",
                                                   "XMAS",     "ST_VALENTINE", "ST_PATRICK",  "EASTER",
                                                   "4TH_JULY", "HALLOWEEN",    "THANKSGIVING"};
  const int number = static_cast<int>(type_), place = number - static_cast<int>(CommunityGiftType::Spring);
  const bool isKnown = place >= 0 && place < std::ssize(occasions);
  return Localization::Loc(
      Format("#MOBILE_PRESENTS_{}", isKnown ? std::string(occasions[place]) : std::to_string(number)));
}

void CommunityGiftMessage::Ask(Vestra::Callback<bool> answer) {
  NetworkController::Instance->SendRequest(NetworkRequests::ResolveEncouragementsRequest(
      Id, {this, [answer, id = Id](const std::vector<int>& granted) {
             answer(std::ranges::count(granted, id) > 0);
           }}));
}

}  // namespace Ostrel
