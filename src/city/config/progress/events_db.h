/*
 * Holds the parties of the clubs in the order of their rows. Each load drops the old list and
 * builds new ClubEvent objects, whose constructor does the checking.
 */
#pragma once

#include "city/config/configs_lib/item_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"

namespace Ostrel {

ENUM(ClubEventType, Club, Concert, Tennis, Volleyball, Football, RealityShow, Wedding, SoapOpera);

// A place for a guest of the party.
struct ClubSlot {
  int Cost;
  platform::Ptr<ItemResource> Bonus;
};

// A party that a club can hold.
class ClubEvent final : public platform::Counted {
 public:
  explicit ClubEvent(const ConfigsLib::DbEventItem& row);

  int Id;
  ClubEventType Type;
  // The BuildingId of the row.
  int EntityId;  // the club
  std::string LocalizationId, Background;
  std::vector<ClubSlot> Slots;
  platform::Ptr<ItemResource> Bonus;
  // Only the count of the payment is kept, not its type.
  int StartPrice;
  platform::TimeSpan Time;
  std::string Animation;
};

class EventsDB final : public ConfigDbHandler<ConfigsLib::DbEvents> {
 public:
  std::vector<platform::Ptr<ClubEvent>> Events;

 protected:
  void DbInitialized(bool) override {
    Events.clear();
    // Rows with the same id both stay in the list.
    for (const ConfigsLib::DbEventItem& row : Db) Events.push_back(platform::New<ClubEvent>(row));
  }
};

}  // namespace Ostrel
