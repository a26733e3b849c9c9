#pragma once

#include "city/feature_windows/rewards/appearing_awards_window.h"
#include "city/feature_windows/rewards/level_rewards.h"

namespace platform {
class Text;
}

namespace Ostrel {

class LevelPackSaleItemView;

// Congratulates on a new level. The city's awards count when it closes; the merge game has its items already.
class LevelUpWindow final : public AppearingAwardsWindow, public IWindowFromData<LevelRewards> {
 public:
  static void Describe(platform::Description<LevelUpWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/LevelUpWindows/LevelUpWindow";
  static constexpr std::string_view PATH_PREFAB_REWARD = "Prefabs/UI/Windows/LevelUpWindows/RewardElement";
  static constexpr std::string_view UNPREFAB_PATH = "Prefabs/UI/Windows/ShopWindow/UnPopularItem";
  using Data = LevelRewards;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void SetOKButton(bool show);  // not while an offer is being bought

 private:
  void LoadEntities(const Data& data);
  void OfferLevelPack();
  void OnClose() override;
  void FlyMergeItems() const;

  platform::Ref<platform::Text> LevlText, OkButtonText;
  platform::Ref<platform::Button> OkButton;
  platform::Ref<platform::SceneObject> newBuildingLayout, loading;
  platform::Ref<platform::SceneObject> lockText, unLockText;  // with new buildings, and without

  platform::Ref<LevelPackSaleItemView> levelPack;
  Resources awards;
  platform::OrderedMap<Vestra::ItemType, platform::Ref<PartAwardElement>> _mergeAwardElement;
};

}  // namespace Ostrel
