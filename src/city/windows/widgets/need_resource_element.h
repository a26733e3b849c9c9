#pragma once

#include "city/hud/widgets/resource_element.h"
#include "city/windows/widgets/appearance.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

// A resource in a window. As a price it can show whether the player has enough, and as an award it can
// appear.
class NeedResourceElement final : public ResourceElement {
 public:
  static void Describe(platform::Description<NeedResourceElement>);

  static NeedResourceElement& Create(const Resource& res, platform::SceneObject& layout,
                                     ResourceElementType type);
  static NeedResourceElement& Create(const NeedResourceElement& source, const Resource& res,
                                     platform::SceneObject& layout, ResourceElementType type);

  using ResourceElement::Init;
  void Init(const Resource& resource, ResourceElementType typeElement, bool colorChangeEnabled);
  void UpdateColor();

  void PlayUE(Vestra::Callback<> complete) { appearance_.Play(Object(), std::move(complete)); }
  void OnAppeared() { appearance_.End(); }

 private:
  void OnWake() override;

  bool colorChangeEnabled = false;
  Appearance appearance_;
};

}  // namespace Ostrel
