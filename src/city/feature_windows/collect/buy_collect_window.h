/*
 * Declares the shop for collect items and the view of one pack in it. The window owns the current
 * tab and the lock during a purchase; a view keeps the offer it was last filled with and asks the
 * window for that lock when it starts to pay.
 */
#pragma once

#include "city/config/progress/actions_db.h"
#include "city/feature_windows/collect/collect_items.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

// A pack of one of the collect items.
class BuyCollectItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<BuyCollectItemView>);

  void Init(int tab, int pack);  // packs count from 1
  void OnBuyClick();
  // Has no effect on a pack that would go over the item's limit.
  void UpdateBuyState(bool mayBuy);

 private:
  void Pay();
  void SetWaiting(bool isWaiting);

  platform::Ref<platform::Text> Title, Price, Count, DescText;
  platform::Ref<platform::SceneObject> PricePanel, Icon, Lock, ButtonLoader;
  platform::Ref<platform::Image> ItemIcon;
  platform::Ref<platform::Button> BuyButton;

  // The offer behind the pack: its first needed resource is the price, its first award the
  // content.
  platform::Ptr<ActionData> actionData;
  int itemId_ = 0, Idx = 0;
  bool exceedsLimit_ = false;
};

// Sells the collect items for diamonds: a tab for each, with three packs.
class BuyCollectWindow final : public BaseWindow, public IWindowFromData<BuyCollecType> {
 public:
  static void Describe(platform::Description<BuyCollectWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/BuyCollectItemWindow";

  static void OpenWindow(BuyCollecType type);
  // Opened without data, it starts on the first tab.
  void Init() override { Init(BuyCollecType::Collet); }
  void Init(const BuyCollecType& type) override;
  void SetBuying(bool isBuying);  // no other button works meanwhile
  void OnBackButtonClick();

 private:
  void TabChangeUpdate(int index);
  void RefreshItemCount();

  platform::Ref<platform::Text> CountText;
  platform::Ref<platform::Image> ItemIcon;
  platform::Ref<platform::Button> BackButton;
  // In the order of kCollectItems, as a tab's place is used as index there.
  std::vector<platform::Ref<platform::Toggle>> tabs;
  std::vector<platform::Ref<BuyCollectItemView>> ItemViews;
  int tab_ = 0;
};

}  // namespace Ostrel
