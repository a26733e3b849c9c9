#pragma once

#include <vector>

#include "platform/loop/task.h"
#include "platform/ui/button.h"

namespace Vestra {

// Looks while the game runs whether there is a newer version. It stands beside its view, "Update".
class UpdatePopup final : public platform::Component {
 public:
  static void Describe(platform::Description<UpdatePopup>);
  static inline platform::Ref<UpdatePopup> Instance;

  void Show(bool isForceUpdate);  // forced: there is only the way to the store
  void MoveToStore();

 private:
  void OnWake() override;
  platform::Task<> CheckUpdate();

  platform::Ref<platform::Button> _buttonUpdate;
  std::vector<platform::Ref<platform::Button>> btn_Hides;
};

class UpdateButton final : public platform::Component {
 public:
  static void Describe(platform::Description<UpdateButton>);
  void MoveToStore();

 private:
  void OnWake() override;
};

}  // namespace Vestra
