#pragma once

#include "city/promotions/pass_card/pass_card_tracks.h"
#include "city/quests/consumers_manager.h"

namespace Ostrel {

class NeedItemsConsumer;
class RandomPromotionQuest;
class RandomQuestManager;

ENUM(QuestPasscardWindowTabType, Quests, Passcard);

// A season of quests, of which there are more each day. They pay points, and the points buy levels: each
// level is a stage of the promotion.
class QuestPassCardPromotion final : public PassCardTracks, public IConsumer {
 public:
  explicit QuestPassCardPromotion(const PromotionSource& source);
  ~QuestPassCardPromotion() override;

  // --- Points
  const ItemResource& NeedResource() const { return *needResources.at(Stage); }
  int GetHaveResource() const;
  int GetNeedResource() const { return NeedResource().Count(); }
  float ProgressTowards(int level) const override;
  static Resources GetProgressAward(const RandomPromotionQuest& quest);

  // --- Quests
  platform::Ptr<RandomQuestManager> QuestManager;
  platform::Ptr<ITimer> IntervalTimer;  // until there are more; empty when there will be none
  int GetMaxQuestsCount() const;
  void InitQuestIfNeed();
  bool HasAvailableQuest() const;  // one can be handed in
  void ClearSlots();
  platform::Event<> OnRefreshTimer, OnSlotCountChanged;

  platform::Event<>& OnNeedsUpdated() override;
  const std::vector<NeededItem>& NeededItems() const override;
  const std::vector<NeededProduction>& NeededProductions() const override;

  // --- Awards
  const platform::Ptr<ItemData> ExtraPassCard;
  void GetPassCardAward(int level, bool isExtra);
  platform::Event<ActionData&> OnGetPassCardAward;  // when a claim begins, and when it ends
  bool HasAnyAvailableAward() const { return !GetAvailableAwards().empty(); }
  bool NeedShowHudMark() const { return HasAnyAvailableAward() || HasAvailableQuest(); }

  // --- Its window
  const std::string TutorialKey;
  QuestPasscardWindowTabType GetLastestTab() const;
  void SetLastestTab(QuestPasscardWindowTabType tab) { lastestTab = tab; }
  bool AwardTutorialShown() const { return Record().AwardTutorialShown; }  // in this season
  void SetAwardTutorialShown();
  static bool NeedShowPassCardTutorial();
  static void PassCardTutorialShown();
  static bool NeedShowPassCaesRewardTutorial();
  static void PassCardRewardTutorialShown();

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath(PrefabsPrefix); }
  std::string BannerPrefabPath() const override { return InWindowsFolder(PrefabsPrefix + "BannerWindow"); }
  std::string BuyPassCardWindowPrefabPath() const { return InWindowsFolder("BuyExtraPassCardWindow"); }
  std::string BankItemPrefabPath() const { return InWindowsFolder(bankItemPrefab); }
  void FillBundles(BundleSet& bundleSet) const override;

 private:
  void ReadLevels();
  void MakeSlots(const platform::JsonObject& data);
  void SetState(PromotionStatus state, bool initial) override;
  void OnNewStage(bool onNewStage) override;
  void OnPassCardAwardGot(int level, bool isExtra);

  void UpdateMaxQuestsIfNeed(bool immediate);
  void FillFreeSlots();
  void InitTimer();
  void RemoveTimer();

  const std::string bankItemPrefab;
  const int AddQuestInterval, MaxQuestsOnceTime, MaxQuestsCount;
  const platform::DateTime FromDate;
  std::vector<platform::Ptr<ItemResource>> needResources;  // by stage
  platform::Ptr<NeedItemsConsumer> needItemsConsumer;
  std::optional<QuestPasscardWindowTabType> lastestTab;
  bool inited = false;
};

}  // namespace Ostrel
