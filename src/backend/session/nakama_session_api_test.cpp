/*
 * Takes the session through sign-in, bans, forgotten sessions, silence, unreadable answers and
 * account links, and checks the typed answers on their own. Most tests talk to the fixture's
 * backend; where an answer has to be wrong, MadeUpBackend or a silent service takes over the host.
 * Await and Run let the coroutines go on, and TakeErrors is asked after expected failures, so that
 * each count covers only the lines since the last one.
 */
#include "backend/testing.h"
#include "platform/data/encoding.h"
#include "platform/device/accounts.h"
#include "platform/net/reachability.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"

namespace Vestra {
namespace {

using namespace platform;
using LinkResult = NakamaSessionApi::LinkResult;

// A backend of which every answer is made up.
struct MadeUpBackend final : HttpService {
  // Counts authentications before it looks for an answer, so refused ones count too. A path
  // without an answer gets a 400 with the code in `refusal`.
  void Serve(Ptr<HttpExchange> exchange) override {
    const std::string& path = exchange->question.target;
    if (path == "/authenticate/device") ++authentications;
    const auto found = answers.find(path);
    if (found != answers.end()) return exchange->AnswerText(found->second);
    exchange->Answer({.status = 400, .body = JsonObject{{"code", refusal}, {"message", "no"}}.ToJson()});
  }
  void Begin() {
    ServeHost(EnvironmentData::ProductionEnv().ServerHost, *this);
    // Shaped like a JWT, with the user and the expiry in the middle part. The expiry lies
    // thousands of years ahead, so moving the clock never ends this session.
    const std::string token = "a." + ToBase64(R"({"uid":"u","exp":99999999999})") + ".b";
    // Only this path is answered at first. The fetch of the account is refused as Unauthenticated,
    // which makes every new session a forgotten one.
    answers["/authenticate/device"] = JsonObject{{"token", token}, {"refreshToken", token}}.ToJson();
  }
  void AnswerFunctions(std::string_view text) {
    answers["/account"] = R"({"id":"u"})";
    // The text travels as a JSON string inside JSON, so it may itself be broken while the outer
    // answer is still readable.
    answers["/function"] = JsonObject{{"payload", text}}.ToJson();
  }

