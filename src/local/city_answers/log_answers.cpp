/*
 * Writes the message of each "Log" question to the log and answers with an empty object.
 */
#include "local/city/city.h"
#include "platform/object/errors.h"

namespace Vestra {
namespace {

using namespace platform;

JsonObject KeepLogLine(LocalCity&, const JsonObject& data) {
  WriteLog(LogKind::Log, Format("The city's server was told: {}", data.GetText("message")));
  return {};
}

const CityAnswers logAnswers{{"Log", KeepLogLine}};

}  // namespace
}  // namespace Vestra
