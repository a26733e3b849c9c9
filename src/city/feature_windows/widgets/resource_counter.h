#pragma once

#include "city/config/resource_type.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Ostrel {

class ChangingCounter;

// How much the player has of a currency or an item.
class ResourceCounter final : public platform::Component {
 public:
  static void Describe(platform::Description<ResourceCounter>);

  void Init(const std::optional<Ostrel::ResourceType>& type, bool showLimit);
  const std::optional<Ostrel::ResourceType>& ResourceType() const { return type_; }
  platform::Vector3 FlyTargetPosition() const;

 private:
  void OnWake() override;
  void Follow(const Ostrel::ResourceType& changed, int count);
  void OnPlusClick();

  platform::Ref<platform::Image> image;
  platform::Ref<platform::Button> plusButton;  // may be empty
  platform::Ref<ChangingCounter> counter;
  std::optional<Ostrel::ResourceType> type_;
};

// Makes the counter beside it that of an item.
class ItemResourceCounterSetup final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemResourceCounterSetup>);

 private:
  void OnWake() override { Object().Find<ResourceCounter>()->Init(ItemResourceType(itemId), showLimit); }

  int itemId = 0;
  bool showLimit = false;
};

}  // namespace Ostrel
