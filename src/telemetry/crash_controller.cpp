/*
 * Listens to the log and passes exception lines, with their stacks, to the KibanaLogger given at
 * Start.
 */
#include "telemetry/crash_controller.h"

namespace Ostrel {

using namespace platform;

void CrashController::Start(KibanaLogger& kibana) {
  // Keeps a repeated Start from registering the listener twice.
  Stop();
  kibana_ = kibana;
  AddLogListener(&OnLogLine, this);
}

void CrashController::Stop() { RemoveLogListener(&OnLogLine, this); }

void CrashController::OnLogLine(void* self, const LogLine& line) {
  const Ref<KibanaLogger>& kibana = static_cast<CrashController*>(self)->kibana_;
  if (line.kind == LogKind::Exception && kibana) kibana->LogOnce(line.text, line.stack, LogLevel::critical);
}

}  // namespace Ostrel
