#pragma once

#include "platform/device/service_script.h"
#include "platform/scenes/component.h"

namespace platform {

class Device;

// From now on the short notices of the device are seen for a moment, above everything.
void ShowToasts(Device& device);

// Stands above everything and asks a person what the store, an advertisement or a log-in would ask. It needs
// neither a scene nor a template of the games, since it may be wanted while those are half loaded.
class ServicePanel final : public Component {
 public:
  // From now on questions are shown instead of answered. Developers also choose how a service fails.
  enum class For { Players, Developers };
  static void AskPerson(ServiceScript& script, For person = For::Players);
  static void Ask(Ptr<ServiceQuestion> question, For person = For::Players);

 private:
  void Show(Ptr<ServiceQuestion> question, For person);
  std::vector<int> Offered(For person) const;
  void AddChoice(SceneObject& panel, int index, float y);
  Task<> Delay(Ref<class Button> button, float seconds);
  void Choose(int index);
  void Decline();

  Ptr<ServiceQuestion> question_;
};

}  // namespace platform
