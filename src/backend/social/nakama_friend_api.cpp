#include "backend/social/nakama_friend_api.h"

#include <algorithm>

#include "backend/social/attempts.h"
#include "platform/data/json.h"

namespace Vestra {

using namespace platform;
using namespace internal;

DESCRIBE(NakamaFriendApi) { BASE(Component); }
DESCRIBE(NakamaFriendApi::VisitData) {
  FIELD(camp).Named("Level_Home");
  FIELD(tortoises).Named("_ownedMonsters");
}

namespace {

using Ids = NakamaFriendApi::Ids;
using Users = NakamaFriendApi::Users;

// Success has no common number: each function has one of these.
constexpr int done = 0, found = 1;

Task<RpcResponse<>> Call(std::string function, std::optional<std::string> question = {}) {
  return NakamaSessionApi::Instance->CallFunction(std::move(function), std::move(question));
}
Task<bool> Does(std::string function, std::optional<std::string> question = {}) {
  const auto answer = co_await Call(function, question);
  co_return answer.status_code == done;
}

std::string Profile(const std::string& userName, int profileImage, const std::string& avatarUrl) {
  return JsonObject{{"user_name", userName}, {"profile_image", profileImage}, {"avatar_url", avatarUrl}}
      .ToJson();
}

Task<> Add(Ids ids) {
  const auto connection = co_await Connected();
  co_await connection.client->AddFriends(connection.session, ids);
}
Task<> Delete(Ids ids, Ids usernames = {}) {
  const auto connection = co_await Connected();
  co_await connection.client->DeleteFriends(connection.session, ids, usernames);
}
Task<> Block(Ids ids, Ids usernames = {}) {
  const auto connection = co_await Connected();
  co_await connection.client->BlockFriends(connection.session, ids, usernames);
}
Task<> Forget(Ids notifications) {
  const auto connection = co_await Connected();
  co_await connection.client->DeleteNotifications(connection.session, notifications);
}

}  // namespace

NakamaFriendApi::Perhaps<std::string> NakamaFriendApi::CheckUserName(std::string userName) {
  using Checked = FriendPayload::CheckUserNameResponse;
  const std::string question = JsonObject{{"user_name", userName}}.ToJson();
  const Checked checked =
      co_await Attempt(AskFor<Checked>("check_user_name", question, found, ""), Checked());
  if (!checked.clean_word.empty()) co_return checked.clean_word;
  Debug::LogError("[CheckUserName] Failed to: missing cleanWord");
  co_return std::nullopt;
}

NakamaFriendApi::Perhaps<std::string> NakamaFriendApi::CreateProfile(std::string userName, int profileImage,
                                                                     std::string avatarUrl) {
  using Created = FriendPayload::UpdateInfoResponse;
  const Created created =
      co_await Attempt(AskFor<Created>("create_profile", Profile(userName, profileImage, avatarUrl), done,
                                       "create_profile returned error: "),
                       Created());
  if (!created.tag.empty()) co_return created.tag;
  Debug::LogError("[CreateProfileFail][Friends] Failed to create_profile: missing tag");
  co_return std::nullopt;
}

Task<bool> NakamaFriendApi::UpdateInfo(std::string userName, int profileImage, std::string avatarUrl) {
  return Attempt(Does("update_account", Profile(userName, profileImage, avatarUrl)), false);
}

Task<FriendPayload::Metadata> NakamaFriendApi::GetMetadata() {
  const Response answer = co_await Call("get_metadata");
  co_return answer.PayloadAs<FriendPayload::Metadata>();
}

Task<bool> NakamaFriendApi::UpdateStats(FriendPayload::Stats stats) {
  constexpr auto update = [](std::string question) -> Task<bool> {
    co_await Call("update_user_stats", question);  // whatever it answers
    co_return true;
  };
  return Attempt(update(ToJson(stats)), false, "[Nakama] update stats failed: ");
}

Task<bool> NakamaFriendApi::ClaimSocialReward() {
  return Attempt(Does("claim_social_reward"), false, "[Nakama] claim social reward failed: ");
}

NakamaFriendApi::Perhaps<std::int64_t> NakamaFriendApi::SendSocialNetworkInvite() {
  try {
    const Response answer = co_await Call("send_social_network_invite");
    if (answer.status_code == done && answer.HasPayload()) {
      co_return answer.PayloadAs<FriendPayload::Invite>().timestamp;
    }
  } catch (const UnreadableAnswer&) {
    Debug::LogException();
  } catch (const std::exception&) {
    // The invitation went out all the same; only the backend has not counted it.
  }
  co_return std::nullopt;
}

NakamaFriendApi::Perhaps<std::vector<BackendFriend>> NakamaFriendApi::GetFriends() {
  constexpr int mostFriends = 100;  // requests count too, and whoever is not told is dropped from the save
  if (!co_await SignedIn()) co_return std::nullopt;
  try {
    const auto connection = co_await Connected();
    co_return co_await connection.client->ListFriends(connection.session, mostFriends);
  } catch (const BackendError& refusal) {
    NakamaSessionApi::Instance->TakeRefusal(refusal);
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("[Nakama] get friends failed: {}", error.what());
  }
  co_return std::nullopt;
}

Task<bool> NakamaFriendApi::AddFriend(std::string userId) {
  return Attempt(Done(Add({userId})), false, "[Nakama] add friend failed: ");
}
Task<bool> NakamaFriendApi::RemoveFriend(std::string userId) {
  return Attempt(Done(Delete({userId})), false, "[Nakama] remove friend failed: ");
}
Task<bool> NakamaFriendApi::BlockUser(std::string userId) {
  return Attempt(Done(Block({userId})), false, "[Nakama] block user failed: ");
}
Task<bool> NakamaFriendApi::UnblockUser(std::string userId) {
  return Attempt(Done(Delete({userId})), false, "[Nakama] unblock user failed: ");
}

Task<bool> NakamaFriendApi::AcceptInvitation(std::string id, std::string notificationId) {
  constexpr auto accept = [](std::string id, std::string notificationId) -> Task<bool> {
    co_await Add({id});
    if (!notificationId.empty()) co_await Forget({notificationId});
    co_return true;
  };
  return Attempt(accept(id, notificationId), false, "[Nakama] accept invitation failed: ");
}

Task<bool> NakamaFriendApi::DeclineInvitation(std::string tag, std::string notificationId, bool block) {
  constexpr auto decline = [](std::string tag, std::string notificationId, bool block) -> Task<bool> {
    co_await (block ? Block({}, {tag}) : Delete({}, {tag}));
    co_await Forget({notificationId});
    co_return true;
  };
  return Attempt(decline(tag, notificationId, block), false, "[Nakama] decline invitation failed: ");
}

NakamaFriendApi::Perhaps<Users> NakamaFriendApi::FindSuggestions(std::string searchInput) {
  constexpr auto find = [](std::string question) -> Perhaps<Users> {
    const Response answer = co_await Call("find_random_suggestions", question);
    if (answer.status_code != done) {
      Debug::LogErrorFormat("[Nakama] find suggestions returned code={}", answer.status_code);
      co_return std::nullopt;
    }
    Users models;
    if (answer.payload.Kind() != JsonKind::Object) co_return models;
    const JsonValue* const users = answer.payload.AsObject().Find("users");
    if (!users) co_return models;
    for (const auto& user : FromJson<std::vector<FriendPayload::User>>(users->ToJson())) {
      models.push_back(UserModel::FromNakamaUser(user));
    }
    co_return models;
  };
  return Attempt(find(JsonObject{{"search", searchInput}}.ToJson()), std::optional<Users>(),
                 "[Nakama] find suggestions failed: ");
}

Task<Ptr<UserModel>> NakamaFriendApi::FindUser(std::string tag) {
  constexpr auto find = [](std::string question) -> Task<Ptr<UserModel>> {
    const Response answer = co_await Call("find_user_by_tag", question);
    if (answer.status_code != done) co_return nullptr;
    const JsonValue first = answer.payload.AsObject()["user"].AsArray()[0];
    co_return UserModel::FromNakamaUser(FromJson<FriendPayload::User>(first.ToJson()));
  };
  return Attempt(find(JsonObject{{"tag", tag}}.ToJson()), Ptr<UserModel>(), "[Nakama] find user failed: ");
}

NakamaFriendApi::Perhaps<std::vector<BackendUser>> NakamaFriendApi::GetUsers(Ids ids) {
  constexpr auto get = [](Ids ids) -> Perhaps<std::vector<BackendUser>> {
    const auto connection = co_await Connected();
    co_return co_await connection.client->GetUsers(connection.session, ids);
  };
  return Attempt(get(ids), std::optional<std::vector<BackendUser>>(), "[Nakama] get user failed: ");
}

NakamaFriendApi::Perhaps<Users> NakamaFriendApi::CheckFriend(Users users) {
  constexpr auto check = [](Users users) -> Perhaps<Users> {
    const JsonArray ids;
    for (const auto& user : users) ids.Add(user->Id);
    const Response answer = co_await Call("friend_check", JsonObject{{"userIds", ids}}.ToJson());
    if (answer.status_code != found) co_return std::nullopt;
    const auto known = answer.PayloadAs<Ids>();
    std::erase_if(users, [&](const auto& user) { return std::ranges::count(known, user->Id) == 0; });
    co_return users;
  };
  return Attempt(check(std::move(users)), std::optional<Users>(), "[Nakama] check friend failed: ");
}

NakamaFriendApi::Perhaps<NakamaFriendApi::VisitData> NakamaFriendApi::VisitFriend(std::string userId) {
  constexpr auto visit = [](std::string question) -> Perhaps<VisitData> {
    const Response answer = co_await Call("friend_visit", question);
    if (answer.status_code != found) co_return std::nullopt;
    co_return answer.PayloadAs<VisitData>();
  };
  return Attempt(visit(JsonObject{{"userId", userId}}.ToJson()), std::optional<VisitData>(),
                 "[Nakama] visit friend failed: ");
}

NakamaFriendApi::Perhaps<BackendNotifications> NakamaFriendApi::GetNotifications(int limit,
                                                                                 std::string cursor) {
  constexpr auto list = [](int limit, std::string cursor) -> Perhaps<BackendNotifications> {
    const auto connection = co_await Connected();
    co_return co_await connection.client->ListNotifications(connection.session, limit, cursor);
  };
  if (!co_await SignedIn()) co_return std::nullopt;
  co_return co_await Attempt(list(limit, cursor), std::optional<BackendNotifications>(),
                             "[Nakama] get notifications failed: ");
}

Task<bool> NakamaFriendApi::ConsumeNotifications(Ids ids) {
  return Attempt(Done(Forget(ids)), false, "[Nakama] consume notification failed: ");
}
Task<bool> NakamaFriendApi::ConsumeGifts(Ids giftUids) {
  return Attempt(Done(Forget(giftUids)), false, "[Nakama] consume gifts failed: ");
}

Task<NakamaFriendApi::Response> NakamaFriendApi::SendGift(std::string toUserId, std::string giftId) {
  constexpr auto send = [](std::string question) -> Task<Response> {
    Debug::Log("[Friend_log] SendGift: " + question);
    const Response answer = co_await Call("send_gift", question);
    Debug::LogFormat("[Friend_log] SendGift deserializeObject: {}", ToJson(answer));
    co_return answer;
  };
  return Attempt(send(JsonObject{{"user_id", toUserId}, {"gift_id", giftId}}.ToJson()), Response{-1, {}},
                 "[Nakama] send gift failed: ");
}

}  // namespace Vestra
