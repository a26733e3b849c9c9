/*
 * Declares the tutorials that lead to a source of a resource, with ResourceTutorial as the general
 * entry. All the work is done in the constructors: they look at the current state of the game and
 * fill in the steps, so an object is only as fresh as the moment it was made.
 */
#pragma once

#include "city/tutorials/tutorial_step.h"

// Where to get what is missing. One that finds no source has no steps.
namespace Ostrel {

class BingoShopPromotion;
class CraftData;
class ItemData;
class Promotion;
class Resource;
class ResourceType;
enum class AwardType;
enum class OfferType;

class ResourceTutorial final : public BaseTutorial {
 public:
  ResourceTutorial(AwardType awardType, int id, bool ignoreCraft);  // the id of an item, else -1
  explicit ResourceTutorial(const Resource& res);                   // also looks at quests and chests
  // Builds the complete tutorial and drops it again, so the answer agrees with what the player
  // would be shown, at the price of a full search for each call.
  static bool HasSource(const Resource& res) { return !platform::New<ResourceTutorial>(res)->IsEmpty(); }

 private:
  bool TryItemSource(const ItemData& item);
  bool TryBingoShop(const ItemData& item);
  bool TryCraft(int itemId);
  bool TryProducers(int itemId);
  void TryBuildings(const ResourceType& wanted);
  void TryQuestAwards(const ResourceType& wanted);
  void TryBingoChestAwards(const ResourceType& wanted);
};

struct ExpeditionDropTutorial final : BaseTutorial {
  ExpeditionDropTutorial(AwardType awardType, std::string_view locationId, int id);
};

struct OrderboardTutorial final : BaseTutorial {
  explicit OrderboardTutorial(int itemId);
};

struct BingoShopOfferTutorial final : BaseTutorial {
  BingoShopOfferTutorial(Promotion& promotion, OfferType type, std::optional<int> offerId);
};

struct BingoShopTooltipTutorial final : BaseTutorial {
  BingoShopTooltipTutorial(const platform::Ref<BingoShopPromotion>& promotion, std::optional<int> itemId);
};

struct CraftTutorial final : BaseTutorial {
  explicit CraftTutorial(const CraftData& craftData);
};

}  // namespace Ostrel
