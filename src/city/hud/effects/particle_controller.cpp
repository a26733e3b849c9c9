/*
 * Plays a short particle effect, with its sound, at a point of the map. A click on the background
 * is turned into a surface name, and Spawn uses that name for the template, the counter and the
 * new object alike. OnUpdate removes effects whose particles have died and lowers the counter
 * again, so the counts stay equal to the live effects of a name.
 */
#include "city/hud/effects/particle_controller.h"

#include "city/hud/audio/audio_components.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/map/ground/background.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "core/helpers/scene_objects.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/world/particles.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"

namespace Ostrel {

using namespace platform;

namespace {

// Looks at the direct children, not at the effect's own object or at deeper levels.
std::vector<Ref<Particles>> SystemsOf(const SceneObject& effect) {
  std::vector<Ref<Particles>> systems;
  for (const Ptr<SceneObject>& child : effect.Children()) {
    if (const auto system = child->Find<Particles>()) systems.push_back(system);
  }
  return systems;
}

bool HasEffectEnded(const Ref<SceneObject>& effect) {
  // An effect without particle systems counts as ended, since none_of is true for an empty list.
  return std::ranges::none_of(SystemsOf(*effect),
                              [](const Ref<Particles>& system) { return system->IsAlive(); });
}

}  // namespace

DESCRIBE(ParticleController) { BASE(Component); }

void ParticleController::Init() {
  clicks_ = MapInput().OnBackgroundClick.Add(this, &ParticleController::OnBackgroundClick);
}

void ParticleController::Dispose() {
  if (clicks_) clicks_->Cut();
}

void ParticleController::OnBackgroundClick(Vestra::Vector2i point) {
  const SurfaceType surface = TheMap().Background->GetSurfaceTypeAtPoint(point);
  if (surface != SurfaceType::whatever) Spawn(ToText(surface), point);
}

void ParticleController::Spawn(const std::string& name, Vestra::Vector2i pos) {
  const Ptr<Template> prefab = FindTemplate(name);
  if (!prefab) return;
  if (const auto sound = prefab->Root().Find<ParticleSound>())
    CityAudioController::Instance->PlaySound(sound->soundType);
  // Checked after the sound, so a refused effect is still heard. Counts of 0, 1 and 2 pass, which
  // allows three alive; the fourth is refused.
  if (breedController[name] > ACTIVE_OF_ONE_KIND) return;

  ++breedController[name];
  SceneObject& effect = Instantiate(*prefab, &Object());
  // OnUpdate finds the counter by the object's name, so it must be the key used here.
  effect.SetName(name);
  effect.SetPosition({pos.ToVector2(), effect.Position().z});
  for (const Ref<Particles>& system : SystemsOf(effect)) system->Play();
  activeEffects.push_back(effect);
}

Ptr<Template> ParticleController::FindTemplate(const std::string& name) {
  if (particleData.contains(name)) return particleData[name];
  const Ptr<Template> prefab = Template::Load("Prefabs/Particles/" + name);
  if (!prefab) return {};
  // The map is sorted by name, so the template that makes room is the alphabetically first one,
  // not the oldest.
  if (particleData.size() == CAPACITY) particleData.erase(particleData.begin());
  return particleData[name] = prefab;
}

void ParticleController::OnUpdate() {
  // At most one effect is removed per update; others that have ended wait for the following ones.
  const auto ended = std::ranges::find_if(activeEffects, HasEffectEnded);
  if (ended == activeEffects.end()) return;
  // The name is read before the object is destroyed.
  --breedController[(*ended)->Name()];
  (*ended)->Destroy();
  activeEffects.erase(ended);
}

}  // namespace Ostrel
