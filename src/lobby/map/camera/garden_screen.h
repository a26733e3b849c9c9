#pragma once

#include "platform/scenes/component.h"

namespace platform {
class CameraPicture;
}

namespace Vestra {

// The part of the city's HUD that lays the garden over the city. The HUD comes and goes with the town that is
// shown, the garden with the merge game's scene, so it looks for the garden anew in every frame.
class GardenScreen final : public platform::Component {
 public:
  static void Describe(platform::Description<GardenScreen>);

  void Close();

 private:
  void OnUpdate() override;
  void OnDestroy() override { Close(); }

  platform::Ref<platform::CameraPicture> picture;
  platform::Ref<platform::SceneObject> buttons;
};

// The way there. It has a mark while an order has changed something that the player has not seen, and shows
// which season the garden is in.
class GardenButton final : public platform::Component {
 public:
  static void Describe(platform::Description<GardenButton>);
  void Open();

 private:
  void OnUpdate() override;
  void ShowSeason();

  platform::Ref<platform::SceneObject> mark;
  platform::Ref<platform::SceneObject> season;  // empty until the merge game is there
};

}  // namespace Vestra
