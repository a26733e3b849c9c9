#include "city/net/requests/wire_values.h"

namespace Ostrel {

using namespace platform;

Resources NetworkRequests::AwardsOf(const JsonObject& answer) {
  return Resource::DeserializeAwardsFromJsonObj(answer).value_or(Resources());
}

std::vector<int> NetworkRequests::IntsOf(const JsonObject& answer, std::string_view name) {
  std::vector<int> numbers;
  for (const JsonValue& number : answer[name].AsArray()) numbers.push_back(number.ToInt());
  return numbers;
}

}  // namespace Ostrel
