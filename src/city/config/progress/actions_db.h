#pragma once

#include "city/config/configs_lib/quest_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

// An offer: so much for so much, or for real money.
class ActionData final : public platform::Counted {
 public:
  explicit ActionData(const ConfigsLib::DbAction& row)
      : Id(row.Id), LimitPerDay(row.Limit), LimitTotal(row.LimitTotal) {
    if (!row.NeedResources.empty()) NeedResources = Resource::CreateAll(row.NeedResources);
    if (!row.Awards.empty()) Awards = Resource::CreateAll(row.Awards);
    if (row.Iap) GooglePlayIAP = row.Iap->GooglePlay, IosIAP = row.Iap->Ios;
    if (row.OldPrice) googlePlayOldPrice = row.OldPrice->GooglePlay;
  }

  int Id;
  int LimitPerDay, LimitTotal;
  std::optional<Resources> NeedResources, Awards;

  // Products of the stores; empty for none.
  std::string GooglePlayIAP, IosIAP;
  const std::string& IAP() const { return GooglePlayIAP; }
  const std::string& OldPrice() const { return googlePlayOldPrice; }  // it costs as much as the action did

 private:
  std::string googlePlayOldPrice;
};

class ActionsDB final : public ConfigDbHandler<ConfigsLib::DbActions> {
 public:
  Table<int, ActionData> allData;

 protected:
  void DbInitialized(bool) override {
    allData.clear();
    for (const ConfigsLib::DbAction& row : Db) allData.Add(row.Id, platform::New<ActionData>(row));
  }
};

}  // namespace Ostrel
