#pragma once

#include <optional>
#include <utility>

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/implements.h"
#include "platform/object/ordered_map.h"
#include "platform/scenes/scene_object.h"
#include "telemetry/analytics/events/currency_events.h"

namespace platform {
class StoreProduct;
}
namespace Ostrel {
struct PurchaseResult;
}

namespace Vestra {

struct BaseShopData;
struct IIndicator;
class EnergyController;
class FundController;
class GDEShop_AdvancedConditionData;
class GDEShop_AdvancedData;
class QuestController;
class RewardController;
class ShopLocal;
class UserData;
enum class PurchaseType;
enum class ShopAdvancedAppearType;

// A screen that shows what it sells: the goods fly from their pictures.
struct IShownGoods {
  virtual std::optional<platform::Vector3> PlaceOfGood(std::string_view shopKey, int index) const = 0;
};

// The one road by which the merge game sells something, and the offers that open by themselves. Entries are
// known by their shop keys.
class ShopController final : public platform::Implements<platform::IInitialize, platform::IDispose> {
 public:
  static inline platform::Ref<ShopController> Instance;
  ShopController();
  void Initialize() override;
  void Dispose() override { Group.reset(); }  // the next start may be another player's

  platform::Container& GetContainer() const { return *container_; }  // for views that stand in the city

  // --- Buying (shop_controller.cpp)
  using Details = AnalyticsController::Details;
  // All of a purchase; buyFrom names the screen. False: nothing was paid, and nothing granted.
  platform::Task<bool> TryPurchase(BaseShopData data, std::string buyFrom);
  // These tell the player what he lacks, or show him the advertisement.
  platform::Task<bool> CheckCanPurchase(std::string key);
  // For an advertisement the first detail is the name of its RewardAdsType.
  platform::Task<bool> CheckCanPurchase(PurchaseType type, int amount, Details args);
  void DeductCost(std::string_view key);
  // For diamonds the first detail is the name of a JewelSpent.
  void DeductCost(PurchaseType type, int amount, const Details& args);
  void PurchasedMsg_Force(std::string_view key);  // pays, grants and counts without any check
  void RestorePurchase(std::string_view key);     // all but the currencies, which no save can lose

  float GetCost(const BaseShopData& data) const;
  int GetPurchaseCount(std::string_view key) const;
  int GetPurchasableCount(std::string_view key) const;  // always 1 without a limit
  bool IsPurchasable(const BaseShopData& data) const;
  bool IsPurchasable(std::string_view key) const;                // false for a key without an entry
  bool IsPurchasableOutOfStock(const BaseShopData& data) const;  // false: it is gone for good

  platform::Task<bool> AsyncPurchase(std::string productId);
  void PruchasedMsgProduct(const platform::StoreProduct& product);
  static platform::Ref<platform::StoreProduct> GetProduct(std::string_view productId);
  static platform::Stream<std::string> ObsLocalizedPrice(std::string productId);

  // --- Contents and currencies (shop_contents.cpp). Both ways of granting give the last good and its count.
  using Good = std::pair<std::string, int>;
  using Places = std::vector<platform::Vector3>;
  Good ProvideItems(const BaseShopData& data, const Places& positions = {});
  Good ProvideItems(std::string_view key, const Places& positions = {});
  Good JustProvideItems(const BaseShopData& data);  // nothing flies
  Good JustProvideItems(std::string_view key);
  void ProvideCurrencies(const BaseShopData& data);  // only what the city's server keeps
  int GetCurrentCurrency(Currencies currency) const;
  void ConsumeCurrency(Currencies currency, int amount);  // experience is never spent

  // --- Offers that open by themselves (shop_advanced.cpp)
  using Offer = GDEShop_AdvancedData;
  using Condition = GDEShop_AdvancedConditionData;
  // Once the player is idle in the lobby, or at once if he asks for it.
  platform::Task<> ShowShopAdvancedPopup(platform::Ref<Offer> offer, bool isAskedFor = false);
  std::vector<platform::Ref<Condition>> GetConditionDatas(const Offer& offer) const;
  bool CheckCanOpen(const platform::Ref<Condition>& condition) const;
  ShopAdvancedAppearType GetAdvancedOpenType(const Offer& offer) const;
  // The buttons of the lobby, by the tab of their offer.
  platform::Ref<platform::SceneObject> GetButton(std::string_view tab) const;
  void AddButton(const std::string& tab, platform::SceneObject& button);
  void RemoveButton(std::string_view tab) { _lobbyButtons.erase(tab); }
  static void ShowShop(const std::string& tab);
  void Test_InitList();

  // --- Price groups, the guild's shop, the packs of events (shop_groups.cpp)
  static inline int maxPurchasedPriceDailyBefore = 0;  // the group before its latest change
  static int GetCurrentMaxPurchasedPriceDaily();
  static void SetCurrentMaxPurchasedPriceDaily(int group);
  static void SetGroup(int group);  // as a server says
  static bool IsNullGroup() { return !Group; }
  static void SyncBeforeData();
  static void StartGroupChanged(std::string_view key, bool fromPurchase);
  static int GetNextGroup(std::string_view key, bool fromPurchase);
  static platform::Task<bool> TryPostChangeGroup(int group);

  static platform::DateTime GetGuildShopEndDate();  // unset while it is closed
  bool CanBuyGuildShopItems();
  std::optional<std::vector<BaseShopData>> GetGuildShopItems();  // none without a guild
  std::vector<std::string> GetCurrentSeasonalPackageKeys(LobbyEvent event) const;
  std::vector<std::string> GetCurrentSeasonalBannerKeys(LobbyEvent event) const;

 private:
  ShopLocal& Saved() const;
  platform::Task<bool> CanPay(BaseShopData data);
  void DeductCost(const BaseShopData& data);
  void PurchasedMsg(std::string_view key);
  void PurchasedMsg_Base(const BaseShopData& data, bool endsOffer);
  void ApplySpecialKey(const BaseShopData& data);
  void StartCooltime(const BaseShopData& data);
  void OnPurchaseResult(const std::string& productId, const Ostrel::PurchaseResult& result);

  void Grant(const Good& good, const std::string& shopKey, bool toCurrentBoard,
             const std::optional<platform::Vector3>& flyFrom);
  void GrantItems(const Good& good, const std::string& shopKey, bool toCurrentBoard,
                  const std::optional<platform::Vector3>& flyFrom);

  platform::Task<> InitOpen();
  void Resume(Offer& offer);
  void WatchConditions(Offer& offer);
  std::optional<int> CheckCanOpen(const Offer& offer);  // the index of the condition that opens it
  bool TryOpen(Offer& offer, bool atStart);
  void OpenAdvancedShopItem(const Offer& offer, int conditionIndex);
  void TryObserveShowPopup(Offer& offer);
  bool CheckCanOpenRePopup(const Offer& offer, const Condition& condition) const;
  platform::Task<> SpawnAdvancedLobbyIcon(platform::Ref<Offer> offer);

  void CheckWeeklyPurchases();

  static inline std::optional<int> Group;  // none until it is first needed

  platform::Need<FundController> funds_;
  platform::Need<EnergyController> energy_;
  platform::Need<UserData> userData_;
  platform::NeedLater<RewardController> rewards_;
  platform::NeedLater<QuestController> quests_;
  platform::NeedLater<IIndicator> indicator_;
  platform::Need<platform::Container> container_;
  platform::OrderedMap<std::string, platform::Ref<platform::SceneObject>> _lobbyButtons;
  platform::OrderedMap<std::string, platform::Ptr<platform::Tie>> popupWatches_;  // by offer
};

}  // namespace Vestra
