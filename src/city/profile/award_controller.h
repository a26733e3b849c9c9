#pragma once

#include <optional>

#include "city/config/resource.h"
#include "core/results/callback.h"
#include "platform/object/math.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

ENUM(ShowAwardType, window, drop, hand, immediately, none);

class Award;
class AwardPart;
class BaseWindow;
class Entity;
class FullScreenAwardController;
class MapAward;

// Where the parts of an award in a window come from and fly to. What it leaves open goes the usual way.
class AwardRoute : public platform::Counted {
 public:
  virtual std::optional<platform::Vector3> DestinationOf(const AwardPart&) const { return {}; }
  // The object of the window of which a copy flies, from where that object stands.
  virtual platform::Ref<platform::SceneObject> TemplateOf(const AwardPart&) const { return {}; }
};

// Shows what the server has granted, and credits it to the player as it arrives. It sends nothing.
class AwardController final : public platform::Counted {
 public:
  AwardController();  // by the map's controller, when the windows' manager and the map stand
  static inline platform::Ref<AwardController> Instance;

  const platform::Ptr<Ostrel::FullScreenAwardController> FullScreenAwardController;

  // An award that drops can be handed over instead, to be released later.
  using ManualDrop = Vestra::Callback<platform::Ptr<MapAward>>;
  static void GiveAwards(const Resources& awards, ShowAwardType showType,
                         const ManualDrop& onManualDrop = {});
  // Entities are placed one by one, the rest drops. True when there is anything to place.
  static bool GiveAwardsInHand(const Resources& awards);

  // --- On the map; from the middle of the view when no place is named

  platform::Ptr<MapAward> GiveAwards(const Resources& awards, bool release = true,
                                     Vestra::Callback<> onAllPartsReleased = {});
  void GiveAwards(const Resources& awards, platform::Vector3 position);
  platform::Ptr<MapAward> GiveSingleAward(platform::Ptr<Resource> award,
                                          std::optional<platform::Vector3> position = {});
  platform::Ptr<MapAward> GiveStickerAward(int stickerId);
  // They fly and credit nothing. Empty without somebody who waits for the first.
  platform::Ptr<MapAward> GiveFakeAwards(const Resources& awards, Vestra::Callback<> onFirstPartReleased,
                                         bool release);
  // At the building, if it can be seen: one's own, or a friend's.
  void GiveBuildingAwards(const Resources& awards, int sceneId, bool ofFriend = false);

  // --- Inside a window: divided into parts, or each resource as one

  void GiveAwards(const Resources& awards, BaseWindow& window, std::optional<platform::Vector3> position = {},
                  platform::Ptr<AwardRoute> route = {});
  void GiveSingleAwards(const Resources& awards, BaseWindow& window,
                        std::optional<platform::Vector3> position = {}, platform::Ptr<AwardRoute> route = {});

  // --- Where things fly on the HUD; the zero point when they have no place there

  static platform::Vector3 GetDestination(const AwardPart& part);
  static platform::Vector3 GetDestination(AwardType type, std::optional<int> itemId = {});
  static platform::Vector3 GetWarehouse();

  bool IsAnyOnItsWay() const;  // not credited yet: it flies, or waits for a window to close
  int CountOnItsWay(int itemId) const;

  // --- For the awards themselves

  void AddWaitingAward(MapAward& award);  // until the last window has closed
  void KeepInFlight(Award& award);

 private:
  class HeldAwards;
  void OnLastWindowClosed();
  void HoldUntilReady(Entity& building, MapAward& award);

  std::vector<platform::Ptr<HeldAwards>> entitiesAwards;
  std::vector<platform::Ptr<MapAward>> waitingAwards;  // the oldest first
  std::vector<platform::Ptr<Award>> flyingAwards;
};

// Does nothing when there are none.
void GiveBuildingAwards(const Resources& awards, int sceneId, bool ofFriend);

}  // namespace Ostrel
