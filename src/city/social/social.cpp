#include "city/social/social.h"

#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/social/friend.h"
#include "core/collections/sequences.h"
#include "platform/text/format.h"

namespace Ostrel {

using namespace platform;

namespace {

FriendStatus StatusOfSentRequest(std::string_view answer) {
  if (answer == "accepted") return FriendStatus::Friend;
  return answer == "declined" ? FriendStatus::DeclinedFrom : FriendStatus::RequestedTo;
}

}  // namespace

std::string ISocial::ToBaseString() const {
  return Format("{}:{}:{}", NameOf(Social()), Id().value_or(""), Name().value_or(""));
}

void SocialHelper::CreateFriends(FriendList& friends, const JsonObject& response) {
  for (const JsonValue& record : response.GetArray("friends").value_or(JsonArray()))
    friends.push_back(New<Friend>(record.AsObject(), FriendStatus::Friend));
}

Task<std::optional<FriendList>> DefaultSocial::GetFriends() {
  Completion<JsonObject> friends, others;
  const auto network = NetworkController::Instance;
  network->Request->GetFriends({this, [friends](const JsonObject& answer) mutable { friends.Set(answer); }});
  network->Request->GetRecommendedFriends(
      {this, [others](const JsonObject& answer) mutable { others.Set(answer); }});
  network->SendCurrentBatch();

  FriendList list;
  SocialHelper::CreateFriends(list, co_await friends);
  ParseRecommendedFriends(list, co_await others);
  co_return list;
}

void DefaultSocial::ParseRecommendedFriends(FriendList& list, const JsonObject& answer) {
  const JsonObject info = answer.GetObject("info").value_or(JsonObject());
  const auto append = [&](const std::string& id, FriendStatus status) {
    const auto record = info.GetObject(id);
    const auto idOf = [](const Ptr<Friend>& known) { return std::to_string(known->PlayerId); };
    if (record && !Vestra::Contains(list, id, idOf)) list.push_back(New<Friend>(*record, status));
  };
  const JsonObject requests = answer.GetObject("requests").value_or(JsonObject());
  const JsonObject outgoing = requests.GetObject("outgoing").value_or(JsonObject());
  for (const auto& [id, _] : requests.GetObject("incoming").value_or(JsonObject()))
    append(id, FriendStatus::RequestedFrom);
  for (const auto& [id, _] : outgoing) append(id, StatusOfSentRequest(outgoing.GetText(id)));
  for (const JsonValue& id : answer.GetArray("recommended").value_or(JsonArray()))
    append(std::to_string(id.ToInt()), FriendStatus::Recommended);
}

}  // namespace Ostrel
