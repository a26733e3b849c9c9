/*
 * Collects requests in a queue, sends them to the server as batches and deals the answers out to
 * the members. DoBatchAction queues a request, and TryToSend decides by age whether the batch
 * leaves now or after a wait. SendCurrentBatch takes the oldest requests from the queue, and its
 * callback looks at the queue again after a success. Answers are matched to members by position
 * alone, so the order of a batch must not change once it is built.
 */
#include "city/net/batching.h"

#include <algorithm>

#include "city/net/network.h"
#include "city/net/network_controller.h"
#include "platform/text/texts.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

JsonObject DataOf(const std::vector<Ptr<Request>>& requests) {
  const JsonArray batch;
  for (const Ptr<Request>& request : requests) batch.Add(request->Data);
  return {{"batchlist", batch}};
}

// The server writes an empty object as [].
JsonObject AnswerIn(const JsonValue& element) {
  return element.Kind() == JsonKind::Object ? element.AsObject() : JsonObject();
}

// Whoever hears an answer does so inside the reading of it. What goes wrong there is a slip of the game: the
// server has done its part, so that member fails alone, and play goes on.
Ptr<NetworkError> Hand(Request& member, const JsonValue& element) {
  try {
    return member.OnResponse(AnswerIn(element));
  } catch (...) {
    Vestra::Report::Error(std::current_exception());
    const Ptr<NetworkError> error =
        New<ClientError>(Format("{} while processing response for '{}'. Response: {}", CurrentErrorText(),
                                member.Method.ToString(), element.ToJson()));
    // If the member had its result before a listener threw, this changes nothing, as OnResult
    // keeps the first one.
    Fence([&] { member.OnError(error); });
    return {};
  }
}

}  // namespace

// The base is initialised before the member, so DataOf reads the list before it is moved away.
BatchRequest::BatchRequest(std::vector<Ptr<Request>> requests, Vestra::Callback<NetResponse> callback)
    : SessionRequest(RequestActionType::executeBatch, DataOf(requests), std::move(callback)),
      requests(std::move(requests)) {}

void BatchRequest::AddMandatoryParams(NetworkController& session) {
  // Members take their numbers in queue order, before the batch takes its own. The batch was built
  // earlier, but it shares their Data and so carries the numbers.
  for (const Ptr<Request>& request : requests) request->Data.Set("msgidx", session.NextMsgIndex());
  SessionRequest::AddMandatoryParams(session);
}

std::string BatchRequest::DescribeMethods(std::string_view separator) const {
  return Joined(requests, separator, [](const Ptr<Request>& request) { return request->Method.ToString(); });
}

// Those who have their answer already hear nothing of it.
void BatchRequest::OnError(const Ptr<NetworkError>& error) {
  for (const Ptr<Request>& request : requests) Fence([&] { request->OnError(error); });
  SessionRequest::OnError(error);
}

Ptr<NetworkError> BatchRequest::ProcessResponse(const JsonObject& response) {
  // Errors in the form of the answer return before a member has heard anything; OnResponse then
  // passes them to OnError, which tells them all.
  const JsonValue* answers = response.Find("batchResponse");
  if (!answers) return New<ServerError>("Doesn't include 'batchResponse\" key.");
  if (answers->IsNull()) return New<ServerError>("'batchResponse\" value is null.");
  // Anything but an array is treated as empty and so fails the count below.
  const JsonArray elements = answers->Kind() == JsonKind::Array ? answers->AsArray() : JsonArray();
  if (elements.Size() != requests.size())
    return New<ServerError>("Invalid responses count in batch response.");

  // The server has done all of them, so each hears its own answer, whatever becomes of the others.
  Ptr<NetworkError> first;
  for (std::size_t i = 0; i < requests.size(); ++i) {
    const Ptr<NetworkError> error = Hand(*requests[i], elements[i]);
    // Only the first error is returned for the whole batch; the members have heard their own by
    // then.
    if (!first) first = error;
  }
  return first;
}

void BatchingController::DoBatchAction(Ptr<Request> request) {
  request->TimeAddToBatch = DateTime::Now();
  // Appended at the end, so the front is the oldest and the back the newest, as TryToSend assumes.
  batchingMethods.push_back(std::move(request));
  if (!network->IsInProcess()) TryToSend();
}

void BatchingController::TryToSend() {
  if (batchingMethods.empty()) return;
  const auto age = [now = DateTime::Now()](const Ptr<Request>& request) {
    return static_cast<float>((now - request->TimeAddToBatch).TotalSeconds());
  };
  const float newest = age(batchingMethods.back());
  // Each new request prolongs the wait, as it becomes the newest; the age of the oldest limits how
  // long that can go on.
  if (age(batchingMethods.front()) > MAX_SECONDS_WAIT || newest > MIN_SECONDS_WAIT) return SendCurrentBatch();
  // Replaces a wait already running, so there is one at a time. If the minimum were 2 seconds and
  // the newest 0.5 old, the new wait would be 1.5.
  StopWaiting();
  // The device's clock may have been put back.
  waitBatchRoutine = SendAfter(MIN_SECONDS_WAIT - std::max(0.0f, newest)).OwnedBy(netController);
}

Task<> BatchingController::SendAfter(float seconds) {
  co_await UnscaledSeconds(seconds);
  // Cleared first, because SendCurrentBatch calls StopWaiting, which would otherwise stop the very
  // task that is running.
  waitBatchRoutine = nullptr;
  SendCurrentBatch();
}

void BatchingController::StopWaiting() {
  if (const auto waiting = std::exchange(waitBatchRoutine, nullptr)) waiting->Stop();
}

void BatchingController::SendAll() {
  while (!batchingMethods.empty()) SendCurrentBatch();
}

void BatchingController::SendCurrentBatch() {
  StopWaiting();
  if (batchingMethods.empty()) return;
  // At most MAX_BATCHING_PER_MSG go, the oldest first; the rest stay queued for the next batch.
  const auto end =
      batchingMethods.begin() + std::min<std::ptrdiff_t>(MAX_BATCHING_PER_MSG, batchingMethods.size());
  std::vector<Ptr<Request>> leaving(batchingMethods.begin(), end);
  // Off the queue before sending, so a request queued or a batch sent during SendRequest can't
  // take them a second time.
  batchingMethods.erase(batchingMethods.begin(), end);
  network->SendRequest(New<BatchRequest>(
      std::move(leaving), Vestra::Callback<NetResponse>(this, [this](const NetResponse& result) {
        // After an error nothing follows by itself; what is still queued waits for the next
        // DoBatchAction or SendAll.
        if (!result.Error) TryToSend();
      })));
}

}  // namespace Ostrel
