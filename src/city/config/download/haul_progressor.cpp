/*
 * Adds up the bytes of finished, running and expected downloads and sends the sums to its
 * subscribers. TraceRequest puts an attempt in requestItems, and Dispose takes it out again
 * through FinishRequest, which adds the bytes of a success to completedDownloadedBytes. A name
 * given to PreorderRequest holds its size in the total until an attempt under that name succeeds
 * or StopPreorderRequest drops it. Once both collections are empty and something was completed, an
 * empty state is sent and the sum starts again from zero.
 */
#include "city/config/download/haul_progressor.h"

#include <algorithm>

#include "core/helpers/file_helpers.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::FileSizeHelper;

DESCRIBE(HaulProgressor) { BASE(Component); }

std::string HaulProgressor::State::ToString() const {
  std::string text = FileSizeHelper::HumanReadableSize(static_cast<std::int64_t>(TotalDownloadedBytes)) +
                     " / " +
                     FileSizeHelper::HumanReadableSize(static_cast<std::int64_t>(TotalRequiredBytes)) + " [";
  for (const std::string& name : Names) {
    if (&name != &Names.front()) text += ", ";
    text += name;
  }
  return text += ']';
}

// --- One attempt

void HaulProgressor::RequestItem::Abort(std::string errorMessage) {
  // The message makes HasFailed true, but the item stays in the list until Dispose is called.
  ErrorMessage = std::move(errorMessage);
  Request->Abort();
}

void HaulProgressor::RequestItem::Dispose() {
  if (Instance) Instance->FinishRequest(*this);
}

std::string HaulProgressor::RequestItem::Name() const {
  if (!Reqname.empty()) return Reqname;
  const std::string& address = Request->Address();
  const std::size_t equals = address.rfind('=');
  return address.substr((equals == std::string::npos ? address.rfind('/') : equals) + 1);
}

// An attempt that still runs may show none of these marks, so it has to be aborted with a message
// before Dispose or it counts as a success.
bool HaulProgressor::RequestItem::HasFailed() const {
  return Request->IsRefused() || !Request->ErrorText().empty() || !ErrorMessage.empty();
}

// --- What is expected and what runs

void HaulProgressor::PreorderRequest(std::string reqname, std::uint32_t length) {
  const auto [item, isNew] = preorderItems.emplace(std::move(reqname), length);
  if (!isNew) Raise("HaulProgressor: {} is expected already", item->first);
}

void HaulProgressor::StopPreorderRequest(std::string_view reqname) {
  const auto found = preorderItems.find(reqname);
  if (found == preorderItems.end()) return;
  preorderItems.erase(found);
  CompleteWhenNothingIsLeft();
}

Ptr<HaulProgressor::RequestItem> HaulProgressor::TraceRequest(Ptr<HttpRequest> request, std::string reqname,
                                                              std::uint32_t length) {
  const auto item = New<RequestItem>(std::move(request), std::move(reqname), length);
  if (Instance) Instance->requestItems.push_back(item);
  return item;
}

void HaulProgressor::FinishRequest(RequestItem& item) {
  std::uint64_t downloaded = item.Request->Received();
  const std::string& error = item.Request->ErrorText();
  Log("HaulProgressor: FinishRequest: {} (downloaded={}; progress={}; error='{}')", item.Request->Address(),
      downloaded, item.Request->Progress(), error.empty() ? item.ErrorMessage : error);
  // A second Dispose, or one after CancelAllRequests, finds nothing to erase and must not count
  // the bytes again.
  if (std::erase(requestItems, Ptr(item)) == 0) return;
  if (item.HasFailed()) {
    Log("HaulProgressor: FinishRequest({}): error: skip preorder completeness", item.Name());
  } else {
    if (const auto expected = preorderItems.find(item.Name()); expected != preorderItems.end()) {
      // The expected size replaces the received one, so the total does not jump when the two
      // differ: 1000 bytes received for 1024 expected count as 1024.
      downloaded = expected->second;
      preorderItems.erase(expected);
    }
    completedDownloadedBytes += static_cast<std::uint32_t>(downloaded);
    if (downloaded > 0) NotifyCurrentState(item.Name());
  }
  CompleteWhenNothingIsLeft();
}

void HaulProgressor::CancelAllRequests() {
  Log("HaulProgressor: CancelAllRequests");
  // The list is emptied before the first Abort, so a Dispose that follows from it neither changes
  // the list during the walk nor counts.
  for (const Ptr<RequestItem>& item : std::exchange(requestItems, {})) item->Request->Abort();
  preorderItems.clear();
  CompleteLoading();
}

void HaulProgressor::OnDestroy() {
  Log("HaulProgressor: Dispose");
  CancelAllRequests();
  SingletonBehaviour::OnDestroy();
}

// --- What is told

void HaulProgressor::NotifyCurrentState(std::string_view finishReqName) {
  if (completedDownloadedBytes == 0 && preorderItems.empty() && requestItems.empty()) return;
  State state{.TotalDownloadedBytes = completedDownloadedBytes,
              .TotalRequiredBytes = completedDownloadedBytes};
  // Expected sizes count in full here, whether or not an attempt is running; Count therefore
  // leaves them out of the required bytes.
  for (const auto& [name, length] : preorderItems) state.TotalRequiredBytes += length;
  for (const Ptr<RequestItem>& item : requestItems) Count(*item, finishReqName.empty(), state);

  const bool isIdle = state.TotalDownloadedBytes == 0 && preorderItems.empty() && state.Names.empty();
  // Equal sums are held back, since the end is told by the empty state from CompleteLoading.
  if (state.TotalRequiredBytes == 0 || isIdle || state.TotalDownloadedBytes == state.TotalRequiredBytes)
    return;
  if (!finishReqName.empty() && std::ranges::find(state.Names, finishReqName) == state.Names.end()) {
    state.Names.emplace_back(finishReqName);
  }
  stateSubject.Send(state);
}

void HaulProgressor::Count(RequestItem& item, bool isFrame, State& state) const {
  const std::uint64_t downloaded = item.Request->Received();
  const float progress = item.Request->Progress();
  state.TotalDownloadedBytes += downloaded;
  if (progress >= 1 && downloaded == 0) return;
  if (isFrame) ++item.ProcessedCount;
  // An attempt without bytes is named only from its second frame on. Calls from FinishRequest do
  // not raise the count, as they are no frames.
  if (downloaded == 0 && item.ProcessedCount < 2) return;
  if (!IsPreordered(item.Name())) {
    // Without a known length the total follows from the share that is done: 500 bytes at 0.25 give
    // 2000.
    const bool isGuessed = item.Length == 0 && progress > 0;
    state.TotalRequiredBytes +=
        isGuessed ? static_cast<std::uint64_t>(static_cast<double>(downloaded) / progress) : item.Length;
  }
  state.Names.push_back(item.Name());
}

void HaulProgressor::CompleteWhenNothingIsLeft() {
  // When nothing was completed, no end is told: stopping the only expected name before any
  // download succeeds sends nothing.
  if (completedDownloadedBytes > 0 && preorderItems.empty() && requestItems.empty()) CompleteLoading();
}

void HaulProgressor::CompleteLoading() {
  completedDownloadedBytes = 0;
  stateSubject.Send({});
}

}  // namespace Ostrel
