#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/device/service_script.h"

namespace platform {

class ServiceMemory;

// The people whose accounts exist on this device. Servers link players by these ids.
struct Person {
  std::string_view id, name;
};
const std::vector<Person>& People();

// What a platform gives as the proof of a log-in. Servers ask whose it is: empty when the platform never gave
// it.
std::string MakeLogInToken(std::string_view personId);
std::string OwnerOfLogIn(std::string_view token);

// Facebook: one log-in for both games.
class Facebook final : public Counted {
 public:
  struct Token {
    std::string userId, text;
    DateTime expiry;  // in UTC
  };
  struct LogInAnswer {
    bool cancelled = false;
    std::string error;  // empty when it went well
  };
  struct GraphAnswer {
    std::string error;
    std::string text;  // JSON
  };

  Facebook(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory);

  bool IsStarted() const { return isStarted_; }
  Task<> Start();
  void Activate();
  void SetAdvertiserTracking(bool on);

  bool IsLoggedIn() const { return token_.has_value(); }
  const std::optional<Token>& CurrentToken() const { return token_; }
  Task<LogInAnswer> LogIn(std::string permissions);
  void LogOut();
  Task<std::string> RefreshToken();  // the error; empty when it went well

  // "/me?fields=...", "me/friends", or the "next" address of an answer before.
  Task<GraphAnswer> Graph(std::string pathOrAddress);

 private:
  void Enter(std::string_view person, bool expired);

  Ptr<ServiceScript> script_;
  Ptr<ServiceMemory> memory_;
  std::optional<Token> token_;
  bool isStarted_ = false;
};

class PlayGames final : public Counted {
 public:
  struct Achievement {
    std::string id;
    double percent = 0;
    bool completed = false;
    DateTime lastReport;
  };

  PlayGames(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory);

  bool IsAuthenticated() const { return !playerId_.empty(); }
  const std::string& PlayerId() const { return playerId_; }
  bool KnowsAccount() const;  // of somebody who signed in on this device
  // A silent one shows nothing, and fails where a person would have to choose.
  Task<bool> Authenticate(bool silent);
  void SignOut();

  // The ids of the configuration; without them no progress is ever reported.
  void SetAchievements(const std::vector<std::string>& ids);
  Task<bool> Report(std::string id, double percent);
  Task<std::vector<Achievement>> LoadAchievements();
  Task<std::vector<std::string>> LoadDescriptions();  // the ids of all that there are

 private:
  Ptr<ServiceScript> script_;
  Ptr<ServiceMemory> memory_;
  std::string playerId_;
  std::vector<Achievement> achievements_;
};

// Not supported on this platform: answers come only to those who try it all the same.
class AppleSignIn final : public Counted {
 public:
  INNER_ENUM(CredentialState, Revoked, Authorized, NotFound, Transferred);
  struct Credential {
    std::string userId, identityToken;
    std::string error;  // empty when it went well
  };

  explicit AppleSignIn(Ptr<ServiceScript> script) : script_(std::move(script)) {}

  bool isSupported = false;  // on other platforms
  struct StateAnswer {
    CredentialState state = CredentialState::NotFound;
    std::string error;  // empty when it went well
  };
  Task<StateAnswer> StateOf(std::string userId);
  Task<Credential> QuickLogIn();  // with what the device remembers; asks nothing
  Task<Credential> LogIn();
  Event<> Revoked;
  void Update() { updates_.Pass(); }  // answers arrive only in here

 private:
  Task<Credential> CredentialOf(Outcome outcome);

  Ptr<ServiceScript> script_;
  Row updates_;
};

}  // namespace platform
