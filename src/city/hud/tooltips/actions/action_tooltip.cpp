/*
 * Keeps a tooltip tied to one entity for as long as it is open. Init stores the entity, plays the
 * opening sound and closes the tooltip when the entity is destroyed, and each late update puts it
 * back over the entity's view. OnClose undoes what UntilClose has gathered.
 */
#include "city/hud/tooltips/actions/action_tooltip.h"

#include "city/config/languages/localization.h"
#include "city/economy/pay/pay_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/map_places.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ActionTooltip) {
  BASE(AnimatedTooltip);
  FIELDS(OpenSound, CloseSound);
}

ActionTooltip::ActionTooltip() : payConfirmType(PayConfirmType::Default) {}
ActionTooltip::~ActionTooltip() = default;

void ActionTooltip::Init(Ostrel::Entity& target) {
  AnimatedTooltip::Init();
  entity = target;
  CityAudioController::Instance->PlaySound(OpenSound);
  UntilClose(target.OnDestroyEventView.Add(this, [this] { Close(true); }));
}

void ActionTooltip::SetInteractable(bool value) { canvasGroup->SetInteractable(value); }

void ActionTooltip::OnLateUpdate() {
  if (entity) StandOver(*entity);
}

void ActionTooltip::StandOver(const Ostrel::Entity& shown) {
  if (shown.EntityBehaviour) StandOverMapPoint(Object(), shown.EntityBehaviour->Object().Position());
}

void ActionTooltip::OnClose() {
  // The list is taken out first, so nothing that happens during a cut can change the vector under
  // this loop.
  for (const Ptr<Tie>& subscription : std::exchange(whileOpen_, {})) subscription->Cut();
  // Init counts on the audio controller, but closing allows for its absence.
  if (CityAudioController::Instance) CityAudioController::Instance->PlaySound(CloseSound);
}

std::string ActionTooltip::NameOfKind(int entityId) {
  return Localization::Loc(Localization::GetEntityNameTag(entityId));
}

}  // namespace Ostrel
