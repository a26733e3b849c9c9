#include "city/windows/window_parts.h"

#include "city/config/localization.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/lists/simple_list.h"
#include "city/windows/widgets/need_resource_element.h"
#include "devtools/debug_controller.h"

namespace Ostrel {

using namespace platform;

void ShowPrice(SceneObject& layout, const Resources& price) {
  SimpleList<NeedResourceElement>(layout).SetData(
      price, [](NeedResourceElement& element, const Ptr<Resource>& part) {
        element.Init(*part, ResourceElementType::price);
      });
}

std::string EntityTitle(int entityId) {
  const std::string name = Localization::Loc(Localization::GetEntityNameTag(entityId));
  return DebugController::Instance->DebugUtils ? Format("{} ({})", name, entityId) : name;
}

void PlayCitySound(AudioClipType sound) { CityAudioController::Instance->PlaySound(sound); }

void PointAt(TutorialStep&, Button&, const Pointing&) {
  // TODO(tutorials): set the step's hole to the button
}

}  // namespace Ostrel
