/*
 * Builds a club event from its row: the type follows from the id, the bonuses become item
 * resources, and an event without a price raises.
 */
#include "city/config/progress/events_db.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbEventItem;

namespace {

ClubEventType TypeOf(int event) {
  using enum ClubEventType;
  // The id is the index, and entry 0 is just a filler: 10 gives SoapOpera, while 0, 11 or a
  // negative id falls back to Club.
  constexpr ClubEventType types[] = {Club,        Club,    Concert, Tennis, Volleyball, Football,
                                     RealityShow, Wedding, Club,    Club,   SoapOpera};
  return event > 0 && event < static_cast<int>(std::size(types)) ? types[event] : Club;
}

Ptr<ItemResource> BonusOf(const std::optional<DbEventItem::DbOneResource>& bonus, int event) {
  return ItemResource::Create(bonus ? bonus->Resource : std::nullopt,
                              Format("a bonus of club event {}", event));
}

}  // namespace

ClubEvent::ClubEvent(const DbEventItem& row)
    : Id(row.Id),
      Type(TypeOf(row.Id)),
      EntityId(row.BuildingId),
      LocalizationId(row.LocalizationId),
      Background(row.UiMobileBackground),
      Bonus(BonusOf(row.Bonus, row.Id)),
      Time(TimeSpan::Seconds(row.Time)) {
  for (const DbEventItem::DbSlot& slot : Given(row.Slots, "slots"))
    Slots.push_back({slot.Cost, BonusOf(slot.Bonus, row.Id)});
  // Both levels are optional, so this must stand before the count is read.
  if (!row.PaymentMethod || !row.PaymentMethod->Resource) Raise("club event {} has no price", row.Id);
  StartPrice = row.PaymentMethod->Resource->Count;
}

}  // namespace Ostrel
