#include "city/hud/widgets/entity_yield.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/economy/entities/production_helper.h"
#include "core/time/time_formatter.h"

namespace Ostrel {

using namespace platform;

EntityYield EntityYield::Of(const EntityData& kind) {
  if (!kind.BuildingData) return {};
  if (kind.BuildingData->Type == BuildingType::Factory)
    return {{FactoryProductionHelper::GetResourceRate(kind)}, {}};
  if (kind.BuildingData->Type == BuildingType::Club) {
    const Ptr<ClubEvent> party = TheDataBase().GetEventDataByBuildingId(kind.Id);
    return party ? EntityYield{{ClubProductionHelper::GetResourceRate(*party)}, party->Time} : EntityYield();
  }
  return kind.BuildingData->Productions.size() == 1 ? OfFirstProduction(kind) : EntityYield();
}

EntityYield EntityYield::OfFirstProduction(const EntityData& kind) {
  const Ptr<Production> production = kind.BuildingData->Productions.Find(1);
  return production ? EntityYield{ProductionHelper::GetResourceRates(production->Outcoming), production->Time}
                    : EntityYield();
}

std::string EntityYield::ForTimeText() const {
  return Time ? TimeFormatter::StaticTimeToString(*Time, "#FOR_TIME_MOBILE", StaticTimeFormat::NORMAL) : "";
}

std::optional<std::string> DecorBonusText(const EntityData& kind) {
  if (!kind.DecorData || !kind.DecorData->BonusData) return {};
  return Localization::LocEx("#DECOR_BONUS_MOBILE", kind.DecorData->BonusData->Percent);
}

}  // namespace Ostrel
