/*
 * Stands between its callers and the input manager it was last given. Setup makes the manager's
 * events sound again on this object, and the other methods pass questions and orders on to the
 * manager or, without one, fall back to a quiet default.
 */
#include "city/map/input/input_manager_middle_man.h"

#include "app/main_controller.h"
#include "city/map/input/input_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

// Both belong to the counted object that is named after them.
template <class... Arguments>
void Relay(Event<Arguments...>& from, Event<Arguments...>& to, Counted& ownerOfTo) {
  // Held by address, since a copy would not know listeners added later. The event is a member of
  // its owner, so the address lasts as long as that object does.
  from.Add(ownerOfTo, [to = &to](const Arguments&... arguments) { to->Raise(arguments...); });
}

}  // namespace

InputManagerMiddleMan& MapInput() { return *Vestra::MainController::Instance->InputManager; }

void InputManagerMiddleMan::Setup(InputManager& manager) {
  const auto relay = [&](auto... event) { (Relay(manager.*event, this->*event, *this), ...); };
  using All = MapInputEvents;
  // An event left out of this list is not heard here, so one added to MapInputEvents has to be
  // added too. OnLongClick and OnMouseUp belong to the manager itself and are not passed on.
  relay(&All::OnZoomStart, &All::OnZoomFinish, &All::OnAnyClick, &All::OnBackButtonEvent, &All::OnMapClick,
        &All::OnBackgroundClick, &All::OnInputModeChanged, &All::OnLongClickBeginEvent,
        &All::OnLongClickCancelEvent);
  inputManager = manager;
}

InputMode InputManagerMiddleMan::InputMode() const {
  return inputManager ? inputManager->InputMode() : InputMode::Standard;
}

bool InputManagerMiddleMan::HaveSomethingInHand() const {
  return inputManager && inputManager->HaveSomethingInHand();
}
bool InputManagerMiddleMan::BlockInput() const { return inputManager && inputManager->BlockInput; }

void InputManagerMiddleMan::SetBlockInput(bool block) {
  if (inputManager) inputManager->BlockInput = block;
}

void InputManagerMiddleMan::FeedingModeOn() {
  if (inputManager) inputManager->FeedingModeOn();
}

void InputManagerMiddleMan::OnBuildingModeOn() {
  if (inputManager) inputManager->OnBuildingModeOn();
}

void InputManagerMiddleMan::OnBuildingModeOff() {
  if (inputManager) inputManager->OnBuildingModeOff();
}

void InputManagerMiddleMan::SelectObject(Ref<ISelectable> obj) {
  if (inputManager) inputManager->SelectObject(std::move(obj));
}

void InputManagerMiddleMan::UnselectObject(UnselectReason unselectReason) {
  if (inputManager) inputManager->UnselectObject(unselectReason);
}

}  // namespace Ostrel
