#pragma once

#include <vector>

#include "city/net/base_request.h"
#include "platform/loop/task.h"

namespace Ostrel {

class Network;

// Several requests in one message.
class BatchRequest final : public SessionRequest {
 public:
  BatchRequest(std::vector<platform::Ptr<Request>> requests, Vestra::Callback<NetResponse> callback = {});

  const std::vector<platform::Ptr<Request>>& Requests() const { return requests; }

  void OnError(const platform::Ptr<NetworkError>& error) override;
  void AddMandatoryParams(NetworkController& session) override;
  std::string DescribeMethods(std::string_view separator) const override;

 protected:
  platform::Ptr<NetworkError> ProcessResponse(const platform::JsonObject& response) override;

 private:
  const std::vector<platform::Ptr<Request>> requests;
};

// Gathers requests, since one tap of the player often makes several. They leave together when nothing was
// added for a moment, and a steady stream of them leaves now and then.
class BatchingController final : public platform::Counted {
 public:
  static constexpr int MAX_BATCHING_PER_MSG = 9;
  static constexpr float MIN_SECONDS_WAIT = 1.5f;  // since the newest
  static constexpr float MAX_SECONDS_WAIT = 5;     // since the oldest

  BatchingController(NetworkController& netController, Network& network)
      : netController(netController), network(network) {}

  void DoBatchAction(platform::Ptr<Request> request);
  // The oldest of them at once. What does not fit into one message waits on.
  void SendCurrentBatch();
  void SendAll();

 private:
  void TryToSend();
  platform::Task<> SendAfter(float seconds);
  void StopWaiting();

  platform::Ref<NetworkController> netController;
  platform::Ref<Network> network;
  std::vector<platform::Ptr<Request>> batchingMethods;  // the oldest first
  platform::Ptr<platform::Job> waitBatchRoutine;
};

}  // namespace Ostrel
