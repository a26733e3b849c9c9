#pragma once

#include "city/config/resource.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Image;
class Template;
class Text;
}  // namespace platform

// What an offer or a gift holds, and what its building brings.
namespace Ostrel {

class ActionData;
class PropGiftsElement;
class ResourceElement;
struct EntityYield;

// A button that tells what a building brings. It hides while there is none.
class EntityHintButton final : public platform::Component {
 public:
  static void Describe(platform::Description<EntityHintButton>);

  void SetEntity(platform::Ptr<EntityData> entity);
  void ShowHint();

 private:
  platform::Ptr<platform::Template> tipPrefab;  // of a DropTooltip
  platform::Ref<platform::SceneObject> tipLayout;
  platform::Ptr<EntityData> entityData;
};

// Awards as a row of cells, and one of them as the main gift.
class OfferContents final : public platform::Component {
 public:
  static void Describe(platform::Description<OfferContents>);
  // Of several that fit, the last one is shown, and the others are not.
  INNER_ENUM(MainGift, None, First, Entity, Item, BeyondSlots);

  void Show(const Resources& awards);
  void Show(const ActionData& action);
  void SetCountOutlines(const platform::Color& color);

 private:
  bool IsMainGift(const Resource& award, int index) const;
  void ShowMainGift(const platform::Ptr<Resource>& award);

  platform::Ref<platform::SceneObject> layout;
  platform::Ref<PropGiftsElement> propGiftsElement;  // the pattern of a cell
  int slots = 4;                                     // further awards are not shown
  MainGift mainGiftIs = MainGift::None;
  // Each may be missing.
  platform::Ref<PropGiftsElement> mianGift;
  platform::Ref<platform::Text> giftName;
  platform::Ref<EntityHintButton> tip;
};

// On the picture of a promotion: its awards, but for the buildings.
class AwardsWindowImage final : public platform::Component {
 public:
  static void Describe(platform::Description<AwardsWindowImage>);
  void Init(const ActionData& actionData);

 private:
  std::vector<platform::Ref<ResourceElement>> resourceElements;
};

// One thing that a building yields, and until when.
class YieldElement final : public platform::Component {
 public:
  static void Describe(platform::Description<YieldElement>);

  void Init(const ResourceRate& rate, std::optional<platform::DateTime> tillDate);
  void ShowTooltip();

 private:
  platform::Ref<platform::Image> image;
  platform::Ref<platform::Text> count, tillDateField;
  platform::Ref<platform::SceneObject> itemDetailsButton;
  bool showResourcesWithPlus = true;
  std::string details_;  // of an item
};

// All of those, with the time that they take; or what a decoration adds. It hides when there is nothing.
class YieldList final : public platform::Component {
 public:
  static void Describe(platform::Description<YieldList>);
  void Show(const EntityData& entity, const EntityYield& yield);

 private:
  platform::Ref<platform::SceneObject> layout;
  platform::Ref<YieldElement> elementPrefab;
  platform::Ref<platform::Text> title;
};

}  // namespace Ostrel
