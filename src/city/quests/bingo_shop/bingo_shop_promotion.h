#pragma once

#include "city/net/objects/quest_data.h"
#include "city/promotions/promotion.h"
#include "platform/loop/task.h"

namespace Ostrel {

class ActionData;
class BingoShopPromotion;
class Entity;
class EntityBehaviour;
class EntityData;
class IEntityPlaceShopOffer;
enum class EntityPlaceShopOfferType;

ENUM(OfferType, Entity XML("entity"), Chest XML("chest"), Award XML("award"), Blueprint XML("blueprint"));
ENUM(OfferConditionType, ChestBought);

// An offer that waits until so many of a chest have been opened.
struct ChestBoughtOfferCondition {
  static constexpr OfferConditionType Type = OfferConditionType::ChestBought;
  int ChestId = 0, Count = 0;

  bool IsSatisfied(const BingoShopPromotion& promotion) const;
};

struct BingoShopOffer {
  explicit BingoShopOffer(const platform::JsonObject& json);

  int Id;  // of an entity, a chest or an action
  OfferType Type;
  std::optional<int> Limit;
  std::optional<Resources> Price, OnBuyAwards;  // of an entity, instead of its own
  std::string TitleLocKey, ImageName;
  std::optional<ChestBoughtOfferCondition> Condition;
};

// Sells entities, chests and packs for what the bingo pays, and counts what was bought.
class BingoShopPromotion : public Promotion, public IPromotionWithCurrency, public IPromotionWithEntityOffer {
 public:
  using Offer = BingoShopOffer;
  static constexpr std::string_view IS_BINGO_WINDOW_OPENED_KEY = "IsBingoWindowOpened",
                                    IS_BINGO_SHOP_WINDOW_OPENED_KEY = "IsBingoShopWindowOpened";
  // The servers have stored the one of the chests with a Cyrillic letter.
  static constexpr std::string_view BOUGHT_ENTITIES_KEY = "boughtEntities",
                                    BOUGHT_CHESTS_KEY = "bought\u0421hests",
                                    BOUGHT_AWARDS_KEY = "boughtAwards";

  explicit BingoShopPromotion(const PromotionSource& source)
      : BingoShopPromotion(PromotionType::bingoShop, source, Starts::ByItself) {}
  static platform::Ref<BingoShopPromotion> Started();  // the player's; empty while none runs

  std::vector<Offer> Offers;
  std::vector<ResourceType> Resources;  // its currencies
  std::vector<TooltipPageData> TooltipPagesData;
  std::map<int, int> FreeChest;  // so many openings of each come with its start
  const bool HasEventBingo;      // the bingo wears its look meanwhile

  bool BingoWindowFirstOpen() const;
  bool BingoShopWindowFirstOpen() const;
  void SetBingoWindowFirstOpenDone();
  void SetBingoShopWindowFirstOpenDone();

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix); }
  std::string PurchaseWindowPrefabPath() const { return MainWindowPath(PrefabsPrefix, "Purchase"); }
  std::string ChestAwardWindowPrefabPath() const { return MainWindowPath(PrefabsPrefix, "ChestAward"); }
  std::string GetImagePrefabPath(const Offer& offer) const { return ContentPath(offer.ImageName); }
  void FillBundles(BundleSet& bundleSet) const override;

  // --- Who sells what
  bool HasEntityOffer(int entityId) const override { return HasOffer(OfferType::Entity, entityId); }
  std::optional<int> HasOfferWithItem(int itemId) const;  // the id of the first pack that holds it
  std::optional<int> HasOfferWithOnBuyAward(int itemId, OfferType offerType) const;
  bool HaveCurrencyTutorial(const std::vector<int>& itemIds) const override;
  platform::Ptr<BaseTutorial> GetCurrencyTutorial(int itemId) override;

  // --- Buying. Blueprints cannot be bought, and asking for their count raises.
  int GetBoughtCount(const Offer& offer) const { return GetBoughtCount(offer.Type, offer.Id); }
  int GetBoughtCount(OfferType type, int id) const;
  bool IsOnSale(const Offer& offer) const;
  // What the server has granted, for the caller to give; none when the player has not paid.
  platform::Task<std::optional<Ostrel::Resources>> BuyAward(platform::Ptr<ActionData> actionData);
  platform::Ptr<IEntityPlaceShopOffer> CreateEntityPlaceShopOffer(const Offer& offer, EntityData& entityData,
                                                                  Ostrel::Resources price);
  void OnEntityBought(int entityId) { OnBought(OfferType::Entity, entityId); }
  void OnAwardBought(int awardId) { OnBought(OfferType::Award, awardId); }
  void OnChestBought(int chestId);

 protected:
  BingoShopPromotion(PromotionType type, const PromotionSource& source, Starts starts);

 private:
  using Promotion::MainWindowPath;
  std::string MainWindowPath(std::string_view prefix, std::string_view kind) const;

  void SetState(PromotionStatus state, bool initial) override;
  void SendStateToServer(PromotionStatus state) override;
  bool HasOffer(OfferType type, int id) const;
  void OnBought(OfferType type, int id);
  void OnPlaceEntityFromShop(EntityBehaviour& behaviour, EntityPlaceShopOfferType type);
  platform::Task<> SettlePlacing(platform::Ptr<Entity> entity);

  std::map<OfferType, std::map<int, int>> bought;
  platform::Ref<Entity> placing;  // in the player's hand, and not paid yet
};

// The same without a bingo: it opens with its window, and takes any currency.
class ShopPromotion final : public BingoShopPromotion {
 public:
  explicit ShopPromotion(const PromotionSource& source)
      : BingoShopPromotion(PromotionType::shop, source, Starts::ByItsWindow) {}
};

}  // namespace Ostrel
