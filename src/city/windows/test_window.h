#pragma once

#include "city/windows/base_window.h"

namespace Ostrel {

// For trying out templates: two buttons that can be pressed and lead nowhere.
class TestWindow final : public BaseWindow {
 public:
  static void Describe(platform::Description<TestWindow>);

  void OnAddCliced() {}
  void OnAdd2Cliced() {}

 private:
  platform::Ref<BaseWindow> window2add, window2addt2;
};

}  // namespace Ostrel
