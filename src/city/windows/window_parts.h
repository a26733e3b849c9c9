#pragma once

#include "city/config/resource.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
}

// What many windows do with their pieces.
namespace Ostrel {

class TutorialStep;
class WindowedTutorialStep;
enum class AudioClipType;

inline void SetShown(platform::SceneObject& object, bool shown) { object.SetActive(shown); }
inline void SetShown(platform::Component& piece, bool shown) { piece.Object().SetActive(shown); }

// The button has one price element in its template. It follows his purse.
void ShowPrice(platform::SceneObject& button, const Resources& price);
void ShowWhetherAffordable(platform::SceneObject& priceButton, bool isAffordable);
std::string EntityTitle(int entityId);  // with the id, for developers
void PlayCitySound(AudioClipType sound);

struct Pointing {
  float side = 0;  // degrees
  bool hand = false, darkens = false;
  platform::Ref<platform::SceneObject> area = {};  // that takes touches; none: the button
};
void PointAt(TutorialStep& step, platform::Button& button, const Pointing& how = {});
// With the hand of the merge game's guide. The button stays usable.
void PointGuideHandAt(WindowedTutorialStep& step, platform::Button& button, platform::Vector2 offset,
                      float angle = 0);

}  // namespace Ostrel
