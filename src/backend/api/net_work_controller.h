#pragma once

#include "backend/api/request.h"
#include "core/results/request_result.h"

namespace Vestra {

// Asks the merge game's HTTP API. Whatever goes wrong, there is an answer: one whose result is false.
class NetWorkController {
 public:
  template <class T>
  static platform::Task<T> AsyncPost(const IRequest& request) {
    return Take<T>(request.url, PostText(request.url, request.ToJson()));
  }
  static platform::Task<Recv> AsyncPost(const IRequest& request) { return AsyncPost<Recv>(request); }
  static platform::Task<bool> AsyncPostSuccess(const IRequest& request);

  // The answer for any number of receivers, early or late.
  template <class T>
  static platform::Ptr<RequestResult<T>> Post(const IRequest& request) {
    const auto result = platform::New<RequestResult<T>>();
    Deliver(result, AsyncPost<T>(request)).OwnedBy(platform::Program());
    return result;
  }
  static platform::Ptr<RequestResult<Recv>> Post(const IRequest& request) { return Post<Recv>(request); }
  static void PostForget(const IRequest& request) { PostForget(request.url, request.ToJson()); }
  static void PostForget(std::string url, std::string json);

  // Only the address is sent, and the answer is plain.
  template <class T>
  static platform::Task<T> AsyncGet(const IRequest& request) {
    return Take<T>(request.url, GetText(request.url));
  }

  // Some real network interface is up and does at least so many bits a second.
  static bool IsNetworkAvailable(std::int64_t minimumSpeed);

 private:
  using Text = platform::Task<std::optional<std::string>>;  // none when it fails, which the log then knows

  static Text PostText(std::string url, std::string json);
  static Text GetText(std::string url);
  static bool Read(const std::string& url, std::string_view text, const platform::Type& type, void* answer);

  template <class T>
  static platform::Task<T> Take(std::string url, Text exchange) {
    const std::optional<std::string> text = co_await exchange;
    T answer;
    if (text && Read(url, *text, platform::typeOf<T>, &answer)) co_return answer;
    co_return T();
  }
  template <class T>
  static platform::Task<> Deliver(platform::Ptr<RequestResult<T>> result, platform::Task<T> answer) {
    result->OnResult(co_await answer);
  }
};

}  // namespace Vestra
