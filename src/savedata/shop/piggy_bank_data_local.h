#pragma once

#include <string>

#include "savedata/record.h"

namespace Vestra {

class PiggyBankData final : public platform::Counted {
 public:
  static void Describe(platform::Description<PiggyBankData>);
  PiggyBankData() = default;
  PiggyBankData(std::string key, int level) : Key(std::move(key)), Level(level) {}

  std::string Key;  // its entry in the shop
  int CurrentAmount = 0;
  int Level = 0;

  void AddAmount(int value, int max);
};

// The piggy banks, one for each tab of the shop.
class PiggyBankDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PiggyBankDataLocal>);

  platform::OrderedMap<std::string, Record<PiggyBankData>> PiggyBankDatas;

  platform::Ref<PiggyBankData> GetData(std::string_view key) const { return Find(PiggyBankDatas, key); }
  int GetLevel(std::string_view key) const;         // of the bank in the same tab; -1 when there is none
  void SetData(const std::string& key, int level);  // an empty bank in place of the one in its tab

 private:
  const std::string* FindInTabOf(std::string_view key) const;
};

}  // namespace Vestra
