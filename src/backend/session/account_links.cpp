#include "backend/session/nakama_session_api.h"
#include "city/profile/profile_controller.h"

// The player's account and those that he has on other platforms.
namespace Vestra {

using namespace platform;

namespace {

using LinkResult = NakamaSessionApi::LinkResult;

struct Linked {
  BackendClient::Platform platform;
  std::string BackendUser::* id;
  const char* unlinkFunction;
};
constexpr Linked facebook{BackendClient::Platform::Facebook, &BackendUser::facebookId, "unlink_facebook"};
constexpr Linked apple{BackendClient::Platform::Apple, &BackendUser::appleId, "unlink_apple"};
constexpr Linked google{BackendClient::Platform::Google, &BackendUser::googleId, "unlink_google"};

// Most functions around links answer 0 for success.
constexpr int done = 0;

Task<bool> SignedIn(Ptr<NakamaSessionApi> api) {
  if (api->IsAuthenticated()) co_return true;
  co_return co_await api->Authenticate();
}

Task<bool> CallPlain(Ptr<NakamaSessionApi> api, std::string function) {
  if (!co_await SignedIn(api)) co_return false;
  try {
    const auto answer = co_await api->CallFunction(function);
    co_return answer.status_code == done;
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return false;
}

Task<LinkResult> Link(Ptr<NakamaSessionApi> api, Linked linked, std::string userId, std::string token) {
  if (userId.empty()) co_return LinkResult::Unknown;
  if (!api->Account) co_return LinkResult::NotAuthenticated;
  const std::string before = (*api->Account).*linked.id;
  if (before == userId) co_return LinkResult::Success;
  if (!before.empty() && !co_await CallPlain(api, linked.unlinkFunction)) co_return LinkResult::Unknown;
  try {
    const auto connection = co_await api->Connected();
    co_await connection.client->Link(connection.session, linked.platform, token);
    co_return LinkResult::Success;
  } catch (const BackendError& refusal) {
    if (refusal.code == BackendError::AlreadyExists) co_return LinkResult::LinkInUse;
    Debug::LogException();
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return LinkResult::Unknown;
}

// Raises when it fails. The account is free then, and linked like any other.
Task<bool> Hijack(Ptr<NakamaSessionApi> api, Linked linked, std::string function, JsonObject payload,
                  std::string userId, std::string token) {
  const auto answer = co_await api->CallFunction(function, payload.ToJson());
  if (answer.status_code != done) co_return false;
  // It was taken from everybody, also from this player: what was known of him doesn't hold any more.
  if (api->Account && (*api->Account).*linked.id == userId) ((*api->Account).*linked.id).clear();
  co_return co_await Link(api, linked, userId, token) == LinkResult::Success;
}

Task<bool> HijackOrLog(Ptr<NakamaSessionApi> api, Linked linked, std::string function, std::string argument,
                       std::string value, std::string userId, std::string token) {
  if (!co_await SignedIn(api) || value.empty()) co_return false;
  try {
    co_return co_await Hijack(api, linked, function, {{argument, value}}, userId, token);
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return false;
}

}  // namespace

Task<LinkResult> NakamaSessionApi::LinkFacebook(std::string fbUserId, std::string fbToken) {
  return Link(*this, facebook, std::move(fbUserId), std::move(fbToken));
}
Task<LinkResult> NakamaSessionApi::LinkApple(std::string appleUserId, std::string appleToken) {
  return Link(*this, apple, std::move(appleUserId), std::move(appleToken));
}
Task<LinkResult> NakamaSessionApi::LinkGoogle(std::string googleUserId, std::string googleToken) {
  return Link(*this, google, std::move(googleUserId), std::move(googleToken));
}

Task<bool> NakamaSessionApi::UnlinkFacebook() { return CallPlain(*this, facebook.unlinkFunction); }
Task<bool> NakamaSessionApi::UnlinkApple() { return CallPlain(*this, apple.unlinkFunction); }
Task<bool> NakamaSessionApi::UnlinkGoogle() { return CallPlain(*this, google.unlinkFunction); }
Task<bool> NakamaSessionApi::UpdateSocialMap() { return CallPlain(*this, "update_social_map"); }

Task<bool> NakamaSessionApi::HijackFacebookLink(std::string fbUserId, std::string fbToken) {
  return HijackOrLog(*this, facebook, "hijack_facebook_link", "fb_token", fbToken, fbUserId, fbToken);
}
Task<bool> NakamaSessionApi::HijackAppleLink(std::string appleID, std::string appleToken) {
  return HijackOrLog(*this, apple, "hijack_apple_link", "apple_id", appleID, appleID, appleToken);
}

Task<bool> NakamaSessionApi::HijackGoogleLink(std::string googleID, std::string googleToken) {
  if (!co_await SignedIn(*this)) {
    Debug::LogError("[HijackGoogleLink] Authenticate failed.");
    co_return false;
  }
  if (googleID.empty()) co_return false;
  try {
    co_return co_await Hijack(*this, google, "hijack_google_link", {{"google_id", googleID}}, googleID,
                              googleToken);
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("[HijackGoogleLink] {}", error.what());
  }
  co_return false;
}

Task<bool> NakamaSessionApi::SetAsSecondaryDevice(std::optional<std::string> fbUserId,
                                                  std::optional<std::string> googleUserId,
                                                  std::optional<std::string> appleUserId,
                                                  std::optional<std::string> nakamaId) {
  if (!co_await SignedIn(*this)) co_return false;
  try {
    const JsonObject accounts{{"device_id", Ostrel::TheProfile().MergeUdid},
                              {"nakama_id", nakamaId},
                              {"fb_user_id", fbUserId},
                              {"google_user_id", googleUserId},
                              {"apple_user_id", appleUserId}};
    const NakamaResponse answer = co_await CallFunction("set_as_secondary_device", accounts.ToJson());
    co_return answer.status_code == done;
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return false;
}

Task<bool> NakamaSessionApi::SetRazezavirirId(std::string razezavirirId) {
  constexpr int kept = 1;
  if (!co_await SignedIn(*this) || razezavirirId.empty()) co_return false;
  try {
    const JsonObject payload{{"razezavirir_id", razezavirirId}};
    const NakamaResponse answer = co_await CallFunction("set_razezavirir_id", payload.ToJson());
    co_return answer.status_code == kept;
  } catch (const UnreadableAnswer&) {
    Debug::LogException();
  } catch (const std::exception&) {
    // The backend has said no, or nothing.
  }
  co_return false;
}

}  // namespace Vestra
