#pragma once

#include <map>

#include "city/feature_windows/shop/shop_rules.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class Toggle;
class ToggleGroup;
}  // namespace platform

namespace Ostrel {

class EntityItem;
class WindowedTutorialStep;

// Says what the buildings of a page are for.
class ShopHintPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<ShopHintPanel>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ShopWindow/ShopHintPanel/";

  // All three are empty for a page without a hint.
  static platform::Ref<ShopHintPanel> Create(platform::SceneObject& openButton, ShopPage page,
                                             std::string_view textKey);
  static std::string_view GetAliasFromShopPage(ShopPage page);
  static std::string_view ShopPageToHintString(ShopPage page);

 private:
  platform::Ref<platform::Text> text;
};

// The offers of one page of the shop. Each page remembers how far it was scrolled.
class CategoryPanel : public platform::Component {
 public:
  static void Describe(platform::Description<CategoryPanel>);
  static std::string_view ShopPageToString(ShopPage page);  // the key of its title

  virtual void Init(ShopPage page, bool resetPos);
  void SaveState();
  void ShowHint();

  void SetTutorial(WindowedTutorialStep& step, int entityId, bool hand);
  void UnsetTutorial();

 protected:
  virtual ShopRules::Offers GetEntities() const { return ShopRules::GetEntities(shopPage); }
  virtual std::optional<ExtListView::State>& SavedState() const;
  virtual void OnTileShown() {}
  void UpdateEntities(bool resetPos);
  void OnDisable() override { SaveState(); }

 private:
  platform::Ref<platform::Text> Title;
  platform::Ref<TileList> ItemsList;
  platform::Ref<platform::SceneObject> shopHintButton;

  ShopPage shopPage = ShopPage::houses;
  ShopRules::Offers entities;
  platform::Ptr<platform::Tie> tutorialClick_;
};

// Decorations can be narrowed down to one tag.
class DecorCategoryPanel final : public CategoryPanel {
 public:
  static void Describe(platform::Description<DecorCategoryPanel>);

  struct Filter {
    static void Describe(platform::Description<Filter>);
    DecorTag tag = DecorTag::misc;
    platform::Ref<platform::Toggle> toggle;
    platform::Ref<platform::SceneObject> notifier;  // something of it is new
  };

  void Init(ShopPage page, bool resetPos) override;

 private:
  void OnWake() override;
  ShopRules::Offers GetEntities() const override;
  std::optional<ExtListView::State>& SavedState() const override;
  void OnTileShown() override { UpdateDecors(); }
  void Toggle(DecorTag tag, bool isOn);
  void ShowAll();
  void UpdateWayBack();
  void UpdateDecors();

  static inline std::optional<DecorTag> decorTag;
  static inline std::optional<ExtListView::State> decorState;  // with that tag

  platform::Ref<platform::ToggleGroup> Tags;
  std::vector<Filter> filters;
  platform::Ref<platform::SceneObject> all;  // the way back to all, where a filter leaves much room
};

// Wonders cost blueprints.
class BlueprintCategoryPanel final : public CategoryPanel {
 public:
  static void Describe(platform::Description<BlueprintCategoryPanel>);
  static constexpr int NORMAL_BLUEPRINT = 100085, GOLD_BLUEPRINT = 100086;

 private:
  void OnEnable() override;

  platform::Ref<platform::Text> normalBlueprintCount, glodBlueprintCount;
};

}  // namespace Ostrel
