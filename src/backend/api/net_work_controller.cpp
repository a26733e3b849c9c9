/*
 * Carries a question to the server and its answer back. PostText enciphers the JSON, posts it and
 * deciphers the reply, while GetText fetches a plain one; Take then has Read fill the answer from
 * the text. A stage that fails logs its own line and passes on nothing, which Take turns into a
 * default answer.
 */
#include "backend/api/net_work_controller.h"

#include <algorithm>

#include "core/codecs/crypto_util.h"
#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "platform/device/services.h"
#include "platform/loop/frame.h"
#include "platform/net/http_request.h"
#include "platform/text/texts.h"

namespace Vestra {

using namespace platform;

namespace {

void LogFailure(std::string_view url, std::string_view message) {
  Debug::LogErrorFormat("[Network|Recv|{}] Error \n {}", url, message);
}

// An error of the connection goes first; otherwise the status tells the reason, such as 500 with
// its message.
std::string Failure(const HttpRequest& request) {
  if (!request.ErrorText().empty()) return request.ErrorText();
  return Format("{} {}", request.Answer().status, request.Answer().message);
}

bool IsReal(const Device::NetworkInterface& network) {
  return !network.isLoopback && !network.isTunnel && !ContainsInAnyCase(network.description, "virtual") &&
         !ContainsInAnyCase(network.name, "virtual") &&
         !ContainsInAnyCase(network.description, "Microsoft Loopback Adapter");
}

}  // namespace

// Both parameters are values, because the coroutine goes on after the caller's strings are gone.
NetWorkController::Text NetWorkController::PostText(std::string url, std::string json) {
  const auto body = CryptoUtil::EncryptAes128ToBase64(json, CryptoUtil::NetworkKey());
  if (!body) {
    LogFailure(url, "The question can't be enciphered");
    co_return std::nullopt;
  }
  const auto request = New<HttpRequest>(url, HttpMethod::Post);
  request->headers = {{"Content-Type", "application/json; charset=UTF-8"}};
  request->body = *body;
  request->limit = Defines::NET_TIMEOUT;
  request->Send();
  co_await request->Sent();
  // Raising here brings a bad status to the same handler as a failed deciphering, so either gives
  // one line in the log.
  try {
    if (!request->HasSucceeded()) Raise("{}", Failure(*request));
    co_return CryptoUtil::DecryptAes128FromBase64(request->Answer().body, CryptoUtil::NetworkKey());
  } catch (const std::exception& error) {
    LogFailure(url, error.what());
  }
  co_return std::nullopt;
}

NetWorkController::Text NetWorkController::GetText(std::string url) {
  const double start = RealTime();
  const auto request = New<HttpRequest>(url);
  request->limit = Defines::NET_TIMEOUT;
  request->Send();
  co_await request->Sent();
  if (request->HasSucceeded()) co_return request->Answer().body;
  Debug::LogErrorFormat("[Network|Recv|{}|{}ms] Error \n {}", url,
                        static_cast<std::int64_t>((RealTime() - start) * 1000), Failure(*request));
  co_return std::nullopt;
}

// An empty text is an empty answer.
bool NetWorkController::Read(const std::string& url, std::string_view text, const Type& type, void* answer) {
  // The answer keeps its defaults and nothing is logged. Its Status is unset, so result() is still
  // false.
  if (text.empty()) return true;
  try {
    JsonReader reader(text);
    if (reader.Next() == JsonReader::Ahead::Null) Raise("null");
    ReadJson(reader, type, answer);
    reader.End();
    return true;
  } catch (const std::exception& error) {
    LogFailure(url, error.what());
    // The answer may be half filled by now, which is why Take drops it and returns a new one.
    return false;
  }
}

Task<bool> NetWorkController::AsyncPostSuccess(const IRequest& request) {
  // The lambda captures nothing and takes the task by value, so its coroutine owns what it waits
  // for. The request is needed only until AsyncPost has copied its address and JSON.
  constexpr auto resultOf = [](Task<Recv> answer) -> Task<bool> { co_return (co_await answer).result(); };
  return resultOf(AsyncPost(request));
}

void NetWorkController::PostForget(std::string url, std::string json) {
  // The program owns the task, as nobody waits for it. The url is copied for both calls, since the
  // order in which arguments are evaluated isn't fixed.
  Take<Recv>(url, PostText(url, std::move(json))).OwnedBy(Program());
}

bool NetWorkController::IsNetworkAvailable(std::int64_t minimumSpeed) {
  return std::ranges::any_of(TheDevice().NetworkInterfaces(), [=](const Device::NetworkInterface& network) {
    return network.isUp && network.speed >= minimumSpeed && IsReal(network);
  });
}

}  // namespace Vestra
