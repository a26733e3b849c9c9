#pragma once

#include "city/map/units/ai/pedestrian_ai.h"

namespace Ostrel {

class GodzillaCellLocker;
class VodirazeBehaviour;

// The monster: it comes out of a door, romps over pavements and roads, scares people, and after a hundred
// steps goes in at the next door.
class PathMapAIVodiraze final : public PathMapAIPedestrian {
 public:
  PathMapAIVodiraze();

  platform::Ref<Entity> PreferredEntity;  // whose door it comes out of

  void Update() override;
  void Destroy() override;
  UnitProcess Decide(UnitProcess requestStop) override;
  UnitProcess FadeIn() override;

 private:
  void Spawn(bool initial) override;
  void OnAnimationComplete() override;
  void OnInterrupt() override;

  Streets::Directions WaysWithoutCars() const;
  UnitProcess PickInteraction(int direction);  // mostly none
  UnitProcess PickAntic();
  UnitProcess Sleep();
  bool TestForBakery(Vector2i pos) const;
  void ScarePerson(PathMapAI& ai);
  void DoScarePeople();
  void OnVodirazeTickled();
  void PutToysAway();

  platform::Ptr<GodzillaCellLocker> locker;
  platform::Ref<VodirazeBehaviour> kidBehaviour;
  int runForCells = 100;
  float sleepTime = 0;
};

}  // namespace Ostrel
