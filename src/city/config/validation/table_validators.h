#pragma once

#include "city/config/entities/entity_tables.h"
#include "city/config/prices/bank_db.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/progress/actions_db.h"
#include "city/config/quests/cut_scene_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/validation/validator.h"

// What can be seen in the tables alone.
namespace Ostrel {

// A quest must not need a building before that can be had.
class BuildingIssuesValidator final : public Validator {
 public:
  BuildingIssuesValidator(const QuestsDB& questsDb, const BuildingsDB& buildingsDb,
                          const MapObjectsDB& mapObjectsDb)
      : questsDb(questsDb), buildingsDb(buildingsDb), mapObjectsDb(mapObjectsDb) {}

 protected:
  void ValidateInternal() override;

 private:
  const QuestsDB& questsDb;
  const BuildingsDB& buildingsDb;
  const MapObjectsDB& mapObjectsDb;
};

// Every entity stands on a page that the shop has.
class ShopPageValidator final : public Validator {
 public:
  ShopPageValidator(const DecorDB& decorDb, const BuildingsDB& buildingsDb)
      : decorDb(decorDb), buildingsDb(buildingsDb) {}

 protected:
  void ValidateInternal() override;

 private:
  void Check(const Entities& entities, std::string_view file);

  const DecorDB& decorDb;
  const BuildingsDB& buildingsDb;
};

// The store knows every product that the game sells.
class IapUndefinedValidator final : public Validator {
 public:
  IapUndefinedValidator(const MarketDataDb& marketData, const BankDB& bankDb, const ActionsDB& actionsDb)
      : marketData(marketData), bankDb(bankDb), actionsDb(actionsDb) {}

 protected:
  void ValidateInternal() override;

 private:
  const MarketDataDb& marketData;
  const BankDB& bankDb;
  const ActionsDB& actionsDb;
};

class IapDuplicationValidator final : public Validator {
 public:
  explicit IapDuplicationValidator(std::vector<std::string> values) : values(std::move(values)) {}

 protected:
  void ValidateInternal() override;

 private:
  std::vector<std::string> values;
};

class CutSceneValidator final : public Validator {
 public:
  explicit CutSceneValidator(const CutSceneDB& cutSceneDB) : cutSceneDB(cutSceneDB) {}

 protected:
  void ValidateInternal() override;

 private:
  const CutSceneDB& cutSceneDB;
};

}  // namespace Ostrel
