#pragma once

#include "city/economy/client_vars.h"
#include "city/promotions/pass_card/pass_card_tracks.h"
#include "core/codecs/json_util.h"

// What comes when the season of a pass card has run out.
namespace Ostrel {

ENUM(QuestPassCardSettlementUnlockType, ENTITY, OTHER);  // what the next level brings

// Pays what was reached and never claimed, and sells the extra card and further levels. It ends when nothing
// is left, or when the player says so.
class QuestPassCardSettlementPromotion final : public PassCardTracks {
 public:
  explicit QuestPassCardSettlementPromotion(const PromotionSource& source);

  float ProgressTowards(int level) const override;
  std::vector<int> GetPassCardGainAwards() const { return Record().PassCardAwards; }
  void CollectAwards(Vestra::Callback<> done);  // all that are available
  void CheckPromotionStatusIfNeed();
  void FinishPromotion();

  struct UnlockPriceData {
    int OldPrice = 0;
    platform::Ptr<OfferData> Offer;
  };
  std::optional<UnlockPriceData> GetUnlockPriceData(QuestPassCardSettlementUnlockType type) const;
  std::optional<UnlockPriceData> PriceOfNextLevel() const;  // none at the highest

  bool IsSettlementTutorialShown() const { return state.Value.SettlementTutorialShown; }
  void SaveSettlementTutorialShown();

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override;  // that of the awards while there are any
  std::string MainWindowPrefabPath() const { return MainWindowPath(PrefabsPrefix); }
  std::string SettlementAwardsWindowPrefabPath() const { return InWindowsFolder("SettlementAwardsWindow"); }
  std::string UnlockLevelWindowPrefabPath() const { return InWindowsFolder("UnlockLevelWindow"); }
  std::string FinishPassCardSettlementPrefabPath() const {
    return InWindowsFolder("FinishPassCardSettlementWindow");
  }
  void FillBundles(BundleSet& bundleSet) const override;

  struct State {
    static void Describe(platform::Description<State>);
    bool SettlementTutorialShown = false;
  };

 private:
  QuestPassCardSettlementPromotion(const PromotionSource& source, int linkedPromotionId);
  void ReadUnlockPrice(const platform::JsonObject& json);
  void SetState(PromotionStatus status, bool initial) override;
  platform::Task<> ClaimDue() override;

  const platform::Ptr<CustomTrigger> finishTrigger, failedTrigger;
  Storable<State, ClientVars> state;
  std::map<QuestPassCardSettlementUnlockType, UnlockPriceData> UnlockPriceDataByType;
};

// Packs of diamonds with a bonus, each once, for those who lack them in the settlement.
class PassCardCashSalePromotion final : public Promotion {
 public:
  struct PassCardPackDescription {
    int BaseValue = 0, Bonus = 0;
    platform::Ptr<ActionData> Award;
    std::string Icon;
  };
  explicit PassCardCashSalePromotion(const PromotionSource& source);

  std::vector<PassCardPackDescription> Packs;
  bool IsPackAvailable(const PassCardPackDescription& pack) const;

  // The price that the player could not pay, for the next window.
  void SetNotEnoughResource(platform::Ptr<Resource> price) { NotEnoughResource = std::move(price); }
  platform::Ptr<Resource> GetNotEnoughResource() { return std::exchange(NotEnoughResource, nullptr); }
  void ShowWindowOnTop();

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix); }

  struct State {
    static void Describe(platform::Description<State>);
    std::vector<int> PurchasedPacks;  // their actions
  };

 private:
  void OnMade() override;
  void OnPurchaseResult(const std::string& productId, const PurchaseResult& result);

  const platform::Ptr<CustomTrigger> FinishTrigger;
  Storable<State, ClientVars> state;
  platform::Ptr<Resource> NotEnoughResource;
};

}  // namespace Ostrel
