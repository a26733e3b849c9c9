#pragma once

#include "platform/object/errors.h"
#include "telemetry/kibana_logger.h"

namespace Ostrel {

// Tells the server of the city about errors that nobody caught, each once a run.
class CrashController final : public platform::Counted {
 public:
  ~CrashController() override { Stop(); }

  void Start(KibanaLogger& kibana);
  void Stop();

 private:
  static void OnLogLine(void* self, const platform::LogLine& line);

  platform::Ref<KibanaLogger> kibana_;
};

// For states that must not occur.
class ShouldNotHappenException : public platform::Error {
  using Error::Error;
};

}  // namespace Ostrel
