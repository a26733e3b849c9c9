#pragma once

#include "city/tutorials/tutorial_step.h"

namespace Ostrel {

class EntityBehaviour;

ENUM(BingoTrackName, icon, window, tutorial, skip_tutorial);

// The first time it leads through the whole game, and counts as seen at once; later only to its button.
class BingoTutorialShow final : public BaseTutorial {
 public:
  BingoTutorialShow(bool first, bool canPass);

  void Skip() override;
  void End() override;

 private:
  void AddWindowSteps();
  void MarkSeen() const;

  const bool first;
};

// A finished quest explains itself: this has no steps, and so never starts.
struct BingoTutorialCollect final : BaseTutorial {};

// From a building that was won to its place on the map.
struct PlaceFromWarehouseTutorial : BaseTutorial {
  explicit PlaceFromWarehouseTutorial(int entityId);
};

// The same, and on until it stands: a good moment to ask how the player likes the game.
class RateAppPlaceFromWarehouseTutorial final : public PlaceFromWarehouseTutorial {
 public:
  RateAppPlaceFromWarehouseTutorial(int entityId, Vestra::Callback<> onEnd);

  void End() override;

 private:
  void OnPlacingBegun(TutorialStep& step);
  void AddStepsAfterPlacing();

  const Vestra::Callback<> onEnd;
  platform::Ref<EntityBehaviour> placed;
};

}  // namespace Ostrel
