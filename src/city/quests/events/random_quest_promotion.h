#pragma once

#include "city/promotions/promotion.h"
#include "city/quests/consumers_manager.h"
#include "city/quests/slots/random_quest_manager.h"
#include "platform/loop/task.h"
#include "platform/stream/event.h"

namespace Ostrel {

class CharactersController;
class GroupLeaderboard;
class ItemResource;
class RandomQuestPromoApi;

// An event in which townspeople hand out quests in three slots. Each quest pays some of the event's item, and
// each stage is won by collecting so many of it.
class RandomQuestPromotion : public Promotion, public IPromotionProgress, public IConsumer {
 public:
  static constexpr int MAX_ONE_TIME_QUESTS = 3;
  ~RandomQuestPromotion() override;

  const std::string TypePath;  // the folder of its kind's windows
  std::string IconName, DescKey, TutorialKey;
  platform::Ptr<ItemResource> NeedResource;  // of the present stage
  platform::Ptr<Ostrel::CooldownDataProvider> CooldownDataProvider;
  platform::Ptr<RandomQuestManager> QuestManager;
  platform::Event<RandomPromotionQuest&> OnQuestProgress, OnQuestFinished;

  void ActivateQuestInFreeSlot(int slotIndex);
  virtual int GetHaveResource() const;
  virtual int GetNeedResource() const;
  float Progress() const { return static_cast<float>(GetHaveResource()) / std::max(1, GetNeedResource()); }
  static platform::Ptr<ItemResource> NeedOfAward(
      int awardId);  // empty when the action asks for no item first

  // --- What a finished quest brings
  static Resources GetProgressAward(const RandomPromotionQuest& quest);
  // For a view that credits it itself; empty the second time. What nobody has taken by the end of the frame
  // is credited without a show.
  Resources TakeProgressAward(const RandomPromotionQuest& quest);
  void Credit(const Resources& items);

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override;
  std::string CutScenePrefabPath() const { return PathOf("CutSceneWindow"); }
  std::string QuestWindowPrefabPath() const { return PathOf("QuestWindow"); }
  std::string HintWindowPrefabPath() const;
  void ShowWindow() override;

  platform::Event<>& OnNeedsUpdated() override { return needItemsConsumer->OnNeedsUpdated(); }
  const std::vector<NeededItem>& NeededItems() const override { return needItemsConsumer->NeededItems(); }
  const std::vector<NeededProduction>& NeededProductions() const override {
    return needItemsConsumer->NeededProductions();
  }

 protected:
  RandomQuestPromotion(PromotionType type, const PromotionSource& source, Starts starts,
                       std::string_view typePath);

  void SetState(PromotionStatus state, bool initial) override;
  void OnNewStage(bool onNewStage) override;
  void OnRestart() override { SetAllCharactersTooltipsShown(true); }
  void OnProlong() override { SetAllCharactersTooltipsShown(true); }
  virtual bool IsWindowOpen() const;  // any of its own
  static void TakeSilently(platform::Ptr<ItemResource> items);

 private:
  std::string PathOf(std::string_view window) const;
  void FollowQuests();
  platform::Task<> CreditUnlessTaken(platform::Ptr<RandomPromotionQuest> quest);
  void SetUpSlots();
  void OnSlotFree(int slotIndex);
  void End(PromotionStatus state);
  void OnCanShowTooltip(PromotionQuestSlot& slot);
  void SetAllCharactersTooltipsShown(bool shown);

  const platform::Ptr<RandomQuestPromoApi> api;
  const platform::Ptr<NeedItemsConsumer> needItemsConsumer;
  platform::Ptr<CharactersController> charactersController;  // empty where nobody brings the quests
  PromotionQuests unpaid_;
  bool hasCutScene = false, unknownCharacterDisabled = false, showCivilian = false;
  bool needCutScene = false, inited = false;
};

struct LeaderboardsData {
  explicit LeaderboardsData(const platform::JsonObject& json);

  int Stage;                              // at which the contest begins
  platform::Ptr<GroupLeaderboard> Group;  // empty when it cannot be read
};

// Its progress is counted over all stages, and from one of them on the player may compete with a group.
class RandomQuestChainPromotion : public RandomQuestPromotion {
 public:
  static constexpr std::string_view VAR_GROUP_ID = "groupId", VAR_LAST_RANK_VIEWED = "lastRankViewed",
                                    VAR_LEADERBOARD_TAB_VIEWED = "leaderboardTabViewed";

  explicit RandomQuestChainPromotion(const PromotionSource& source)
      : RandomQuestChainPromotion(PromotionType::random_quests_chain, source, "RandomQuest") {}
  ~RandomQuestChainPromotion() override;

  const std::string RepeatableTooltipKey;
  std::optional<int> GroupId;
  platform::Event<> OnGroupJoined;  // also the next one, after more time
  std::optional<int> LastRankViewed() const;
  void SetLastRankViewed(int rank);
  bool LeaderboardTabViewed() const;
  void SetLeaderboardTabViewed(bool viewed);

  int GetHaveResource() const override;
  int GetNeedResource() const override;
  void FillBundles(BundleSet& bundleSet) const override;

 protected:
  RandomQuestChainPromotion(PromotionType type, const PromotionSource& source, std::string_view typePath);
  void OnNewStage(bool onNewStage) override;
  void OnRestart() override;
  void OnProlong() override;

 private:
  void BeginGetAward(int awardId) override;
  int HandedIn() const;
  void JoinGroup();

  std::optional<LeaderboardsData> leaderboardsData;
  std::vector<platform::Ptr<ItemResource>> needResources;  // by stage
};

}  // namespace Ostrel
