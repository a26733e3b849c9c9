#pragma once

#include "city/promotions/promotion.h"

namespace Ostrel {

class ActionData;

struct QuestInPromotion {
  int Id = 0;
};

// Quests of the city that come only while it runs, with one award for all of them.
class QuestChainPromotion final : public Promotion, public IPromotionProgress {
 public:
  static constexpr std::string_view WINDOW_PREFAB_PREFIX = "QuestChain";

  explicit QuestChainPromotion(const PromotionSource& source);

  const std::string DescKey;
  const bool CustomBg;
  std::string WindowImageName() const { return PrefabsPrefix + "WindowImage"; }
  std::string BackgroundImageName() const { return PrefabsPrefix + "BgImage"; }

  platform::Ptr<Ostrel::ActionData> ActionData;  // of its first award
  std::optional<int> EntityId;                   // of the building in that

  std::vector<QuestInPromotion> Quests;
  std::vector<int> QuestIds() const;
  bool ContainsQuest(int questId) const;
  bool AllQuestsFinished() const;

  bool QuestsStarted;
  void EnableQuests();

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override;  // a scene at its beginning and at its end, where it has any
  void ShowWindow() override;

 private:
  void SetState(PromotionStatus state, bool initial) override;
  void End();

  const bool customWindow;
  bool windowShowed = false;  // since it was loaded
};

}  // namespace Ostrel
