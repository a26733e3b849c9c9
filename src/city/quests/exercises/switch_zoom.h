#pragma once

#include "city/quests/exercises/exercise.h"

namespace Ostrel {

// The player looks from afar, and then closer again. The other way round counts for nothing.
class SwitchZoom final : public Exercise {
 public:
  static constexpr float ZOOM_COEF = 0.25f;  // the least change that counts

  explicit SwitchZoom(const ExerciseOrigin& origin) : Exercise(origin, Tally::None) {}

  platform::Event<> OnZoomDone;             // after each of the two
  bool ZoomIn() const { return zoomIn; }    // he has looked from afar
  bool ZoomOut() const { return zoomOut; }  // and then closer

  void StartTracking() override;
  void StopTracking() override;

 private:
  void OnGestureStart();
  void OnZoomChanged(float zoom);
  void CheckCompletion() { FinishIf(zoomIn && zoomOut && !IsFinished()); }

  bool zoomIn = false, zoomOut = false;
  std::optional<float> startZoom;  // where he turned round last; none before the first gesture
};

}  // namespace Ostrel
