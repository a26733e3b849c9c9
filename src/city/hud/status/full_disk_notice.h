#pragma once

#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

class LocalizationComponent;

// Tells the player that his device has no room left, or lets nothing be written. Loading ends then. A running
// game goes on behind a dialog, since what could not be saved is still in it.
class FullDiskNotice final : public platform::Component {
 public:
  static void Describe(platform::Description<FullDiskNotice>);

  void TryAgain();
  void PutOff();  // it is saved as soon as there is room, and only then he hears of another full disk

 private:
  void OnWake() override;
  void OnUpdate() override;
  void EndLoading();
  void Show();
  platform::Task<> SaveOnceThereIsRoom();

  platform::Ref<platform::SceneObject> dialog, stillFull;
  platform::Ref<LocalizationComponent> title, text, stillText;
  bool isPutOff_ = false;
};

}  // namespace Ostrel
