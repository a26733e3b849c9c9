/*
 * Makes drops from resource rows, turning percentages into a chance from 0 to 1 and keeping the
 * dates of the offer.
 */
#include "city/config/goods/loot.h"

#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;

Loot Loot::Create(const ConfigsLib::DbResource& row) {
  Loot loot(Ostrel::Resource::Create(row), 1, row.DateStart(), row.DateFinish());
  // The need-based chance goes first. A negative probability means none was given and leaves the
  // rate at 1, while 0 is a real chance of nothing.
  if (row.ProbabilityNeed) {
    if (row.Probability >= 0) LogWarning("probability and probabilityNeed both specified");
    loot.Rate = static_cast<float>(*row.ProbabilityNeed) / 100;
    loot.Need = row.Type == AwardType::item;
  } else if (row.Probability >= 0) {
    loot.Rate = static_cast<float>(row.Probability) / 100;
  }
  return loot;
}

std::vector<Loot> Loot::CreateAll(const std::vector<ConfigsLib::DbResource>& rows) {
  std::vector<Loot> drops;
  for (const ConfigsLib::DbResource& row : rows) drops.push_back(Create(row));
  return drops;
}

}  // namespace Ostrel
