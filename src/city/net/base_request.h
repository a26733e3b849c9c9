#pragma once

#include "city/net/net_response.h"
#include "city/net/request_method.h"
#include "core/codecs/json_util.h"
#include "core/results/callback.h"
#include "platform/loop/time.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class NetworkController;

ENUM(RequestActionType, execute, executeBatch);

// One message to the city's server. Whoever sent it hears exactly one result.
class BaseRequest : public platform::Counted {
 public:
  BaseRequest(RequestActionType requestActionType, platform::JsonObject data,
              Vestra::Callback<NetResponse> callback = {});

  const platform::JsonObject Data;               // what is added to it later is sent as well
  const platform::JsonObject RequestJsonObject;  // {"action", "data"}
  std::optional<NetResponse> Result;

  // The result, once.
  platform::Stream<NetResponse> Observe();

  // For the transport. An answer can fail when the request reads it: that error comes back.
  platform::Ptr<NetworkError> OnResponse(const platform::JsonObject& response);
  virtual void OnError(const platform::Ptr<NetworkError>& error);
  // As it leaves: the server wants every message numbered.
  virtual void AddMandatoryParams(NetworkController& session);

  // What it asks for, in logs and on error screens. Empty for the one that opens the session.
  virtual std::string DescribeMethods(std::string_view) const { return {}; }

  static int GetDeviceType();
  static std::string GetPlatform();

 protected:
  virtual platform::Ptr<NetworkError> ProcessResponse(const platform::JsonObject&) { return {}; }

 private:
  void OnResult(NetResponse result);

  Vestra::Callback<NetResponse> callback;
  std::optional<platform::Subject<NetResponse>> subject;
};

// One that belongs to an open session.
class SessionRequest : public BaseRequest {
 public:
  using BaseRequest::BaseRequest;
  void AddMandatoryParams(NetworkController& session) override;
};

// Calls one method of the server.
class Request : public SessionRequest {
 public:
  explicit Request(const RequestMethod& method, platform::JsonObject data = {},
                   Vestra::Callback<NetResponse> callback = {});

  const RequestMethod Method;
  platform::DateTime TimeAddToBatch;  // local
  bool IsUrgent = false;              // takes the current batch along at once

  std::string DescribeMethods(std::string_view) const override { return Method.ToString(); }
};

// One whose answer becomes a value. It is observed before it is sent.
template <class TResult>
class JsonRequest final : public Request {
 public:
  using Reader = TResult (*)(const platform::JsonObject& json);

  JsonRequest(const RequestMethod& method, platform::JsonObject data, Reader deserializeResult)
      : Request(method, std::move(data)), DeserializeResult(deserializeResult) {}

  const Reader DeserializeResult;
  // The value, once, or why it can't be read. After an error of the network nothing comes at all.
  platform::Stream<TResult> ObserveDeserialized() const { return results_; }

 protected:
  platform::Ptr<NetworkError> ProcessResponse(const platform::JsonObject& response) override {
    results_.Send(Read(response));
    results_.Complete();
    return {};
  }

 private:
  // Whoever waits for the value is told when it can't come.
  TResult Read(const platform::JsonObject& response) {
    std::exception_ptr why;
    try {
      return DeserializeResult(response);
    } catch (...) {
      why = std::current_exception();
    }
    results_.Fail(why);
    std::rethrow_exception(why);
  }

  platform::Subject<TResult> results_;
};

// Fills a described record from an answer, then lets it look at the whole answer.
template <class T>
T ReadContract(const platform::JsonObject& json) {
  T result = SimpleJsonHelper::DeserializeObject<T>(json);
  if constexpr (requires { result.PostProcess(json); }) result.PostProcess(json);
  return result;
}
template <class T>
using DataContractRequest = JsonRequest<T>;

}  // namespace Ostrel
