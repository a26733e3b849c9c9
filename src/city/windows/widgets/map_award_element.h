#pragma once

#include "city/hud/messages/base_scale_element.h"
#include "city/profile/awards/award_part.h"

namespace platform {
class Canvas;
class Image;
class SpriteRenderer;
}  // namespace platform

// What flies between the map and the HUD.
namespace Ostrel {

class Entity;
class EntityBehaviour;

// An award that drops, jumps, and flies to its counter.
class MapAwardElement final : public BaseScaleElement, public IAwardElement {
 public:
  static void Describe(platform::Description<MapAwardElement>);
  static MapAwardElement& LoadTemplate(AwardDropType dropType);

  using BaseScaleElement::Init;
  void Init(AwardPart& part, platform::Vector3 position) override;
  void StartRelease(platform::Vector3 destination, Vestra::Callback<> onStartFly,
                    Vestra::Callback<> onEndFly) override;
  void Remove() override;

 private:
  platform::Ref<platform::Image> spriteRenderer;
  platform::Ref<platform::Canvas> worldCanvas;
  platform::Ptr<platform::Job> collecting_;
};

// Goods or energy on their way into a building. Several leave one after the other, by their index.
class MaterialElement final : public BaseScaleElement {
 public:
  static void Describe(platform::Description<MaterialElement>);
  static MaterialElement& Create();

  using BaseScaleElement::Init;
  // start: a place on the city's canvas.
  void Init(int index, std::string_view iconPath, platform::Vector3 start, EntityBehaviour& entityBehaviour,
            bool center);
  void Init(int index, AwardType uiElementSource, EntityBehaviour& entityBehaviour, bool center);

 private:
  platform::Task<> Fly(int index, platform::Vector3 dest, platform::Ref<EntityBehaviour> building);

  platform::Ref<platform::SpriteRenderer> spriteRenderer;
};

// Carries a whole building into the warehouse, and ends there with its view.
class EntityScaleElement final : public BaseScaleElement {
 public:
  static void Describe(platform::Description<EntityScaleElement>);

  void StartFly(Entity& entity, Vestra::Callback<> onStartReleaseNextAward, Vestra::Callback<> onEndFly);

 private:
  void PickUp(EntityBehaviour& building);
};

}  // namespace Ostrel
