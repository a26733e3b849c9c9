#pragma once

#include "city/config/resource.h"
#include "platform/scenes/scene_object.h"

// What many windows do with their pieces.
namespace Ostrel {

enum class AudioClipType;

inline void SetShown(platform::SceneObject& object, bool shown) { object.SetActive(shown); }
inline void SetShown(platform::Component& piece, bool shown) { piece.Object().SetActive(shown); }

// The layout has one price element in its template.
void ShowPrice(platform::SceneObject& layout, const Resources& price);
std::string EntityTitle(int entityId);  // with the id, for developers
void PlayCitySound(AudioClipType sound);

}  // namespace Ostrel
