/*
 * Runs the developer checks over the loaded tables in two rounds. The composite of validators
 * comes first, and a standard exception from it is only logged; then the quest, stickerbook and
 * sticker tables validate themselves, and their exceptions reach the caller.
 */
#include "city/config/validation/complex_validator_handler.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/prices/market_data_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/stickers/stickerbook_data.h"
#include "city/config/stickers/stickers_db.h"
#include "city/config/validation/quest_validators.h"
#include "city/config/validation/table_validators.h"

namespace Ostrel {

using namespace platform;

void ComplexValidatorHandler::Validate() {
  const DataBaseController& tables = TheDataBase();
  const MarketDataDb& market = MarketDataDb::Instance();
  // Kept apart by platform, so that each list goes to a duplication validator of its own.
  std::vector<std::string> android, ios;
  for (const auto& product : market.Db.Elements) {
    android.push_back(product.ProductIdAndroid);
    ios.push_back(product.ProductIdIos);
  }
  const CompositeValidator validators(
      {New<MakeProductionRemoveFlagChecker>(*tables.QuestsDB),
       New<QuestsItemReferenceValidator>(*tables.QuestsDB, *tables.ItemsDB, *tables.CraftDB),
       New<BuildingIssuesValidator>(*tables.QuestsDB, *tables.BuildingsDb, *tables.MapObjectsDb),
       New<ShopPageValidator>(*tables.DecorDb, *tables.BuildingsDb),
       New<IapUndefinedValidator>(market, *tables.BankDB, *tables.actionsDB),
       New<IapDuplicationValidator>(std::move(android)), New<IapDuplicationValidator>(std::move(ios)),
       New<CutSceneValidator>(*tables.CutSceneDB), New<Qvd12849>(*tables.ItemsDB)});
  try {
    validators.ValidateOrFail("Fix all reported issues before continue.");
  } catch (const std::exception& error) {
    LogError("{}", error.what());
  }
  // These stand outside the try: the first that raises ends the function, and those after it do
  // not run.
  tables.QuestsDB->Validate();
  tables.StickerbookData->Validate();
  tables.StickersDB->Validate();
}

}  // namespace Ostrel
