#pragma once

#include <optional>
#include <string>

#include "platform/data/json.h"

namespace Vestra {

// The player's ids on other platforms.
struct LoginPlatformId {
  const std::string Google, Apple, Facebook;
};

// A question to the merge game's HTTP API. Everyone tells who asks.
class IRequest {
 public:
  explicit IRequest(std::string url, const std::optional<LoginPlatformId>& platformLoginId = {});
  virtual ~IRequest() = default;

  const std::string url;  // absolute; not part of the question

  std::int64_t RequestTimestamp;  // Unix seconds
  std::optional<std::string> Header;
  std::string AppID = "lxdrukcxwr";
  std::string AppVersion;
  std::string UserID;
  std::string Platform;
  std::optional<std::string> Segments;
  std::string SDKVersion = "0.0.1";

  virtual std::string ToJson() const = 0;

  // The address of a command of the API.
  static std::string Command(std::string_view path);

 protected:
  // The members of a question come before those that all have.
  template <class T>
  static void DescribeSender(platform::Description<T> described) {
    described.Add("RequestTimestamp", &IRequest::RequestTimestamp).Named("requestTimestamp");
    described.Add("Header", &IRequest::Header).Named("header");
    described.Add("AppID", &IRequest::AppID).Named("appId");
    described.Add("AppVersion", &IRequest::AppVersion).Named("appVersion");
    described.Add("UserID", &IRequest::UserID).Named("userId");
    described.Add("Platform", &IRequest::Platform).Named("platform");
    described.Add("Segments", &IRequest::Segments).Named("segments");
    described.Add("SDKVersion", &IRequest::SDKVersion).Named("sdkVersion");
    described.Add("device_id", &IRequest::device_id);
    described.Add("version", &IRequest::version);
    described.Add("fb_uid", &IRequest::fb_uid);
    described.Add("gg_uid", &IRequest::gg_uid);
    described.Add("apple_uid", &IRequest::apple_uid);
  }

  std::string fb_uid, gg_uid, apple_uid;

 private:
  std::string device_id;
  int version;
};

// What the questions derive from: class VersionRequest final : public Request<VersionRequest>.
template <class T>
class Request : public IRequest {
 public:
  using IRequest::IRequest;
  std::string ToJson() const override { return platform::ToJson(static_cast<const T&>(*this)); }
};

// What all answers have in common.
struct Recv {
  static void Describe(platform::Description<Recv>);

  std::int64_t ResponseTimestamp = 0;
  std::optional<std::string> Header;
  std::optional<std::string> Status;
  std::optional<int> ResponseCode;

  bool result() const { return Status == "ok"; }
};

}  // namespace Vestra
