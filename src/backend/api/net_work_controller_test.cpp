/*
 * Sends real requests through the network code to a made-up server and checks both directions: the
 * JSON that arrives and the answer that comes out. ApiWorld puts one MadeUpApi behind both hosts,
 * so a test sets its answer or status, asks, and then looks at what it recorded. Say enciphers an
 * answer for the posts, while a test of a plain GET writes the answer directly. The tests also pin
 * down the log: one line for a failure, none for an answer that merely isn't "ok".
 */
#include "backend/api/net_work_controller.h"

#include "backend/api/country_code_utils.h"
#include "backend/api/guild_bingo_packets.h"
#include "backend/api/player_packets.h"
#include "backend/api/version_packets.h"
#include "backend/logins/login_platform_controller.h"
#include "backend/testing.h"
#include "core/codecs/crypto_util.h"
#include "local/merge_api.h"
#include "savedata/document/identifiers.h"

namespace Vestra {
namespace {

using namespace platform;

// Keeps the last question and gives the answer that the test wants.
struct MadeUpApi final : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    ++questions;
    target = exchange->question.target;
    // A GET has no body, so question then still holds the text of the post before it.
    if (!exchange->question.body.empty()) {
      question = CryptoUtil::DecryptAes128FromBase64(exchange->question.body, CryptoUtil::NetworkKey());
    }
    // With status 0 the exchange is never answered, which lets a test run into the time limit.
    if (status > 0) exchange->Answer({.status = status, .body = answer});
  }
  void Say(std::string_view text) {
    answer = *CryptoUtil::EncryptAes128ToBase64(text, CryptoUtil::NetworkKey());
  }
  std::string target, question, answer;
  int status = 200;
  int questions = 0;
};

struct ApiWorld : BackendWorld {
  ApiWorld() {
    for (const char* host : {"merge.localhost", "country.localhost"}) ServeHost(host, *api);
    UidController::Instance->SetId("me");
    TheLogins().SetFacebookId("fb");
  }
  const Ptr<MadeUpApi> api = New<MadeUpApi>();
};

TEST_CASE_FIXTURE(ApiWorld, "what a question says") {
  // The versions are texts in the JSON, and ParseInt turns them into numbers.
  api->Say(R"({"status":"ok","optionData":{"VersionAosMin":"120","VersionAosMax":"121"}})");
  const VersionRequest request("US");
  const auto answer = Await(NetWorkController::AsyncPost<VersionResponse>(request));
  CHECK(answer.result());
  CHECK(api->target == "/version");
  const std::string device = services->device->uniqueId;
  // The order of the keys counts, as whole texts are compared: country_code stands before the
  // sender's members. Header and Segments are unset and leave no key, whereas empty ids are
  // written as "".
  CHECK(api->question ==
        Format(R"({{"country_code":"US","requestTimestamp":{},"appId":"lxdrukcxwr","appVersion":"2.15.3",)"
               R"("userId":"me","platform":"android","sdkVersion":"0.0.1","device_id":"{}","version":2153,)"
               R"("fb_uid":"fb","gg_uid":"","apple_uid":""}})",
               request.RequestTimestamp, device));
  using Result = VersionResponse::VersionCheckResult;
  CHECK(answer.GetVersionCheckResult(119) == Result::ForceUpdate);
  CHECK(answer.GetVersionCheckResult(120) == Result::OfferUpdate);
  CHECK(answer.GetVersionCheckResult(121) == Result::None);
  // Without optionData both limits count as 0, and 1 is below neither.
  CHECK(VersionResponse().GetVersionCheckResult(1) == Result::None);

  const GuildBingoSubmitRequest submit(3, {"Gold_01"});
  // The camt member is enciphered by itself, apart from the body, so it is deciphered here without
  // sending anything.
  CHECK(CryptoUtil::DecryptAES_Bingo(submit.camt).starts_with(R"({"uid":"me","mid":3,"items":["Gold_01"],)"));
  const DeleteAccountRequest deletion(LoginPlatformId{"g", "a", "f"});
  // The ids given here replace the "fb" that ApiWorld signed in with. LoginPlatformId takes
  // Google, Apple, Facebook in that order, but the JSON starts with Facebook.
  CHECK(deletion.ToJson().ends_with(R"("fb_uid":"f","gg_uid":"g","apple_uid":"a"})"));
}

