#pragma once

#include "core/constants/items.h"
#include "lobby/events/pass_track.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"

namespace Vestra {

class EnergyController;
class GDESeasonPassData;
class MergeBoardController;
class ProductBuffController;
class SeasonPassLocal;
class SeasonPassQuestController;
class SeasonPassStepController;
class UserData;

// The player's own season: it begins when he has done its order, and lasts a number of days from then.
// It changes the save, but never stores it.
class SeasonPassController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<SeasonPassController> Instance;
  static constexpr std::string_view ShopKey = "WinterSeasonPass_0";
  static constexpr int FirstDialogue = 20211220;

  SeasonPassController() { Instance = *this; }
  void Initialize() override;

  const platform::Property<bool>& IsEnableSeasonPass() const { return _seasonPassDateValid; }
  bool IsShowLobbyIcon() const;  // it runs, or gifts are left
  // The player may still stand on the season's board when it ends: what belongs there is of no more use.
  bool IsOutlived(ItemType item) const;
  const platform::Property<bool>& IsVip() const;
  const platform::Property<int>& CurrentExp() const;
  platform::TimeSpan GetRemainTime() const;
  platform::DateTime GetEndTime() const;

  // All that the season before has left is dropped, also its board.
  void SetSeason(const GDESeasonPassData& data);
  void SetSeason(std::string name, platform::DateTime start, platform::DateTime end);
  void EndSeason();
  void AddExp(int exp);
  void SetVip();

  // --- Other passes, by their keys

  INNER_ENUM(PassEventType, None, LobbyEvent, PeriodicalEvent);
  static PassEventType GetPassType(std::string_view dataKey);
  static platform::DateTime GetPassStartTime(const std::string& dataKey);  // unset for one that never began

  // These know only the passes of the lobby's events.
  static std::optional<platform::Property<int>> GetPassEXP(const std::string& key);
  static bool IsPassVip(const std::string& key);
  static platform::SignalStream GetObservablePassReceived(const std::string& key);
  static bool CanGetReward(const std::string& key, int step, bool isVip, bool checkIsVip);
  static SeasonPassStepState GetStepState(const std::string& dataKey, int step);
  static bool AcceptReward(const std::string& dataKey, int step, bool isVip);

 private:
  SeasonPassLocal& Saved() const;
  void MendStart(const GDESeasonPassData& data);  // after the device's clock was wrong
  void CheckSeason();
  platform::Task<> PlayFirstDialogue();

  platform::Need<UserData> _userData;
  platform::NeedLater<SeasonPassStepController> _stepManager;
  platform::NeedLater<SeasonPassQuestController> _questManager;
  platform::NeedLater<ProductBuffController> _productBuffManager;
  platform::NeedLater<EnergyController> _energyManager;
  platform::NeedLater<MergeBoardController> boards_;
  platform::Property<bool> _seasonPassDateValid;
};

}  // namespace Vestra
