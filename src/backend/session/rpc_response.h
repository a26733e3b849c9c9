#pragma once

#include <optional>

#include "core/helpers/debug.h"
#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/net/backend_client.h"

namespace Vestra {

ENUM(RpcResponseCode, NotAuthenticated = -999, InvalidSession = -998, InvalidResponse = -997,
     PermissionDenied = -996, DenNameNotUnique = -995, DenFull = -994, NetworkNotReachable = -2,
     UnknownError = -1, Undefined = 0, Success = 1);

template <class T = void>
struct RpcResponse;

// What every function of the backend answers. Which status means success differs from function to function.
template <>
struct RpcResponse<void> {
  static void Describe(platform::Description<RpcResponse<void>>);

  int status_code = 0;
  platform::JsonValue payload;  // null when there is none

  static RpcResponse Read(std::string_view text);  // raises an UnreadableAnswer

  RpcResponseCode ResponseCode() const;
  bool HasPayload() const { return !payload.IsNull(); }

  // A payload of another shape raises an UnreadableAnswer.
  template <class T>
  T PayloadAs() const {
    try {
      return platform::FromJson<T>(payload.ToJson());
    } catch (const platform::Error& error) {
      throw platform::UnreadableAnswer(error.what());
    }
  }
};

// The same with a payload of a known shape.
template <class T>
struct RpcResponse {
  RpcResponseCode ResponseCode = RpcResponseCode::Undefined;
  std::optional<T> Data;

  static RpcResponse Create(RpcResponseCode code, T data) { return {code, std::move(data)}; }
  static RpcResponse EmptyResponse(RpcResponseCode code) { return {code, {}}; }

  // No text at all is a success without data; one that can't be read is none.
  static RpcResponse Deserialize(std::string_view text) {
    if (text.empty()) return EmptyResponse(RpcResponseCode::Success);
    try {
      const auto envelope = RpcResponse<>::Read(text);
      return Deserialize(envelope.payload, envelope.ResponseCode());
    } catch (const std::exception& error) {
      Debug::LogErrorFormat("[Nakama] [Dens] Failed to deserialize json with type {}: {}",
                            platform::ReadableName(typeid(T).name()), error.what());
      return EmptyResponse(RpcResponseCode::InvalidResponse);
    }
  }
  static RpcResponse Deserialize(int status_code, const platform::JsonValue& payload) {
    return Deserialize(payload, RpcResponse<>{status_code, {}}.ResponseCode());
  }
  static RpcResponse Deserialize(const platform::JsonValue& payload, RpcResponseCode code) {
    if (payload.IsNull()) return EmptyResponse(code);
    try {
      return Create(code, platform::FromJson<T>(payload.ToJson()));
    } catch (const std::exception&) {
      return EmptyResponse(RpcResponseCode::InvalidResponse);
    }
  }
};

}  // namespace Vestra
