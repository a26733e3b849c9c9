/*
 * Rolls one counter between several pairs of numbers and checks after each step that it only comes
 * closer and stays between both ends.
 */
#include "city/windows/widgets/changing_counter.h"

#include "platform/loop/world.h"
#include "platform/ui/graphics/text.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a counter never shows more or less than lies on its way") {
  SceneObject& purse = SceneObject::Make("purse");
  purse.Add<Text>();
  auto& counter = purse.Add<Ostrel::ChangingCounter>();
  // The pairs rise and fall; 2000 to 7 loses digits on its way and 999 to 1000 gains one.
  for (const auto& [from, to] : {std::pair{1850, 2000}, {100, 99}, {19, 25}, {2000, 7}, {999, 1000}}) {
    CAPTURE(from);
    counter.Init(from);
    counter.ChangeTo(to);
    for (int frame = 0; frame < 200; ++frame) {
      const int before = counter.Shown();
      Run(0.04f);
      CHECK(std::abs(to - counter.Shown()) <= std::abs(to - before));
      CHECK(counter.Shown() >= std::min(from, to));
      CHECK(counter.Shown() <= std::max(from, to));
    }
    CHECK(counter.Shown() == to);
  }
}
