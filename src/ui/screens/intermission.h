#pragma once

#include <vector>

#include "platform/device/service_script.h"
#include "platform/scenes/component.h"

namespace Vestra {

// The store takes no money, and there are no films but the town's own. From now on a person is told so, or
// watches one; developers choose instead how a service answers.
void AskPerson(platform::ServiceScript& script, bool isDeveloper);

// A short scene from the town, for which the player gets what a film promised. A tap or the back key ends it.
class Intermission final : public platform::Component {
 public:
  static void Describe(platform::Description<Intermission>);

  static void Show(platform::Ptr<platform::ServiceQuestion> film);
  void End();

 private:
  platform::Task<> Play();

  std::vector<platform::Ref<platform::SceneObject>> scenes;
  platform::Ptr<platform::ServiceQuestion> film_;
};

}  // namespace Vestra
