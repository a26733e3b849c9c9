#pragma once

#include "city/config/configs_lib/enums.h"
#include "city/windows/base_window.h"

namespace Ostrel {

class CategoryPanel;

// The button of one page of the shop.
class CategoryItem final : public platform::Component {
 public:
  static void Describe(platform::Description<CategoryItem>);

  ShopPage shopPage = ShopPage::houses;
  platform::Button& Button() const;
  void MarkOpenPage(std::optional<ShopPage> page) { activeCategroy->SetActive(page == shopPage); }
  void UpdateNotifier();

 private:
  void OnEnable() override { UpdateNotifier(); }

  platform::Ref<platform::SceneObject> Notifier, activeCategroy;
};

// Where buildings and decorations are bought. Without data it opens where the player has left it; else on a
// page, or on the page of an entity.
class ShopWindow final : public BaseWindow, public IWindowFromData<ShopPage>, public IWindowFromData<int> {
 public:
  static void Describe(platform::Description<ShopWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ShopWindow/ShopWindow";

  static bool HavePageInShop(ShopPage page) { return page >= ShopPage::houses && page <= ShopPage::wonders; }

  static inline ShopPage initPage = ShopPage::houses;  // the one that a tutorial leads to

  void Init() override;
  void Init(const ShopPage& page) override;
  void Init(const int& entityId) override;
  CategoryPanel& OpenShopPage(ShopPage page, bool resetPos);
  void Back();  // to no page
  void CloseByButton();
  void OpenCashBank();
  void OpenMoneyBank();

  std::optional<TrackData> GetTrackData() const override { return TrackData{FirstSessionTrackName::store}; }
  void SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo info) override;
  void UnSetTutorial(WindowedTutorialStep&, int, TutorialStepInfo) override;

 private:
  void Listen();
  void SetCurrentPanel(platform::SceneObject& panel);
  void PointAtPage(WindowedTutorialStep& step, ShopPage page, bool withHand);
  void OnClose() override;

  static inline ShopPage curPage = ShopPage::houses;

  platform::Ref<platform::SceneObject> MainPanel;
  platform::Ref<Ostrel::CategoryPanel> CategoryPanel, DecorCategoryPanel, BlueprintCategoryPanel;
  std::vector<platform::Ref<CategoryItem>> categoryItems;

  platform::Ref<Ostrel::CategoryPanel> openPanel_;
  platform::Ptr<platform::Tie> tutorialClick_;
};

}  // namespace Ostrel
