#include "platform/device/accounts.h"

#include <algorithm>

#include "platform/data/json_object.h"
#include "platform/device/service_memory.h"
#include "platform/net/http_message.h"

namespace platform {

namespace {

constexpr std::string_view graphAddress = "https://graph.local/";
constexpr std::size_t friendsPerPage = 2;

const Person& PersonOf(std::string_view id) {
  const auto found = std::ranges::find(People(), id, &Person::id);
  return found == People().end() ? People().front() : *found;
}

// The choices of a log-in: everybody who has an account, and the ways in which it fails.
Ptr<ServiceQuestion> AskWhoItIs(std::string_view service) {
  const auto question = New<ServiceQuestion>();
  question->title = service;
  question->text = "Who are you?";
  for (const Person& person : People()) {
    question->choices.push_back({std::string(person.name), {ServiceAnswer::Ok, std::string(person.id)}});
  }
  question->choices.push_back({"Cancel", {ServiceAnswer::Fail, "UserCancelled"}});
  question->choices.push_back({"Fail", {ServiceAnswer::Fail, "The log-in failed"}});
  return question;
}

JsonObject Friends(std::string_view userId, std::size_t first) {
  std::vector<Person> friends = People();
  std::erase_if(friends, [userId](const Person& person) { return person.id == userId; });
  const JsonArray page;
  for (std::size_t i = first; i < std::min(friends.size(), first + friendsPerPage); ++i) {
    page.Add(JsonObject{{"id", friends[i].id}, {"name", friends[i].name}});
  }
  const JsonObject paging;
  if (first + friendsPerPage < friends.size()) {
    paging.Add("next", Format("{}me/friends?after={}", graphAddress, first + friendsPerPage));
  }
  return {{"data", page}, {"paging", paging}};
}

}  // namespace

const std::vector<Person>& People() {
  static const std::vector<Person> people{{"100000000000001", "Ann"},
                                          {"100000000000002", "Ben"},
                                          {"100000000000003", "Cleo"},
                                          {"100000000000004", "Dan"}};
  return people;
}

std::string MakeLogInToken(std::string_view personId) { return Format("token-{}-{}", personId, NewGuid()); }

std::string OwnerOfLogIn(std::string_view token) {
  for (const Person& person : People()) {
    if (token.starts_with(Format("token-{}-", person.id))) return std::string(person.id);
  }
  return {};
}

Facebook::Facebook(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory)
    : script_(std::move(script)), memory_(std::move(memory)) {}

Task<> Facebook::Start() {
  co_await script_->Answer("facebook.start");
  if (std::exchange(isStarted_, true)) co_return;
  if (const auto person = memory_->accounts.find("facebook"); person != memory_->accounts.end()) {
    Enter(person->second, false);
  }
}

void Facebook::Activate() { script_->Note("facebook.activate"); }
void Facebook::SetAdvertiserTracking(bool on) { script_->Note("facebook.tracking", {{"on", on}}); }

Task<Facebook::LogInAnswer> Facebook::LogIn(std::string permissions) {
  script_->Note("facebook.login", {{"permissions", permissions}});
  const Outcome outcome = co_await script_->AnswerOrAsk("facebook.login", AskWhoItIs("Facebook"));
  if (!outcome.IsOk()) {
    const bool cancelled = outcome.reason == "UserCancelled";
    co_return {cancelled, cancelled ? "" : outcome.reason};
  }
  const bool expired = outcome.reason == "expired";
  Enter(outcome.reason, expired);
  memory_->accounts["facebook"] = token_->userId;
  memory_->Save();
  co_return {};
}

void Facebook::Enter(std::string_view person, bool expired) {
  const DateTime expiry = DateTime::UtcNow().AddDays(expired ? -1 : 60);
  const std::string_view id = PersonOf(person).id;
  token_ = Token{std::string(id), MakeLogInToken(id), expiry};
}

void Facebook::LogOut() {
  script_->Note("facebook.logout");
  token_.reset();
  memory_->accounts.erase("facebook");
  memory_->Save();
}

Task<std::string> Facebook::RefreshToken() {
  const Outcome outcome = co_await script_->Answer("facebook.refresh");
  if (!outcome.IsOk()) co_return outcome.reason;
  if (!token_) co_return "nobody is logged in";
  Enter(token_->userId, false);
  co_return "";
}

Task<Facebook::GraphAnswer> Facebook::Graph(std::string pathOrAddress) {
  const Outcome outcome = co_await script_->Answer("facebook.graph");
  if (!outcome.IsOk()) co_return {outcome.reason, ""};
  if (!token_) co_return {"nobody is logged in", ""};
  std::string_view path = pathOrAddress;
  if (path.starts_with(graphAddress)) path.remove_prefix(graphAddress.size());
  if (path.starts_with('/')) path.remove_prefix(1);
  if (path.starts_with("me/friends")) {
    const JsonValue first(QueryValue(path, "after").value_or("0"));
    co_return {"", Friends(token_->userId, static_cast<std::size_t>(std::max(first.ToInt(), 0))).ToJson()};
  }
  if (path != "me" && !path.starts_with("me?")) co_return {"there is no " + std::string(path), ""};
  const Person& person = PersonOf(token_->userId);
  co_return {"", JsonObject{{"id", person.id}, {"name", person.name}, {"first_name", person.name}}.ToJson()};
}

PlayGames::PlayGames(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory)
    : script_(std::move(script)), memory_(std::move(memory)) {}

bool PlayGames::KnowsAccount() const { return memory_->accounts.contains("play"); }

Task<bool> PlayGames::Authenticate(bool silent) {
  script_->Note("play.login", {{"silent", silent}});
  const auto known = memory_->accounts.find("play");
  const std::string remembered = known == memory_->accounts.end() ? "" : known->second;
  // An unattended run must not link an account at its first start.
  const Outcome otherwise{remembered.empty() ? ServiceAnswer::Fail : ServiceAnswer::Ok, remembered};
  const Outcome outcome =
      silent || !remembered.empty()
          ? co_await script_->Answer("play.login", otherwise)
          : co_await script_->AnswerOrAsk("play.login", AskWhoItIs("Play Games"), otherwise);
  if (!outcome.IsOk()) co_return false;
  playerId_ = PersonOf(outcome.reason).id;
  memory_->accounts["play"] = playerId_;
  memory_->Save();
  co_return true;
}

void PlayGames::SignOut() {
  script_->Note("play.logout");
  playerId_.clear();
  memory_->accounts.erase("play");
  memory_->Save();
}

void PlayGames::SetAchievements(const std::vector<std::string>& ids) {
  for (const std::string& id : ids) {
    if (!std::ranges::count(achievements_, id, &Achievement::id)) achievements_.push_back({.id = id});
  }
}

Task<bool> PlayGames::Report(std::string id, double percent) {
  script_->Note("play.report", {{"id", id}, {"percent", percent}});
  const Outcome outcome = co_await script_->Answer("play.report");
  const auto found = std::ranges::find(achievements_, id, &Achievement::id);
  if (!outcome.IsOk() || !IsAuthenticated() || found == achievements_.end()) co_return false;
  found->percent = std::max(found->percent, percent);
  found->completed = found->percent >= 100;
  found->lastReport = DateTime::UtcNow();
  co_return true;
}

Task<std::vector<PlayGames::Achievement>> PlayGames::LoadAchievements() {
  const Outcome outcome = co_await script_->Answer("play.load");
  co_return outcome.IsOk() && IsAuthenticated() ? achievements_ : std::vector<Achievement>();
}

Task<std::vector<std::string>> PlayGames::LoadDescriptions() {
  const Outcome outcome = co_await script_->Answer("play.descriptions");
  std::vector<std::string> ids;
  if (!outcome.IsOk() || !IsAuthenticated()) co_return ids;
  for (const Achievement& one : achievements_) ids.push_back(one.id);
  co_return ids;
}

// A refusal with the reason "revoked" is an answer; any other is an error.
Task<AppleSignIn::StateAnswer> AppleSignIn::StateOf(std::string userId) {
  const Outcome outcome = co_await script_->Answer("apple.state");
  co_await updates_.Next();
  if (outcome.reason == "revoked") co_return {CredentialState::Revoked, ""};
  if (!outcome.IsOk()) co_return {CredentialState::NotFound, outcome.reason};
  const bool known = std::ranges::count(People(), userId, &Person::id);
  co_return {known ? CredentialState::Authorized : CredentialState::NotFound, ""};
}

Task<AppleSignIn::Credential> AppleSignIn::QuickLogIn() {
  script_->Note("apple.quick");
  co_return co_await CredentialOf(
      co_await script_->Answer("apple.quick", {ServiceAnswer::Fail, "nothing is remembered"}));
}

Task<AppleSignIn::Credential> AppleSignIn::LogIn() {
  script_->Note("apple.login");
  co_return co_await CredentialOf(co_await script_->AnswerOrAsk("apple.login", AskWhoItIs("Apple")));
}

Task<AppleSignIn::Credential> AppleSignIn::CredentialOf(Outcome outcome) {
  co_await updates_.Next();
  if (!outcome.IsOk()) co_return {.error = outcome.reason};
  const std::string_view id = PersonOf(outcome.reason).id;
  co_return {std::string(id), MakeLogInToken(id), ""};
}

}  // namespace platform
