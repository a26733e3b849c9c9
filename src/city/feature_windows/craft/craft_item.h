/*
 * Declares the row for a recipe and the smaller view for one of its ingredients. Both are filled
 * through Reuse, which may be called again with other data, and brought up to date through
 * UpdateState. The row reads readiness from its ingredient views instead of counting for itself.
 */
#pragma once

#include "city/config/goods/craft_db.h"
#include "core/results/callback.h"
#include "platform/scenes/template.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class ResourceElement;

// What a recipe needs of one thing, against what the player has.
class CraftIngredientItem final : public platform::Component {
 public:
  static void Describe(platform::Description<CraftIngredientItem>);

  void Reuse(Resource& needed, Vestra::Callback<const ItemResource&> onBought);
  // Needs Reuse first, as it reads the resource without a check.
  void UpdateState();
  bool IsReady() const;

  void OnClickBuy();
  void OnClickHint();
  platform::Ref<platform::Button> HintButton() const;

 private:
  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::Text> countTextField, priceTextField;
  platform::Ref<platform::SceneObject> completePanel, hintButton, buyButton, tooltipLayout;
  platform::Ptr<platform::Template> tooltipPrefab;

  platform::Ptr<Resource> resource;
  Vestra::Callback<const ItemResource&> onBought_;
  // True when the resource is an item with a price of its own.
  bool canBuy = false;
};

// One recipe of a workshop.
class CraftItem final : public platform::Component {
 public:
  static void Describe(platform::Description<CraftItem>);

  void Reuse(CraftData& recipe, bool unlocked, Vestra::Callback<CraftData&> onCreate);
  // Does nothing for a locked row, so a window can call it on its rows without asking.
  void UpdateState();
  std::string GetLockedReasonText() const;
  platform::Button& CreateButton() const { return *createButton; }
  platform::Ref<platform::Button> MissingPart() const;  // the first one; a tap tells where it comes from

  void OnClickBuy();
  void OnClickCreate() { onCreate_(*craftData); }

 private:
  void ShowProduct();

  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::Text> nameTextField, timerTextField, priceTextField, countTextField;
  platform::Ref<ResourceElement> bonusElement;
  platform::Ref<platform::SceneObject> craftPanel, emptyPanel, ingredientsLayout, countContainer;
  platform::Ref<platform::Button> createButton, buyButton;
  platform::Ref<LocalizationComponent> createButtonTextField, buyCaption, lockedReasonText;

  platform::Ptr<CraftData> craftData;
  Vestra::Callback<CraftData&> onCreate_;
  // Belongs to the current recipe just while isUnlocked is true; locking a row doesn't empty it.
  std::vector<platform::Ref<CraftIngredientItem>> ingredientItems;
  bool isUnlocked = false;
};

}  // namespace Ostrel
