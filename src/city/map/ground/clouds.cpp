#include "city/map/ground/clouds.h"

#include "platform/draw/world/particles.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CloudsBehaviour) {
  BASE(Component);
  FIELDS(cloudSystemSize, cloudCount);
}
DESCRIBE(CloudHelper) {
  BASE(Component);
  FIELDS(List);
}

void CloudsBehaviour::OnEnable() {
  ps = Object().Find<Particles>();
  ps->All().clear();
  ps->Emit(cloudCount);
  for (Particles::Particle& cloud : ps->All()) {
    cloud.position = cloudSystemSize * Vector2{RandomFloat(-1, 1), RandomFloat(-1, 1)};
    cloud.velocity = {RandomFloat(60, 70), RandomFloat(-40, -35)};
  }
}

void CloudsBehaviour::OnLateUpdate() {
  for (Particles::Particle& cloud : ps->All()) {
    cloud.age = cloud.lifetime / 4;  // it never fades
    for (const std::size_t axis : {0uz, 1uz}) {
      const float half = cloudSystemSize[axis];
      cloud.position[axis] = Repeat(cloud.position[axis] + half, 2 * half) - half;
    }
  }
}

}  // namespace Ostrel
