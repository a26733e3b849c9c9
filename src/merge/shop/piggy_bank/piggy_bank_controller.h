#pragma once

#include <string>
#include <vector>

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/object/implements.h"
#include "platform/object/ordered_map.h"

namespace platform {
class RectTransform;
}

namespace Vestra {

class ScreenController;
class UserData;

// What a bank has gained since the player last saw the lobby.
struct PiggyBankEffectData {
  bool isSuccess = false;  // the latest gain found room
  int fromValue = 0;       // what he has spent,
  int toValue = 0;         // and the points that it made
};

// Offers that grow while the player plays: who buys one gets its points for the event that runs. There is one
// bank for each tab; they are known by their shop keys.
class PiggyBankController final : public platform::Implements<platform::IInitialize> {
 public:
  enum class PointEarnType { ConsumeEnergy = 1, MergeItem };

  static inline platform::Ref<PiggyBankController> Instance;
  PiggyBankController() { Instance = *this; }
  void Initialize() override;

  void SetPiggyBank(const std::string& key);  // an empty one, a level above the last of its tab
  void AddAmount(int value, PointEarnType earnType);
  void SetPoints();  // the gains fly to their buttons

  int GetPoints(std::string_view DataKey) const;
  bool IsPiggyBankMax(std::string_view DataKey) const;
  bool IsPiggyBankPurchasable(std::string_view DataKey) const;
  static std::vector<std::string> GetAvailablePiggyBankList();

 private:
  platform::Need<UserData> _userData;
  platform::NeedLater<ScreenController> _screenManager;
  platform::NeedIfAny<platform::RectTransform> _transformParent{ZenId::RectTransformGetEffectParent};
  platform::OrderedMap<std::string, PiggyBankEffectData> _tempEarnPoint;  // by tab
};

}  // namespace Vestra
