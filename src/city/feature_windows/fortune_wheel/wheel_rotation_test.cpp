#include "city/feature_windows/fortune_wheel/wheel_rotation.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "wheel: rests in the sector that it was told, however late") {
  Problems problems;
  const auto prefab = Template::Read(R"({
    "FortuneWheelRotationHelper": {"WheelTransform": "Wheel", "ArrowTransform": "Arrow", "WheelBehaviour": "Touch",
                                   "LeftLightsList": ["Left"], "RightLightsList": ["Right"]},
    "/Wheel": {}, "/Arrow": {}, "/Touch": {"ColliderDownAndUpBehaviour": {}}, "/Left": {}, "/Right": {}
  })",
                                     "Wheel", problems);
  const Ref<FortuneWheelRotationHelper> wheel = Instantiate(*prefab).Find<FortuneWheelRotationHelper>();
  wheel->Init();
  int stops = 0;
  wheel->OnStopSpin.Add(wheel, [&] { ++stops; });
  for (int sector = 1; sector <= 6; ++sector) {
    CAPTURE(sector);
    wheel->StartSpin();
    Run(0.7f * static_cast<float>(sector));
    wheel->SetTargetSector(sector);
    Run(14);
    CHECK(stops == sector);
    CHECK(wheel->GetSector() == sector);
  }
  wheel->StartSpin();
  Run(30);
  CHECK(stops == 6);  // it waits for the server
  constexpr int unknown = -1;
  wheel->SetTargetSector(unknown);
  Run(14);
  CHECK(stops == 7);
}
