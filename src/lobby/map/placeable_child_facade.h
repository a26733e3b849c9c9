#pragma once

#include "scene/placeables/appearing_object.h"

namespace Vestra {

class PlaceableObjFacade;

// One part of a placeable object, or that object itself when it has only one: then its sprites come and go
// and the object stays.
class PlaceableChildFacade final : public AppearingObject {
 public:
  static void Describe(platform::Description<PlaceableChildFacade>);

  void SetAppear(bool onOff) override;

  // --- For those who lay out an area
  void Init_Template(PlaceableObjFacade& placeable);  // takes over how it looks now
  void Test_Gradation(bool isHide, SpriteGradation::GradationType type, float duration);
  void Test_SetObjFacade();                         // before the other parts
  void Test_SetObjFacade(const std::string& name);  // a placeable object beside it, made when it is missing

 private:
  void TakeState();
  void OnWake() override;
  const AppearSettings& Settings() const override;
  platform::Vector3 EffectAnchor() const override;
  platform::SceneObject* EffectParent() const override;
  bool RestoresOrder() const override { return !placeableChildContainer.orderCustom; }
  bool IsWholeObject() const;

  platform::Ref<PlaceableObjFacade> placeableObjFacade;  // the nearest one above, unless one is named
};

}  // namespace Vestra
