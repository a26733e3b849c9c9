#pragma once

#include "platform/object/implements.h"
#include "ui/popups/indicator.h"

namespace Vestra {

// The busy indicator without its picture.
struct CountingIndicator final : platform::Implements<IIndicator> {
  void Inc() override { ++count; }
  void Dec() override { --count; }
  void Clear() override { count = 0; }
  int count = 0;
};

}  // namespace Vestra
