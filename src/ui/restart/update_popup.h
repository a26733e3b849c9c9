#pragma once

#include "platform/loop/task.h"
#include "ui/title/title_popups.h"

namespace Vestra {

// The title's offer within the game, as the view "Update". Here it looks by itself for newer versions.
class UpdatePopup final : public UpdateTitlePopup {
 public:
  static void Describe(platform::Description<UpdatePopup>);
  static inline platform::Ref<UpdatePopup> Instance;

 private:
  void OnWake() override;
  platform::Task<> CheckUpdate();
};

class UpdateButton final : public platform::Component {
 public:
  static void Describe(platform::Description<UpdateButton>);
  void MoveToStore();

 private:
  void OnWake() override;
};

}  // namespace Vestra
