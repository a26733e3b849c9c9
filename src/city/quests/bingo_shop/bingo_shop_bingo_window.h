#pragma once

#include "city/quests/bingo/bingo_window.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace Ostrel {

// The bingo's window in the look of its shop. The first time that there is something to do, it shows the
// prizes.
class BingoShopBingoWindow final : public BingoWindow {
 public:
  static void Describe(platform::Description<BingoShopBingoWindow>);
  static std::string GetPrefabPath(const BingoShopPromotion& promotion);

  void Init() override;

 private:
  TooltipPanel& CreateRewardsTooltip(platform::SceneObject& parent) override;
  void CheckBingoWindowFirstOpen();
  platform::Task<> ShowRewardsNextFrame();

  platform::Ptr<platform::Template> rewardTooltipPrefab;
};

class BingoShopBingoAwardElement final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoShopBingoAwardElement>);
  void Init(const ResourceRate& award);

 private:
  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::Text> countTextField;
};

// What a line may bring, with the ranges.
class BingoShopBingoRewardHelpPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<BingoShopBingoRewardHelpPanel>);

  using TooltipPanel::Init;
  void Init(const OpenButtons& openButtons) override;

 private:
  platform::Ref<platform::SceneObject> elementsLayout;
  platform::Ptr<platform::Template> elementPrefab;
};

}  // namespace Ostrel
