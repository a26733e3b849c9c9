#pragma once

#include <map>
#include <optional>

#include "core/results/singletons.h"
#include "platform/net/http_request.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// Counts what is being downloaded and what is still to come, and tells it to the strip at the edge of the
// screen.
class HaulProgressor final : public Vestra::SingletonBehaviour<HaulProgressor> {
 public:
  static void Describe(platform::Description<HaulProgressor>);

  struct State {
    std::vector<std::string> Names;
    std::uint64_t TotalDownloadedBytes = 0, TotalRequiredBytes = 0;
    std::string ToString() const;  // "1.50 Kb / 20.00 Mb [configs.db, lang.zip]"
  };

  // One attempt to download something.
  class RequestItem final : public platform::Counted {
   public:
    RequestItem(platform::Ptr<platform::HttpRequest> request, std::string reqname, std::uint32_t length)
        : Request(std::move(request)), Reqname(std::move(reqname)), Length(length) {}

    const platform::Ptr<platform::HttpRequest> Request;
    const std::string Reqname;
    const std::uint32_t Length;  // 0 when it is not known
    std::string ErrorMessage;
    int ProcessedCount = 0;  // frames that have seen it

    void Abort(std::string errorMessage);
    void Dispose();  // the attempt is over

    std::string Name() const;  // without one of its own the last part of its address
    bool HasFailed() const;
  };

  // What is expected has the size that counts as still to come.
  bool IsPreordered(std::string_view reqname) const { return preorderItems.contains(reqname); }
  void PreorderRequest(std::string reqname, std::uint32_t length);
  void StopPreorderRequest(std::string_view reqname);

  // Where nobody counts, the item stands for itself.
  static platform::Ptr<RequestItem> TraceRequest(platform::Ptr<platform::HttpRequest> request,
                                                 std::string reqname, std::uint32_t length);
  void CancelAllRequests();

  // None when everything is there.
  platform::Stream<std::optional<State>> StateObservable() const { return stateSubject; }

 private:
  void OnUpdate() override { NotifyCurrentState({}); }
  void OnDestroy() override;

  void FinishRequest(RequestItem& item);
  void NotifyCurrentState(std::string_view finishReqName);
  void Count(RequestItem& item, bool isFrame, State& state) const;
  void CompleteWhenNothingIsLeft();
  void CompleteLoading();

  std::map<std::string, std::uint32_t, std::less<>> preorderItems;  // bytes by name
  std::vector<platform::Ptr<RequestItem>> requestItems;
  std::uint32_t completedDownloadedBytes = 0;
  platform::Subject<std::optional<State>> stateSubject;
};

}  // namespace Ostrel
