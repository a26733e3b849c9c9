/*
 * Signs the device in to the backend, keeps its tokens in the preferences and hands out the client
 * and session that calls need. Authenticate restores or makes a session, then FetchAccount asks
 * for the account with it, and IsAuthenticated wants both. Refusals go through TakeRefusal, which
 * may start one background job that signs in again. Client, Session and Account can change while a
 * coroutine waits, so each request works on copies taken before it.
 */
#include "backend/session/nakama_session_api.h"

#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "platform/files/key_value_file.h"

namespace Vestra {

using namespace platform;

DESCRIBE(NakamaSessionApi) { BASE(Component); }
DESCRIBE(NakamaSessionApi::UserMetadata) {
  FIELDS(Level, Vip_Level, Vip_Point, Play_Time, Save_Timestamp, Disabled, Razezavirir_Id, Profile_Image,
         Assist_Count, Helped_Count, Request_Message_Key);
}

std::optional<NakamaSessionApi::UserMetadata> NakamaSessionApi::GetUserMetadata(std::string_view text) {
  try {
    return FromJson<std::optional<UserMetadata>>(text);
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("[GetUserMetadata] {}", error.what());
    return UserMetadata();
  }
}

// A session alone is not enough: with Account empty this is false, and Authenticate goes on to
// fetch the account.
bool NakamaSessionApi::IsAuthenticated() const {
  return Session && !Session->HasExpired() && !Session->HasRefreshExpired() && Account;
}

// The flag covers this run, the preference a ban learned in an earlier one.
bool NakamaSessionApi::IsBanned() const { return _isBanned || Preferences().GetInt(KEY_IS_BANNED) == 1; }

void NakamaSessionApi::SetBanned(bool banned) {
  _isBanned = banned;
  Preferences().Set(KEY_IS_BANNED, banned ? 1 : 0);
  Preferences().Flush();
}

bool NakamaSessionApi::IsFirst() const { return Account && Account->createTime == Account->updateTime; }

void NakamaSessionApi::InitClient() {
  const EnvironmentData& server = EnvironmentData::ProductionEnv();
  const Ptr<BackendClient> former =
      std::exchange(Client, New<BackendClient>(server.UseSsl ? "https" : "http", server.ServerHost,
                                               server.ServerPort, server.ServerKey));
  // A new client would otherwise forget that the backend was silent, and each Authenticate would
  // wait for it again.
  if (former) Client->silentUntil = former->silentUntil;
}

Task<bool> NakamaSessionApi::Authenticate() {
  constexpr int mostAttempts = 5;
  if (IsAuthenticated()) co_return true;
  HasLostPlayers = false;
  InitClient();
  RestoreSession();
  if (!Session && !co_await AuthenticateDevice()) co_return false;
  // Five attempts are one sending and four resends. Set after the device's authentication, so it
  // applies to the fetch of the account.
  Client->resends = mostAttempts - 1;
  co_return co_await FetchAccount();
}

// The first session of a run is always a new one.
void NakamaSessionApi::RestoreSession() {
  const std::string token = _sessionInited ? Preferences().GetText(KEY_SESSION_AUTH_TOKEN) : "";
  const std::string refreshToken = Preferences().GetText(KEY_SESSION_REFRESH_TOKEN);
  if (!token.empty() && !refreshToken.empty()) Session = BackendSession::FromTokens(token, refreshToken);
  // Covers also a session that was already in memory. An empty Session is what sends Authenticate
  // to AuthenticateDevice.
  if (Session && (Session->HasExpired() || Session->HasRefreshExpired())) Session.reset();
}

Task<bool> NakamaSessionApi::AuthenticateDevice() {
  try {
    // Holds this client through the wait, as another Authenticate may put a new one in Client.
    const Ptr<BackendClient> client = Client;
    Keep(co_await client->AuthenticateDevice(Ostrel::TheProfile().MergeUdid));
    co_return true;
  } catch (const BackendError& refusal) {
    if (refusal.code == BackendError::PermissionDenied) {
      Debug::LogErrorFormat("Authenticate error: {}", refusal.what());
      SetBanned(true);
    }
    HasLostPlayers = refusal.code == BackendError::DataLoss;
  } catch (const UnreadableAnswer&) {
    Debug::LogException();
  } catch (const std::exception&) {
    // Without the backend the game goes on with what the device has.
  }
  Invalidate();
  co_return false;
}

void NakamaSessionApi::Keep(BackendSession session) {
  Session = std::move(session);
  _sessionInited = true;
  Preferences().Set(KEY_SESSION_AUTH_TOKEN, Session->authToken);
  Preferences().Set(KEY_SESSION_REFRESH_TOKEN, Session->refreshToken);
  // Its Flush also writes out the two tokens set above.
  SetBanned(false);
}

Task<bool> NakamaSessionApi::FetchAccount() {
  try {
    const Connection connection = Current();
    BackendUser account = co_await connection.client->GetAccount(connection.session);
    // Of several authentications at a time the last one counts, as a whole.
    Client = connection.client;
    Session = connection.session;
    Account = std::move(account);
    OnAuthenticate(*this);
    co_return IsAuthenticated();
  } catch (const BackendError& refusal) {
    // TakeRefusal acts on two codes only; after any other refusal this is what clears the session.
    Invalidate();
    TakeRefusal(refusal);
  } catch (const UnreadableAnswer&) {
    Debug::LogException();
    Invalidate();
  } catch (const std::exception&) {
    Invalidate();
  }
  co_return false;
}

void NakamaSessionApi::Invalidate() {
  Session.reset();
  Account.reset();
  // The refresh token and Client stay. RestoreSession needs both tokens, so the next sign-in
  // authenticates the device, and Connected needs Client to try at all.
  Preferences().Delete(KEY_SESSION_AUTH_TOKEN);
  Preferences().Flush();
}

void NakamaSessionApi::TakeRefusal(const BackendError& refusal) {
  if (refusal.code != BackendError::NotFound && refusal.code != BackendError::Unauthenticated) return;
  Invalidate();
  isForgotten_ = true;
  // One job at a time. When it is running already, the flag set above is enough to send its loop
  // into the next round.
  if (!signingInAnew_ || !signingInAnew_->Running()) signingInAnew_ = SignInAnew().OwnedBy(this);
}

// A backend that forgets every new session at once is left alone for longer and longer, and then until
// somebody needs it again.
Task<> NakamaSessionApi::SignInAnew() {
  for (const float pause : {0.0f, 2.0f, 10.0f, 60.0f}) {
    co_await UnscaledSeconds(pause);
    isForgotten_ = false;
    co_await Authenticate();
    // Only a forgotten session leads to another round. A lost network leaves the flag false and
    // ends the job, though Authenticate failed.
    if (!isForgotten_) co_return;
  }
}

NakamaSessionApi::Connection NakamaSessionApi::Current() const {
  if (!Client || !Session) throw BackendError(BackendError::Unauthenticated, "Nobody is signed in");
  return {Client, *Session};
}

Task<NakamaSessionApi::Connection> NakamaSessionApi::Connected() {
  // Nothing is tried before the first InitClient. When signing in fails, Session is empty and
  // Current raises.
  if (Client && (!Session || Session->HasExpired())) co_await Authenticate();
  co_return Current();
}

Task<NakamaSessionApi::NakamaResponse> NakamaSessionApi::CallFunction(std::string id,
                                                                      std::optional<std::string> payload) {
  const Connection connection = co_await Connected();
  const std::string text =
      co_await connection.client->CallFunction(connection.session, std::move(id), std::move(payload));
  co_return NakamaResponse::Read(text);
}

}  // namespace Vestra
