#include "merge/economy/energy_buff_local.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(EnergyBuffLocal) {
  FIELDS(huoli_wuqiongStart, huoli_wuqiongEnd, EnergyIncMaxCountStart, EnergyIncMaxCountEnd, Clock);
}
DESCRIBE(ProductBuffLocal) { FIELDS(ProductBuffStart, ProductBuffEnd, BuffPer); }

}  // namespace Vestra
