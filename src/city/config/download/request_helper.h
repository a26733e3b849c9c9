#pragma once

#include "city/config/download/enumerable_cycler.h"
#include "platform/loop/task.h"
#include "platform/net/http_request.h"

namespace Ostrel {

// Downloads one file from the first place that has it. It asks one root after the other, gives up on those
// that fail or fall silent, and begins again some times before it reports that there is no way.
class RequestHelper : public platform::Counted {
 public:
  // The name is that of the published file; each root is followed by it.
  RequestHelper(std::string requestName, std::uint32_t requestLength, std::vector<std::string> roots,
                int startIdx)
      : _requestName(std::move(requestName)),
        _requestLength(requestLength),
        roots_(std::move(roots), startIdx) {}

  // True as soon as an answer was accepted.
  platform::Task<bool> WaitRequest();
  int CurrentIndex() const { return roots_.CurrentIndex(); }  // of the root that has served it

 protected:
  // Takes what came; false when it cannot be used. Says why in the error log.
  virtual bool ProcessDoneRequest(const platform::HttpRequest& request) = 0;

  // None after a failure, which is in the error log then.
  const std::string* GetData(const platform::HttpRequest& request);
  void ErrorLog(const platform::HttpRequest& request, std::string_view handlerName,
                std::string_view errorType, std::string_view errorMessage);

  const std::string _requestName;

 private:
  platform::Task<bool> TryRoot(std::string root);
  bool HandleRequestError(const platform::HttpRequest& request, std::string_view handlerName);
  void ReportFailure() const;

  const std::uint32_t _requestLength;
  EnumerableCycler<std::string> roots_;
  int _retryIdx = 0;
  double _startTime = 0, lastWaitTime_ = 0;
  std::string _errorsLog;
};

}  // namespace Ostrel
