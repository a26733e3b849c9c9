#include "ui/screens/no_money_note.h"

#include "core/constants/own_servers.h"
#include "core/constants/settings.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

bool TakesNoMoney() { return IsAnsweredInside(EnvironmentData::ProductionEnv().PaymentUrl); }

DESCRIBE(NoMoneyNote) {
  BASE(Component);
  FIELDS(title, note);
}

void NoMoneyNote::ShowWith(const Component& price) {
  const Ref<NoMoneyNote> window = price.Object().FindAbove<NoMoneyNote>(Inactive::Include);
  if (!window || !TakesNoMoney() || window->note->Object().IsSwitchedOn()) return;
  window->note->Object().SetActive(true);
  if (const auto& title = window->title)
    title->SetLength(Axis::Vertical, title->Height() - window->note->Height());
}

}  // namespace Vestra
