#include "city/social/friend.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_managers.h"
#include "core/text/html.h"
#include "core/time/time_manager.h"
#include "platform/draw/text/tags.h"

namespace Ostrel {

using namespace platform;
using NetworkRequests::FriendRequestAnswer;

namespace {

constexpr TimeSpan staysActiveFor = TimeSpan::Days(5);

std::optional<DateTime> TimeIn(const JsonObject& record, std::string_view key) {
  const JsonValue* seconds = record.Find(key);
  if (!seconds || seconds->IsNull()) return {};
  return Vestra::TheTime().ServerTimestampToClientTime(seconds->ToLong());
}

std::string ShownName(std::string_view written) {
  const std::string name = AsTyped(Vestra::HtmlDecode(written));
  return Localization::IsChinaDevice ? TheDataBase().ChinaStopList->GetClearString(name) : name;
}

int DaysSinceHelp(const Friend& helper) {
  return static_cast<int>((DateTime::Now() - helper.LastIncomingHelp.value_or(DateTime())).TotalDays());
}

void ReportInvalidState(const FriendRequestAnswer& answer) {
  Vestra::Report::Error("Invalid state of a friend request: " + ToText(answer.state));
}

}  // namespace

Friend::Friend(const JsonObject& record, FriendStatus status)
    : PlayerId(record["player_id"].ToInt()),
      Social(record.GetText("source") == "0" ? Socials::Facebook : Socials::Default),
      SocialIDs(GetNetwork(record)),
      Experience(record["experience"].ToInt()),
      Level(record["level"].ToInt()),
      MaxPopulation(record["maxPopulation"].ToInt()),
      LastActivity(TimeIn(record, "lastActivity").value_or(DateTime())),
      LastVisitDate(TimeIn(record, "lastVisitDate").value_or(DateTime())),
      status(status) {
  if (const JsonValue* gender = record.Find("gender"); gender && !gender->IsNull())
    Gender = record.GetText("gender", gender->ToJson());
  GenderId = Gender == "male" ? 1 : 2;

  if (record.Contains("bot")) {
    Type = FriendType::Bot;
    CityName = Localization::Loc("#BOT_CITY_NAME_MOBILE");
    PersonalName = Localization::Loc("#BOT_FIRST_NAME");
    Avatar = New<AssetSprite>(std::string(BOT_AVATAR_PATH));
  } else {
    CityName = record["city_name"].Kind() == JsonKind::Text ? ShownName(record.GetText("city_name")) : "";
    if (const JsonValue* name = record.Find("name"); name && !name->IsNull())
      PersonalName = ShownName(record.GetText("name"));
    Avatar = ParseAvatar(record, PlayerId);
  }

  if (status != FriendStatus::Friend) return;
  const auto assistance = record.GetObject("assistance");
  HelpEnergyLeft = assistance ? (*assistance)["left"].ToInt() : MAX_HELP_TIMES_PER_PLAYER;
  if (assistance) LastIncomingHelp = TimeIn(*assistance, "lastReceived");
}

Ptr<LoadableSprite> Friend::ParseAvatar(const JsonObject& record, int playerId) {
  const std::string kind = record.GetText("user_avatar", "facebook"), url = record.GetText("thumb_url");
  if (kind == "facebook" && url.empty())
    return New<AssetSprite>(std::string(ProfileController::MISSING_AVATAR_PATH));
  return ProfileController::MakeAvatar(kind, playerId, url);
}

std::map<Socials, std::string> Friend::GetNetwork(const JsonObject& record) {
  std::map<Socials, std::string> ids;
  for (const JsonValue& account : record.GetArray("network").value_or(JsonArray())) {
    const auto network = static_cast<Socials>(account.AsObject()["id"].ToInt());
    if (network >= Socials::Facebook && network <= Socials::GooglePlayGameServices)
      ids[network] = account.AsObject().GetText("social_id");
  }
  return ids;
}

// --- Help, and those who stay away

bool Friend::IsActive() const {
  return Type == FriendType::Bot || DateTime::Now() - LastActivity < staysActiveFor;
}

bool Friend::IsRecentActive() const {
  return LastIncomingHelp && DateTime::Now() - *LastIncomingHelp < staysActiveFor;
}

bool Friend::CanBeHelped() const {
  return status == FriendStatus::Friend && IsActive() && HelpEnergyLeft > 0;
}

bool Friend::CanWakeUp() const {
  const Ptr<WakeUpData> calls = ProfileController::Instance ? TheProfile().WakeUpData : nullptr;
  return !IsActive() && !(calls && calls->IsWakeUpRequested(PlayerId));
}

void Friend::WakeUp() {
  TheProfile().WakeUpData->WakeUp(PlayerId);
  OnCalled();
}

void Friend::Awoke() { LastActivity = DateTime::Now(); }

// --- Friendship

void Friend::SetStatus(FriendStatus next) { OnStatusChanged(std::exchange(status, next), next); }

Ptr<Friend::Answer> Friend::SendFriendRequest(bool byLink, bool bySearch) {
  if (!bySearch && status != FriendStatus::Recommended && status != FriendStatus::Other)
    return New<Answer>(FriendRequestAnswer());
  const auto result = New<Answer>();
  const auto take = [this, result, before = status](const FriendRequestAnswer& answer) {
    if (answer.state == FriendRequestAnswer::State::Accepted) return ReportInvalidState(answer);
    const FriendStatus refused = answer.reason ? before : FriendStatus::DeclinedFrom;
    SetStatus(answer.state == FriendRequestAnswer::State::Sent ? FriendStatus::RequestedTo : refused);
    result->OnResult(answer);
  };
  NetworkController::Instance->SendRequest(NetworkRequests::SendFriendRequestRequest(
      PlayerId, byLink || status == FriendStatus::Other, {this, take}));
  SetStatus(FriendStatus::SendRequestPending);
  return result;
}

Ptr<Friend::Answer> Friend::AcceptFriendRequest() {
  if (status != FriendStatus::RequestedFrom) return New<Answer>(FriendRequestAnswer());
  const auto result = New<Answer>();
  const auto take = [this, result](const FriendRequestAnswer& answer) {
    if (answer.state == FriendRequestAnswer::State::Sent) return ReportInvalidState(answer);
    if (answer.state == FriendRequestAnswer::State::Declined) {
      SetStatus(answer.reason ? FriendStatus::RequestedFrom : FriendStatus::IncomingRequestCancelled);
      return result->OnResult(answer);
    }
    SetStatus(FriendStatus::Friend);
    if (!answer.Left) return Vestra::Report::Error("An accepted friend request lacks \"left\"");
    HelpEnergyLeft = *answer.Left;
    result->OnResult(answer);
  };
  HelpEnergyLeft = MAX_HELP_TIMES_PER_PLAYER;
  NetworkController::Instance->SendRequest(
      NetworkRequests::SendFriendRequestRequest(PlayerId, false, {this, take}));
  SetStatus(FriendStatus::AcceptPending);
  return result;
}

void Friend::DeclineFriendRequest() {
  if (status != FriendStatus::RequestedFrom) return;
  CityServer().DeclineFriendRequest(PlayerId);
  SetStatus(FriendStatus::DeclinedTo);
}

void Friend::CancelFriendRequest() {
  CityServer().DeclineFriendRequest(PlayerId);
  SetStatus(FriendStatus::OutgoingRequestCancelled);
}

bool Friend::CanRemove() const {
  return Social == Socials::Default && Type == FriendType::Normal && status == FriendStatus::Friend;
}

void Friend::Remove() {
  CityServer().RemoveFriend(PlayerId);
  OnRemoved();
}

void Friend::Update(FriendStatus newStatus) {
  using enum FriendStatus;
  if (status == RequestedTo && newStatus == Friend) {
    SetStatus(Friend);
    HelpEnergyLeft = MAX_HELP_TIMES_PER_PLAYER;
  } else if (status == RequestedTo && newStatus == DeclinedFrom) {
    SetStatus(Removed);
  } else if (status == DeclinedTo && newStatus == RequestedFrom) {
    SetStatus(RequestedFrom);
  }
  const bool isClosed = status == DeclinedFrom || status == DeclinedTo || status == OutgoingRequestCancelled;
  if (isClosed || (status == IncomingRequestCancelled && newStatus == Other)) SetStatus(Other);
}

void Friend::Update(const Friend& updated) {
  PersonalName = updated.PersonalName;
  CityName = updated.CityName;
  Avatar = updated.Avatar;
  Experience = updated.Experience;
  Level = updated.Level;
  MaxPopulation = updated.MaxPopulation;
  LastVisitDate = updated.LastVisitDate;
  LastIncomingHelp = updated.LastIncomingHelp;
  LastActivity = std::max(LastActivity, updated.LastActivity);
  Update(updated.status);
}

// The bot, the active ones by their last help, those who can be woken, the rest; among equals the higher
// level.
int Friend::SortFunc(const Friend& first, const Friend& second) {
  const auto place = [](const Friend& one) {
    const int turn = one.IsActive() ? DaysSinceHelp(one) : !one.CanWakeUp();
    return std::tuple(one.Type != FriendType::Bot, !one.IsActive(), turn, -one.Level);
  };
  const auto order = place(first) <=> place(second);
  return (order > 0) - (order < 0);
}

}  // namespace Ostrel
