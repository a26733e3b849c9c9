/*
 * Declares tutorials built on BaseTutorial that differ in what their constructors are told: an
 * entity id, a promotion, a way to reach a UI element, or nothing. The classes share no state
 * here, and the few overrides replace hooks of the base.
 */
#pragma once

#include "city/tutorials/tutorial_step.h"

// Each introduces one feature.
namespace Ostrel {

// The tutorial takes the promotion by reference, so this declaration is enough and the header
// stays light.
class ScratchCardPromotion;
namespace Stickerbook {
class StickerbookCollection;
}

struct FirstSeaOrderBoardTutorial final : BaseTutorial {
  FirstSeaOrderBoardTutorial();
  void End() override;  // goes on to the source of what the order needs
};

struct ShowFortuneWheelTutorial final : BaseTutorial {
  ShowFortuneWheelTutorial();
};

struct ShowNewSkinTutorial final : BaseTutorial {
  explicit ShowNewSkinTutorial(int entityId);
  static void Start(int entityId);  // once for a player
};

struct ScratchCardTooltipTutorial final : BaseTutorial {
  explicit ScratchCardTooltipTutorial(ScratchCardPromotion& promotion);
};

struct SwitchMusicTutorial final : BaseTutorial {
  SwitchMusicTutorial();
};

struct ButtonHudClickTutorial final : BaseTutorial {
  ButtonHudClickTutorial(Getter<platform::Ref<platform::SceneObject>> uiElementGetter, float arrowAngle);
};

struct FirstNotEnoughTutorial final : BaseTutorial {
  FirstNotEnoughTutorial();
};

// --- The stickerbook

struct StickerbookUnlockTutorial final : BaseTutorial {
  StickerbookUnlockTutorial();
};

struct StickerbookCityInfoTutorial final : BaseTutorial {
  StickerbookCityInfoTutorial();
  void OnStart() override;
};

struct StickerbookFirstStickerTutorial final : BaseTutorial {
  // With the default argument this is also the default constructor; an empty pointer then means
  // that no collection was named.
  explicit StickerbookFirstStickerTutorial(
      platform::Ptr<Stickerbook::StickerbookCollection> collectionToOpen = {});
};

}  // namespace Ostrel
