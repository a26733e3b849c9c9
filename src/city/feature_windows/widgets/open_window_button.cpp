/*
 * Opens a window from a button and hands it the owner found above that button, so its widgets read
 * the same model.
 */
#include "city/feature_windows/widgets/open_window_button.h"

#include "city/windows/window_manager.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(OpenWindowButton) {
  BASE(Button);
  FIELDS(windowToOpenPath);
}

void OpenWindowButton::Init(IOwner&) {
  OnClick.Add(this, [this] { TheWindows().OpenWindowOnTop(windowToOpenPath, Object().FindAbove<IOwner>()); });
}

DESCRIBE(OwnedWindow) { BASE(BaseWindow); }

void OwnedWindow::Init(const Ref<IOwner>& owner) {
  // Must be set first: widgets that ask for Model() are answered through owner_.
  owner_ = owner;
  InitOwnedWidgets(Object(), *this);
}

}  // namespace Ostrel
