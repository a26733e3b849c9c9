#include "platform/loop/frame.h"

#include <string>

#include "platform/loop/task.h"
#include "platform/loop/world.h"

using namespace platform;

namespace {

std::string story;

class Teller final : public Component {
  void OnStart() override { story += "start "; }
  void OnFixedStep() override { story += "fixed "; }
  void OnUpdate() override { story += "update "; }
  void OnLateUpdate() override { story += "late "; }
  void OnDisable() override { story += "disable "; }
};

}  // namespace

TEST_CASE_FIXTURE(World, "components take part in the frame, and go at its end") {
  story.clear();
  auto& object = SceneObject::Make();
  auto& teller = object.Add<Teller>();
  Frame(fixedStep);
  CHECK(story == "start fixed update late ");
  story.clear();
  object.Destroy();
  AtEndOfFrame(teller, [] { story += "end "; });
  Frame(fixedStep);
  CHECK(story == "fixed update late end disable ");
}
