/*
 * Keeps at most one piggy bank for each tab of the shop. Banks are stored by their shop key, but
 * the level is asked for and a bank replaced by tab, which the shop's table gives for a key.
 */
#include "savedata/shop/piggy_bank_data_local.h"

#include <algorithm>

#include "platform/object/described.h"
#include "savedata/tables/shop/data_shop.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PiggyBankData) { FIELDS(Key, CurrentAmount, Level); }
DESCRIBE(PiggyBankDataLocal) { FIELDS(PiggyBankDatas); }

// Summed in 64 bits, so a large value cannot overflow before the clamp. With 90 in the bank and a
// max of 100, adding 20 gives 100 and adding -200 gives 0. A negative max counts as 0, as clamp
// needs its bounds in order.
void PiggyBankData::AddAmount(int value, int max) {
  const std::int64_t amount = std::int64_t{CurrentAmount} + value;
  CurrentAmount = static_cast<int>(std::clamp<std::int64_t>(amount, 0, std::max(max, 0)));
}

// The key of the bank that lies in the same tab.
const std::string* PiggyBankDataLocal::FindInTabOf(std::string_view key) const {
  const auto entry = DataShop::GetData(key);
  if (!entry) return nullptr;
  // Banks whose own key is no longer in the table are passed over. The result points at a key
  // inside the map and dies with that entry.
  for (const auto& [other, bank] : PiggyBankDatas) {
    const auto otherEntry = DataShop::GetData(other);
    if (otherEntry && otherEntry->TabID == entry->TabID) return &other;
  }
  return nullptr;
}

int PiggyBankDataLocal::GetLevel(std::string_view key) const {
  const std::string* bank = FindInTabOf(key);
  return bank ? GetData(*bank)->Level : -1;
}

void PiggyBankDataLocal::SetData(const std::string& key, int level) {
  // The key is copied because former points into the very entry that erase destroys.
  if (const std::string* former = FindInTabOf(key)) PiggyBankDatas.erase(std::string(*former));
  PiggyBankDatas[key] = Record(New<PiggyBankData>(key, level));
}

}  // namespace Vestra
