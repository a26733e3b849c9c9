#pragma once

#include <string>

#include "platform/data/json.h"

// Each season has a record, which gives way to that of the next one. But perhaps the device's clock is only
// wrong for a while. So the record before is kept as a text, in the member `Left` of the present one, and the
// player goes on with it when its own time is back.
namespace Vestra {

template <class T>
std::string TextToLeave(T& record) {
  record.Left.clear();  // else all seasons that ever were would be kept
  return platform::ToJson(record);
}

template <class T, class Test>
platform::Ptr<T> LeftBehind(const T& record, Test isItsTime) {
  if (record.Left.empty()) return {};
  const auto left = platform::FromJson<platform::Ptr<T>>(record.Left);
  return isItsTime(*left) ? left : nullptr;
}

}  // namespace Vestra
