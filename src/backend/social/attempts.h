#pragma once

#include "backend/session/nakama_session_api.h"

// How the calls of the backend fail: with a value that says so, and a line in the log.
namespace Vestra::internal {

// The result of the deed; `otherwise` when it raises.
template <class T>
platform::Task<T> Attempt(platform::Task<T> deed, T otherwise, std::string complaint) {
  try {
    co_return co_await deed;
  } catch (const std::exception& error) {
    Debug::LogError(complaint + error.what());
  }
  co_return otherwise;
}
template <class T>
platform::Task<T> Attempt(platform::Task<T> deed, T otherwise) {
  try {
    co_return co_await deed;
  } catch (const std::exception&) {
    Debug::LogException();
  }
  co_return otherwise;
}

// For calls without a result: true when they come to their end.
inline platform::Task<bool> Done(platform::Task<> deed) {
  co_await deed;
  co_return true;
}

inline platform::Task<bool> SignedIn() {
  const platform::Ref<NakamaSessionApi> session = NakamaSessionApi::Instance;
  if (!session) co_return false;
  if (session->IsAuthenticated()) co_return true;
  co_return co_await session->Authenticate();
}

inline platform::Task<NakamaSessionApi::Connection> Connected() {
  return NakamaSessionApi::Instance->Connected();
}

// The payload of a successful answer. Every other answer raises, with its text behind the given one.
template <class T>
platform::Task<T> AskFor(std::string function, std::string question, int success, std::string complaint) {
  const auto answer = co_await NakamaSessionApi::Instance->CallFunction(function, question);
  if (answer.status_code != success || !answer.HasPayload()) {
    platform::Raise("{}{}", complaint, platform::ToJson(answer));
  }
  co_return answer.template PayloadAs<T>();
}

}  // namespace Vestra::internal
