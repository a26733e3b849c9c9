#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "backend/session/rpc_response.h"
#include "core/results/singletons.h"
#include "platform/net/backend_client.h"

namespace Vestra {

// The merge game's one connection to its backend: the player's session and account, and the ties of the
// account to those of other platforms.
class NakamaSessionApi final : public MonoSingleton<NakamaSessionApi> {
 public:
  static void Describe(platform::Description<NakamaSessionApi>);

  static constexpr std::string_view KEY_SESSION_AUTH_TOKEN = "__nakama_session_auth_token";
  static constexpr std::string_view KEY_SESSION_REFRESH_TOKEN = "__nakama_session_refresh_token";
  static constexpr std::string_view KEY_IS_BANNED = "__nakama_acount_is_banned";

  using NakamaResponse = RpcResponse<>;

  // What the backend keeps with every user.
  struct UserMetadata {
    static void Describe(platform::Description<UserMetadata>);
    int Level = 0;
    int Vip_Level = 0;
    int Vip_Point = 0;
    int Play_Time = 0;
    std::int64_t Save_Timestamp = 0;  // in seconds since 1970
    bool Disabled = false;
    std::string Razezavirir_Id;
    int Profile_Image = 0;
    int Assist_Count = 0;
    int Helped_Count = 0;
    std::string Request_Message_Key;
  };
  // All zero when the text can't be read; none for the JSON text null.
  static std::optional<UserMetadata> GetUserMetadata(std::string_view text);

  platform::Event<platform::Ref<NakamaSessionApi>> OnAuthenticate;  // after each fetch of the account
  platform::Ptr<platform::BackendClient> Client;
  std::optional<platform::BackendSession> Session;
  std::optional<platform::BackendUser> Account;

  bool IsAuthenticated() const;
  // The backend refuses this device. It is remembered until the backend takes it again.
  bool IsBanned() const;
  void SetBanned(bool banned);
  bool IsFirst() const;  // the account is as it was made
  // The backend has lost all its players, and makes a new account at the next authentication.
  bool HasLostPlayers = false;

  void InitClient();
  platform::Task<bool> Authenticate();
  void Invalidate();

  // Two refusals mean that the backend has forgotten the session: then a new one is made in the background.
  void TakeRefusal(const platform::BackendError& refusal);

  // For the calls of the backend: these sign in anew when the session has run out, as it does after an hour,
  // and raise when that fails.
  struct Connection {
    platform::Ptr<platform::BackendClient> client;
    platform::BackendSession session;
  };
  platform::Task<Connection> Connected();
  // Raises also when the backend refuses, or when its answer can't be read.
  platform::Task<NakamaResponse> CallFunction(std::string id, std::optional<std::string> payload = {});

  // --- The ties to other platforms, in account_links.cpp

  INNER_ENUM(LinkResult, NotAuthenticated, NotConnected, LinkInUse, Success, Unknown);

  platform::Task<LinkResult> LinkFacebook(std::string fbUserId, std::string fbToken);
  platform::Task<LinkResult> LinkApple(std::string appleUserId, std::string appleToken);
  platform::Task<LinkResult> LinkGoogle(std::string googleUserId, std::string googleToken);
  platform::Task<bool> UnlinkFacebook();
  platform::Task<bool> UnlinkApple();
  platform::Task<bool> UnlinkGoogle();
  platform::Task<bool> UpdateSocialMap();

  // These take the other platform's account away from whoever has it.
  platform::Task<bool> HijackFacebookLink(std::string fbUserId, std::string fbToken);
  platform::Task<bool> HijackAppleLink(std::string appleID, std::string appleToken);
  platform::Task<bool> HijackGoogleLink(std::string googleID, std::string googleToken);

  // From the next start on this device plays the account that one of the ids belongs to.
  platform::Task<bool> SetAsSecondaryDevice(std::optional<std::string> fbUserId,
                                            std::optional<std::string> googleUserId,
                                            std::optional<std::string> appleUserId,
                                            std::optional<std::string> nakamaId);
  platform::Task<bool> SetRazezavirirId(std::string razezavirirId);

 private:
  Connection Current() const;
  void RestoreSession();
  platform::Task<bool> AuthenticateDevice();
  platform::Task<bool> FetchAccount();
  void Keep(platform::BackendSession session);
  platform::Task<> SignInAnew();

  bool _isBanned = false;
  bool _sessionInited = false;  // a device was authenticated in this run
  platform::Ptr<platform::Job> signingInAnew_;
  bool isForgotten_ = false;
};

}  // namespace Vestra