TEST_CASE_FIXTURE(ApiWorld, "every failure is an answer, and one line in the log") {
  // True only when the request fails and exactly one line is logged. TakeErrors also empties the
  // log, so one round can't disturb the next.
  const auto fails = [&] {
    const bool succeeds = Await(NetWorkController::AsyncPostSuccess(GetMailsRequest()));
    const auto errors = TakeErrors();
    for (const std::string& error : errors) CHECK(error.contains("[Network|Recv|https://merge.localhost/"));
    CHECK(errors.size() <= 1);
    return !succeeds && errors.size() == 1;
  };
  // These are deciphered well and fail in reading: no JSON, a cut object, the wrong kind of value,
  // null, and a status that is a list.
  for (const std::string_view text : {"no JSON", R"({"status":"ok")", "[]", "null", R"({"status":["ok"]})"}) {
    CAPTURE(text);
    api->Say(text);
    CHECK(fails());
  }
  // This skips Say, so the deciphering gets a text that was never enciphered.
  api->answer = "no Base64";
  CHECK(fails());
  api->Say(R"({"status":"ok"})");
  CHECK_FALSE(fails());
  // 304 counts as a success, so the body is still read and its "ok" holds.
  api->status = 304;
  CHECK_FALSE(fails());
  api->status = 500;
  CHECK(fails());
  api->status = 200;
  // Readable answers without the exact status "ok" give a false result but no log line. Case and
  // trailing spaces matter.
  for (const std::string_view text : {"", "{}", R"({"status":"OK"})", R"({"status":"ok "})"}) {
    api->Say(text);
    CHECK_FALSE(Await(NetWorkController::AsyncPost(GetMailsRequest())).result());
  }
  CHECK(TakeErrors().empty());

  api->status = 0;
  const auto mails = NetWorkController::AsyncPost(GetMailsRequest());
  // The silent server is given up between 14 and 16 seconds, and that is logged once.
  Run(14);
  CHECK_FALSE(mails.IsDone());
  Run(2);
  CHECK(mails.IsDone());
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(ApiWorld, "one answer for several receivers") {
  api->Say(R"({"status":"ok","error":3})");
  const auto answer = NetWorkController::Post<ChangeUserGroupResponse>(ChangeUserGroupRequest(5));
  int sum = 0;
  const auto add = [&](const ChangeUserGroupResponse& given) { sum += given.error; };
  // The first receiver is added before the answer is there and the second after it. Each adds 3,
  // which makes 6 from a single question.
  answer->AddCompleted(services, add);
  Run(0.1f);
  answer->AddCompleted(services, add);
  CHECK(sum == 6);
  CHECK(api->questions == 1);
  // AsyncGet deciphers nothing, so the answer is set as plain JSON.
  api->answer = R"({"status":"ok"})";
  CHECK(Await(NetWorkController::AsyncGet<Recv>(GetMailsRequest())).result());
  CHECK(NetWorkController::IsNetworkAvailable(0));
  CHECK_FALSE(NetWorkController::IsNetworkAvailable(10'000'000'000));
}

TEST_CASE_FIXTURE(ApiWorld, "the country is asked for until it is known") {
  const auto country = [&](std::string_view answer) {
    api->answer = answer;
    return Await(CountryCodeUtils::AsyncCountryCodeUtils());
  };
  CHECK(country("no JSON").empty());
  CHECK(country(R"({"countryCode":null})").empty());
  CHECK(country(R"({"countryCode":"FR"})") == "FR");
  // "FR" is kept from the call before, so this one asks nothing: four calls, but three questions.
  CHECK(country(R"({"countryCode":"US"})") == "FR");
  CHECK(api->questions == 3);
  CHECK(api->target == "/json/?fields=49155&key=GpXe7RwkLzTqa4H");
}

}  // namespace
}  // namespace Vestra
