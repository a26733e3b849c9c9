#pragma once

#include "city/promotions/offers/offer_data.h"
#include "city/promotions/promotion.h"

namespace Ostrel {

class ItemData;

// What the player has done in one season. It lies among his own variables, since it outlasts the season.
struct PassCardRecord {
  static void Describe(platform::Description<PassCardRecord>);

  std::vector<int> PassCardAwards;  // the actions that he has claimed
  bool PurchasedExtra = false, AwardTutorialShown = false, PassCardStarted = false;
};

// What a season and its settlement have in common. The level is the count of an item. Each level has a common
// award, and an extra one for those who have bought the extra card.
class PassCardTracks : public BaseRemoveAtEndPromotion {
 public:
  using Actions = std::vector<platform::Ptr<ActionData>>;

  const std::string DescKey;
  const Actions CommonAwards, ExtraAwards;
  platform::Ptr<ItemData> LevelData;
  int LevelCount() const { return static_cast<int>(CommonAwards.size()); }
  ActionData& AwardOf(int level, bool isExtra) const;

  int GetPassCardLevel() const;
  bool LevelIsFull() const;
  bool IsPassCardAwardLevelAvailable(int level) const { return GetPassCardLevel() >= level; }
  virtual float ProgressTowards(int level) const = 0;  // from the level before it

  bool PassCardAwardHasGain(int actionId) const;
  bool CanClaim(int level, bool isExtra) const;
  Actions GetAvailableAwards() const;  // level by level
  Actions GetAvailableAwardsByExtraState(bool isExtra) const;
  void GainedAward(const std::vector<int>& actionIds);

  platform::Ptr<OfferData> ExtraPassCardOffer;  // empty when its action is faulty
  bool HasExtraPassCard() const;
  bool IsExtraPassCardForSale() const;
  void SetExtraPassCardPurchased();
  platform::Event<> OnExtraPassCardPurchased;

 protected:
  PassCardTracks(PromotionType type, const PromotionSource& source, int seasonId);

  static Actions KnownActions(const std::vector<int>& ids);
  // For diamonds or in the store, and never counted as an award of this promotion. Empty when it is faulty.
  platform::Ptr<OfferData> MakeOffer(int actionId, Ostrel::ShowAwardType showType, OfferEnds ends) const;

  std::string InWindowsFolder(std::string_view name) const;

  const PassCardRecord& Record() const;
  void Save(const PassCardRecord& record);

 private:
  void OnMade() override;

  const std::string recordKey;
  // The record as it was last read, and from which text: a glance at the tracks asks for it some hundred
  // times.
  mutable PassCardRecord record;
  mutable std::string recordText;
};

}  // namespace Ostrel
