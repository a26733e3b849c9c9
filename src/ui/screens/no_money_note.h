#pragma once

#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

// Whether all that the store sells is a gift: no address of a real one is set.
bool TakesNoMoney();

// The line that says so, in a window under its title. It comes with the first price in money.
class NoMoneyNote final : public platform::Component {
 public:
  static void Describe(platform::Description<NoMoneyNote>);

  static void ShowWith(const platform::Component& price);

 private:
  platform::Ref<platform::RectTransform> title, note;
};

}  // namespace Vestra
