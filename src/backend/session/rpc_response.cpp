/*
 * Reads the envelope around a function's answer and turns its status number into a named code.
 * Text that can't be read leaves as an UnreadableAnswer, while an unknown number is logged and
 * becomes Undefined.
 */
#include "backend/session/rpc_response.h"

namespace Vestra {

using namespace platform;

DESCRIBE(RpcResponse<void>) { FIELDS(status_code, payload); }

RpcResponse<void> RpcResponse<void>::Read(std::string_view text) {
  try {
    // The text null is valid JSON, and no answer.
    if (auto response = FromJson<std::optional<RpcResponse>>(text)) return std::move(*response);
    // Caught just below, so null fails in the same way as broken JSON.
    Raise("null");
  } catch (const Error& error) {
    throw UnreadableAnswer(error.what());
  }
}

RpcResponseCode RpcResponse<void>::ResponseCode() const {
  if (NamesOf<RpcResponseCode>().Find(status_code)) return static_cast<RpcResponseCode>(status_code);
  Debug::LogErrorFormat("[Nakama] Undefined response code: {}", status_code);
  return RpcResponseCode::Undefined;
}

}  // namespace Vestra
