#pragma once

#include <optional>

#include "city/net/net_status.h"
#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace Ostrel {

// What went wrong with a request. Each kind ends the connection with a status of its own.
class NetworkError : public platform::Counted {
 public:
  explicit NetworkError(std::string msg) : Msg(std::move(msg)) {}

  const std::string Msg;
  virtual NetStatus Status() const = 0;
  virtual std::string ToString() const = 0;
};

ENUM(RequestErrorGroup, Unknown, Network, ProxyResponce);

// There was no answer at all.
class SystemError final : public NetworkError {
 public:
  SystemError(RequestErrorGroup group, std::string msg, std::string exceptionInfo)
      : NetworkError(std::move(msg)), ErrorGroup(group), ExceptionInfo(std::move(exceptionInfo)) {}

  const RequestErrorGroup ErrorGroup;
  const std::string ExceptionInfo;
  NetStatus Status() const override;
  std::string ToString() const override;
};

// The codes with which the server refuses a request.
namespace NetEnums {
inline constexpr int ERROR_SESSION = 1;
inline constexpr int ERROR_SIGN = 2;
inline constexpr int ERROR_BANNED = 3;
inline constexpr int ERROR_MSGINDX = 4;
inline constexpr int ERROR_TECH_WORK = 5;
inline constexpr int ERROR_CHECK_PAYMENT = 6;
inline constexpr int ERROR_WRONG_VERSION = 22;
}  // namespace NetEnums

// The server refused, or answered what nobody can read.
class ServerError final : public NetworkError {
 public:
  explicit ServerError(std::string msg, std::optional<int> code = {},
                       std::optional<platform::JsonObject> additionalData = {})
      : NetworkError(std::move(msg)), Code(code), AdditionalData(std::move(additionalData)) {}

  const std::optional<int> Code;
  const std::optional<platform::JsonObject> AdditionalData;
  std::string DataText() const;  // as JSON; empty without data
  NetStatus Status() const override;
  std::string ToString() const override;
};

// The game itself could not take a good answer.
class ClientError final : public NetworkError {
 public:
  using NetworkError::NetworkError;
  NetStatus Status() const override { return NetStatus::ClientException; }
  std::string ToString() const override;
};

// Somebody else answered: a hotel's sign-in page, a proxy.
class ProxyResponce final : public NetworkError {
 public:
  using NetworkError::NetworkError;
  NetStatus Status() const override { return NetStatus::ProxyResponse; }
  std::string ToString() const override;
};

// What became of a request: an error, or the server's answer.
struct NetResponse {
  platform::Ptr<NetworkError> Error;
  std::optional<platform::JsonObject> Response;
};

}  // namespace Ostrel
