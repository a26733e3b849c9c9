#pragma once

#include <optional>
#include <vector>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/container/need.h"

namespace Vestra {

class GDELobbyEventMissiongameEarnData;
class LobbyEventController;

ENUM(CreateType, Merge, Product, SelfProduct, FlowerMysteryPouchProduct, FlowerPouchProduct);

// While an event runs, merges and generators now and then bring one of its items too, which a tap turns into
// points. A merge names only what it has made, a generator only itself.
class MissionGameEventManager final : public platform::Counted {
 public:
  using Chances = GDELobbyEventMissiongameEarnData;

  // Each running event draws for itself,
  std::vector<ItemType> GetRandomCreates(CreateType createType, ItemType fromType,
                                         ItemType newItemType) const;
  // or only the first of them.
  std::optional<ItemType> GetRandomCreate(CreateType createType, ItemType fromType,
                                          ItemType newItemType) const;
  static float GetRatioFromEarnData(CreateType createType, ItemType fromType, ItemType newItemType,
                                    const Chances& data);

  // With whose end it turns into coins.
  static std::optional<LobbyEvent> GetEventFromItem(ItemType itemType);
  static std::optional<LobbyEvent> GetEventFromItemCategory(ItemCategory itemCategory);
  static ItemType GetExpireReplace(ItemType itemType);
  // Its points can't be earned now: one that stays on the board is worth those coins until its event is back.
  static bool IsOutOfSeason(ItemType itemType);

 private:
  std::vector<LobbyEvent> Candidates() const;
  static std::optional<ItemType> Draw(LobbyEvent event, CreateType createType, ItemType fromType,
                                      ItemType newItemType);
  static ItemType GetItemType(CreateType createType, ItemType newItemType, const Chances& data);

  platform::Need<LobbyEventController> _lobbyEventManager;
};

}  // namespace Vestra
