#pragma once

#include "city/config/resource.h"
#include "city/hud/lists/data_views.h"
#include "platform/scenes/component.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

ENUM(ResourceElementType, big, small, mail, price, quest, questComplete, rent, news, mailAward, dailyBonus,
     dailyOffer);

// An icon with its amount: a price, or with a plus an award.
class ResourceElement : public platform::Component, public IDataView<Resource> {
 public:
  static void Describe(platform::Description<ResourceElement>);
  // For an amount that is only known as a range.
  static ResourceElement& Create(const ResourceRate& resourceRate, const ResourceElement& prefab,
                                 platform::SceneObject& parent);

  void Init(const Resource& resource, ResourceElementType type);
  void Init(const Ostrel::ResourceType& resourceType, int count, ResourceElementType type);
  void SetData(const Resource& resource) override { Init(resource, ResourceElementType::small); }
  void SetCountAnimated(int value);

  const Ostrel::ResourceType& ResourceType() const { return resourceType_; }
  int ResourceCount() const { return resourceCount; }
  platform::Ref<platform::Image> Image;  // may be empty
  platform::Ref<platform::Text> Count;

 private:
  std::string CountText(ResourceElementType type) const;

  platform::Ref<platform::SceneObject> glow;
  bool unknownEnabled = true;
  Ostrel::ResourceType resourceType_{AwardType::unknown};
  int resourceCount = 0;
};

}  // namespace Ostrel
