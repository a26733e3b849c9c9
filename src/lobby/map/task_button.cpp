#include "lobby/map/task_button.h"

#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/input/button.h"

namespace Vestra {

DESCRIBE(TaskButton) {
  BASE(Component);
  FIELDS(_buttonView, Buttons);
}

void TaskButton::OnInjected() { Object().SetActive(false); }
void TaskButton::OnStart() { _buttonView->OnClick.Add(this, &TaskButton::OnClickView); }
void TaskButton::OnClickView() const { Buttons->SetActive(!Buttons->IsActive()); }

}  // namespace Vestra
