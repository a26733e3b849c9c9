#pragma once

#include "city/economy/client_vars.h"
#include "city/promotions/promotion.h"
#include "core/codecs/json_util.h"

// Games of chance. The server draws; the game pays and shows what has come of it.
namespace Ostrel {

// --- The stamps

struct LotteryStampsAward {
  platform::Ptr<Resource> Award;
  int Category = 0;  // its frame; 0 for a plain one
  int PacketId = 0;
};

struct LotteryStamps {
  LotteryStamps(int id, const platform::JsonObject& status);

  int Id;
  std::vector<LotteryStampsAward> AwardsPool;
  platform::Ptr<Resource> PriceOnce, PriceTen;  // each may be empty

  const platform::Ptr<Resource>& Price(bool buyOnce) const { return buyOnce ? PriceOnce : PriceTen; }
};

// Draws for a price, and one a day for nothing. Among the prizes are stamps, which buy buildings.
class LotteryStampsPromotion final : public Promotion {
 public:
  explicit LotteryStampsPromotion(const PromotionSource& source);

  LotteryStamps Lottery;
  // Hears whether it has come about, the packet and the awards, which it has to credit.
  using Drawn = Vestra::Callback<bool, int, Resources>;
  void BuyLotteryStamps(bool buyOnce, bool isFree, Drawn callback);
  bool IsFree();  // a new day of UTC brings the next one
  void ResetFree();

  struct BuildOffer {
    int Id = 0;                               // of its action
    platform::Ptr<ItemResource> NeedResoure;  // empty when that needs no item
  };
  std::vector<BuildOffer> BuildOffers;
  std::optional<BuildOffer> GetOffer(int actionId) const;
  void GetAward(int actionId);
  platform::Event<bool> OnGettingAwardChanged;

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix); }
  std::string RulePopupPrefabPath() const;
  void FillBundles(BundleSet& bundleSet) const override;
  void InitNews() override;  // only towards its end

  struct State {
    static void Describe(platform::Description<State>);
    bool IsFree = true;
    std::int64_t FreeResetTimestamp = 0;
  };

 private:
  void SendDraw(bool buyOnce, bool isFree, Drawn callback);
  void ReportDraw(bool buyOnce, bool isFree) const;

  const int newsTimePress;
  Storable<State, ClientVars> state;
};

// --- The scratch cards

struct LotteryAward {
  platform::Ptr<Resource> Award;
  bool Received = false;  // also while it lies covered on the player's card
};

struct Lottery {
  Lottery(int id, const platform::JsonObject& status);

  int Id;
  std::vector<LotteryAward> AwardsPool;  // the main prize first
  platform::Ptr<Resource> CardPrice;     // may be empty
  int FreeCardsLeft = 0;

  int ReceivedCount() const;
  bool IsExhausted() const { return ReceivedCount() == std::ssize(AwardsPool); }
};

struct ScratchCardSlot {
  int Id = 0;
  platform::Ptr<Resource> Award;  // empty for a blank
  bool Scratched = false, Jackpot = false;
};

struct ScratchCard {
  explicit ScratchCard(const platform::JsonObject& card);

  int Id;
  std::vector<ScratchCardSlot> Slots;

  bool IsScratched() const;  // all of it
  Resources Awards() const;
};

// Each card takes prizes out of a pool, until that is empty.
class ScratchCardPromotion final : public Promotion,
                                   public IPromotionWithCurrency,
                                   public IPromotionProgress {
 public:
  explicit ScratchCardPromotion(const PromotionSource& source);

  const std::string DescriptionKey;
  const int QuestChainPromotionId, SaleChainPromotionId;  // they bring what the cards cost
  Ostrel::Lottery Lottery;
  std::optional<ScratchCard> Card;
  platform::Property<bool> Buying;
  platform::Event<> CardBought, CardAwardsReceived, OnScratch;

  // The callback hears whether it has been paid. A card that he still holds is collected first.
  void BuyCard(Vestra::Callback<bool> callback);
  void Scratch(int slotId);
  void ReceiveCardAwards();

  bool HaveCurrencyTutorial(const std::vector<int>& itemIds) const override;
  platform::Ptr<BaseTutorial> GetCurrencyTutorial(int itemId) override;

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override;
  void FillBundles(BundleSet& bundleSet) const override;

 private:
  void OrderCard(bool isFree, const Vestra::Callback<bool>& callback);
  ScratchCard& HeldCard();
  Resources AwardsOfScratchedCard();
  void HandInCard();
  platform::Task<> ClaimDue() override;
};

}  // namespace Ostrel
