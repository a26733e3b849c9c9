#pragma once

#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

// One kind of the items that work on many buildings at once.
class CollectItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectItemView>);

  void Init(int place);
  int ItemId() const;
  void UpdateUseState(bool isUsing);

  void OnUseButtonClick();
  void OnBuyButtonClick();

 private:
  void RefreshItemCount();

  platform::Ref<platform::Text> Name, DescText, CountText, ButtonText;
  platform::Ref<platform::Image> Icon;
  platform::Ref<platform::Button> UseButton, BuyButton;
  platform::Ref<platform::SceneObject> ButtonLoader;
  int index = 0;
};

// Lets the player use those items, and leads to where they are sold.
class CollectWindow final : public BaseWindow {
 public:
  static void Describe(platform::Description<CollectWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/CollectWindow";

  static void OpenWindow();
  void Init() override;
  void UseItem(const CollectItemView& view);
  void OnBuyButtonClick();

 private:
  void SetUsing(bool isUsing);

  platform::Ref<platform::Button> BuyButton;
  std::vector<platform::Ref<CollectItemView>> ItemViews;
};

}  // namespace Ostrel