  std::map<std::string, std::string> answers;
  int refusal = BackendError::Unauthenticated;
  int authentications = 0;
};

TEST_CASE_FIXTURE(BackendWorld, "a device signs in") {
  CHECK_FALSE(Session().IsAuthenticated());
  int told = 0;
  Session().OnAuthenticate.Add(*this->services, [&] { ++told; });
  REQUIRE(Await(Session().Authenticate()));
  CHECK(Session().Account->id == Session().Session->userId);
  CHECK(Session().IsFirst());
  CHECK(Preferences().GetText(NakamaSessionApi::KEY_SESSION_AUTH_TOKEN) == Session().Session->authToken);
  // The default of 7 tells a stored 0 from a missing value: Keep writes the 0 at sign-in.
  CHECK(Preferences().GetInt(NakamaSessionApi::KEY_IS_BANNED, 7) == 0);

  const auto client = Session().Client;
  // Done without an Await, because Authenticate returns at its first check and keeps the client.
  CHECK(Session().Authenticate().IsDone());
  CHECK(Session().Client == client);
  // Longer than the hour that a session lasts.
  clock.Move(TimeSpan::Hours(2));
  CHECK_FALSE(Session().IsAuthenticated());
  CHECK(Await(Session().Authenticate()));
  // One for each fetch of the account; the call that returned early told nobody.
  CHECK(told == 2);

  Session().Invalidate();
  CHECK_FALSE(Preferences().Has(NakamaSessionApi::KEY_SESSION_AUTH_TOKEN));
  CHECK(Preferences().Has(NakamaSessionApi::KEY_SESSION_REFRESH_TOKEN));
  SetNetworkReachable(false);
  CHECK_FALSE(Await(Session().Authenticate()));
  SetNetworkReachable(true);
}

TEST_CASE_FIXTURE(BackendWorld, "a banned device stays banned until the backend takes it again") {
  REQUIRE(Await(Session().Authenticate()));
  const std::string user = Session().Account->id;
  backend->SetBanned(user, true);
  // Without this Authenticate would return true at once and never hear of the ban.
  Session().Invalidate();
  CHECK_FALSE(Await(Session().Authenticate()));
  CHECK(Session().IsBanned());
  CHECK(Preferences().GetInt(NakamaSessionApi::KEY_IS_BANNED) == 1);
  CHECK(TakeErrors().size() == 1);
  backend->SetBanned(user, false);
  // Authenticate doesn't look at IsBanned, so the backend is asked again, and Keep lifts the ban.
  CHECK(Await(Session().Authenticate()));
  CHECK_FALSE(Session().IsBanned());
}

TEST_CASE_FIXTURE(BackendWorld, "a session that the backend has forgotten is replaced") {
  REQUIRE(Await(Session().Authenticate()));
  Begin();
  // The session is still good by the clock, so no device authentication comes first and the
  // backend meets the token it has forgotten.
  Session().Account.reset();  // the account is fetched with the stored session
  CHECK_FALSE(Await(Session().Authenticate()));
  // Time for the first round of SignInAnew, whose pause is 0.
  Run(1);
  CHECK(Session().IsAuthenticated());
}

TEST_CASE_FIXTURE(BackendWorld, "after a save that failed, the next call signs in anew") {
  REQUIRE(Await(Session().Authenticate()));
  SetNetworkReachable(false);
  CHECK_FALSE(Await(NakamaStorageApi::Instance->SaveUserData(UserProfileSaveController::InitUserData())));
  CHECK(TakeErrors().size() == 1);
  SetNetworkReachable(true);
  CHECK(Await(NakamaFriendApi::Instance->UpdateInfo("Ann", 1, "")));
}

TEST_CASE_FIXTURE(BackendWorld, "a silent backend is waited for once, and asked again by the next deed") {
  struct Silence final : HttpService {
    void Serve(Ptr<HttpExchange> exchange) override { unanswered.push_back(exchange); }
    std::vector<Ptr<HttpExchange>> unanswered;
  };
  REQUIRE(Await(Session().Authenticate()));
  const auto silence = New<Silence>();
  ServeHost(EnvironmentData::ProductionEnv().ServerHost, *silence);
  Task<bool> joining = NakamaGuildApi::Instance->JoinGuildAsync("bakers");
  Run(15);
  CHECK_FALSE(Await(std::move(joining)));
  CHECK_FALSE(Await(NakamaGuildApi::Instance->JoinGuildAsync("bakers")));
  Session().Invalidate();
  CHECK_FALSE(Await(Session().Authenticate()));
  // Only the first call reached the service. The later ones fail unsent, even after Authenticate
  // has made a new client, since InitClient hands silentUntil on.
  CHECK(silence->unanswered.size() == 1);
  // One for each JoinGuildAsync. Authenticate logs nothing when the backend can't be reached.
  CHECK(TakeErrors().size() == 2);
  ServeHost(EnvironmentData::ProductionEnv().ServerHost, *backend);
  Run(3);
  CHECK(Await(Session().Authenticate()));
}

TEST_CASE_FIXTURE(BackendWorld, "a backend that forgets every session is not pressed") {
  const auto server = New<MadeUpBackend>();
  server->Begin();
  CHECK_FALSE(Await(Session().Authenticate()));
  Run(1);
  // One by the call above and one by SignInAnew after its pause of 0; the next pause is 2 seconds.
  CHECK(server->authentications == 2);
  for (int i = 0; i < 1000; ++i) Frame(1);
  // The first one and four rounds of SignInAnew, whose pauses of 0, 2, 10 and 60 seconds are long
  // over. After that nobody asks.
  CHECK(server->authentications == 5);
  server->AnswerFunctions("");
  CHECK(Await(Session().Authenticate()));
}

TEST_CASE_FIXTURE(BackendWorld, "answers that make no sense are failures, with one line in the log") {
  const auto server = New<MadeUpBackend>();
  for (const char* path : {"/authenticate/device", "/account"}) {
    CAPTURE(path);
    // Needed in each pass: it mends the device's answer that the pass before has broken, and must
    // come before the next line.
    server->Begin();
    server->answers[path] = R"({"tok)";
    CHECK_FALSE(Await(Session().Authenticate()));
    CHECK(TakeErrors().size() == 1);
  }
  for (const std::string_view answer : {"", "no JSON", "[]", "null", R"({"status_code": 0, "payl)",
                                        R"({"status_code": "x"})", R"({"status_code": 1, "payload": 5})"}) {
    CAPTURE(answer);
    server->AnswerFunctions(answer);
    REQUIRE(Await(Session().Authenticate()));
    // True for the last answer alone, which is a sound envelope with a payload of the wrong shape.
    // The one with "x" ends in a brace too, but has text where a number belongs.
    const bool isRead = answer.ends_with('}') && !answer.contains('x');
    CHECK_FALSE(Await(Session().UnlinkFacebook()));
    CHECK(TakeErrors().size() == (isRead ? 0 : 1));
    CHECK_FALSE(Await(NakamaStorageApi::Instance->Download()));
    CHECK(TakeErrors().size() == 1);
    CHECK_FALSE(Await(NakamaStorageApi::Instance->SaveUserData(UserProfileSaveController::InitUserData())));
    CHECK(TakeErrors().size() == 1);
  }
  // Here the path itself answers with a page, not a function with a payload.
  server->answers["/groups/join"] = "<html>Please sign in to this network first.</html>";
  REQUIRE(Await(Session().Authenticate()));
  CHECK_FALSE(Await(NakamaGuildApi::Instance->JoinGuildAsync("bakers")));
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(BackendWorld, "two devices and the accounts of one person") {
  const std::string ann(People()[0].id), ben(People()[1].id);
  CHECK(Await(Session().LinkFacebook(ann, MakeLogInToken(ann))) == LinkResult::NotAuthenticated);
  PlayOn("device-1");
  const std::string first = Session().Account->id;
  CHECK(Await(Session().LinkFacebook("", "")) == LinkResult::Unknown);
  CHECK(Await(Session().LinkFacebook(ann, MakeLogInToken(ann))) == LinkResult::Success);
  CHECK(Await(Session().LinkFacebook(ann, "made up")) == LinkResult::Unknown);
  CHECK(TakeErrors().size() == 1);
  // The new start fetches the account with its new tie. Before it a wrong token for the same id
  // was refused; after it LinkFacebook succeeds whatever the token.
  PlayOn("device-1");
  CHECK(Session().Account->facebookId == ann);
  CHECK(Await(Session().LinkFacebook(ann, "not even asked for")) == LinkResult::Success);
  CHECK(Await(Session().HijackFacebookLink(ann, MakeLogInToken(ann))));  // he signs in once more
  PlayOn("device-1");
  CHECK(Session().Account->facebookId == ann);

  PlayOn("device-2");
  CHECK(Session().Account->id != first);
  CHECK(Await(Session().LinkFacebook(ann, MakeLogInToken(ann))) == LinkResult::LinkInUse);
  CHECK(Await(Session().HijackFacebookLink(ann, MakeLogInToken(ann))));
  CHECK_FALSE(Await(Session().HijackFacebookLink(ann, "")));
  CHECK(Await(Session().HijackAppleLink(ben, MakeLogInToken(ben))));
  CHECK(Await(Session().HijackGoogleLink(ben, MakeLogInToken(ben))));
  CHECK(Await(Session().SetRazezavirirId("r")));
  CHECK(Await(Session().UpdateSocialMap()));
  PlayOn("device-1");
  // The tie can be on one account only, so the hijack on device-2 took it from this one.
  CHECK(Session().Account->facebookId.empty());

  CHECK(Await(Session().SetAsSecondaryDevice(ann, "", "", "")));
  PlayOn("device-1");
  CHECK(Session().Account->id != first);
  CHECK(Session().Account->facebookId == ann);
  // This tie was made on device-2, which shows whose account device-1 plays now.
  CHECK(Session().Account->googleId == ben);
  CHECK(Await(Session().UnlinkFacebook()));
  CHECK(Await(Session().UnlinkGoogle()));
  CHECK(Await(Session().UnlinkApple()));
  // Both devices share one account, so what device-1 has untied is gone here too.
  PlayOn("device-2");
  CHECK(Session().Account->facebookId.empty());
}

struct Gift {
  static void Describe(Description<Gift>);
  int size = 0;
};
DESCRIBE(Gift) { FIELDS(size); }

TEST_CASE_FIXTURE(World, "typed answers of the backend") {
  using Answer = RpcResponse<Gift>;
  CHECK(Answer::Deserialize("").ResponseCode == RpcResponseCode::Success);
  CHECK(Answer::Deserialize(R"({"status_code":1,"payload":{"size":4}})").Data->size == 4);
  CHECK(Answer::Deserialize(R"({"status_code":-998})").ResponseCode == RpcResponseCode::InvalidSession);
  // Status 1 alone would be Success; the payload that is no Gift overrules it, without a line in
  // the log.
  CHECK(Answer::Deserialize(R"({"status_code":1,"payload":5})").ResponseCode ==
        RpcResponseCode::InvalidResponse);
  CHECK(TakeErrors().empty());
  CHECK(Answer::Deserialize(R"({"status_code":200,"payload":{}})").ResponseCode ==
        RpcResponseCode::Undefined);
  CHECK(Answer::Deserialize("<html>").ResponseCode == RpcResponseCode::InvalidResponse);
  // One for 200, which is no RpcResponseCode, and one for the text that isn't JSON.
  CHECK(TakeErrors().size() == 2);
}

}  // namespace
}  // namespace Vestra
