#pragma once

#include "city/config/configs_lib/progress_tables.h"
#include "city/config/database/config_db_handler.h"

// Tables of one row each, which hold for all players.
namespace Ostrel {

class ConstantsDB final : public ConfigDbHandler<ConfigsLib::DbConstants> {
 public:
  static constexpr platform::TimeSpan DecorLifetime =
      platform::TimeSpan::Hours(72);  // of decorations that wither
  int EnergyAdReward() const { return Db.EnergyAdReward; }
  platform::TimeSpan FriendHelpTime() const { return Db.FriendHelpTime(); }  // that a friend's help saves

 protected:
  void DbInitialized(bool validate) override;
};

// What the windows of the two energies offer.
class EnergyClientDB final : public ConfigDbHandler<ConfigsLib::DbEnergyClient> {
 public:
  const ConfigsLib::EnergyUiData& Basic() const { return Db.Basic; }
  const ConfigsLib::EnergyUiData& Expedition() const { return Db.Expedition; }
};

class FriendLimitsDB final : public ConfigDbHandler<ConfigsLib::DbFriendLimits> {
 public:
  int MaxFriendsCount() const { return Db.MaxFriendsCount; }
};

}  // namespace Ostrel
