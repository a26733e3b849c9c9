#pragma once

#include <map>

#include "core/geometry/vector2i.h"
#include "core/results/singletons.h"

namespace platform {
class Particles;
}  // namespace platform

namespace Ostrel {

// The small effects of the map: what a tap stirs up on the ground or on a building.
class ParticleController final : public Vestra::SingletonBehaviour<ParticleController> {
 public:
  static void Describe(platform::Description<ParticleController>);
  static constexpr std::size_t CAPACITY = 5;    // templates that stay loaded
  static constexpr int ACTIVE_OF_ONE_KIND = 2;  // with more than these alive, a further one is only heard

  void Init();
  void Dispose();
  void Spawn(const std::string& name, Vestra::Vector2i pos);  // a name without an effect does nothing

 private:
  void OnUpdate() override;
  void OnBackgroundClick(Vestra::Vector2i point);
  platform::Ptr<platform::Template> FindTemplate(const std::string& name);

  std::map<std::string, platform::Ptr<platform::Template>> particleData;
  std::vector<platform::Ref<platform::SceneObject>> activeEffects;
  std::map<std::string, int> breedController;
  platform::Ptr<platform::Tie> clicks_;
};

}  // namespace Ostrel
