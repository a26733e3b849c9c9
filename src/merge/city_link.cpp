#include "merge/city_link.h"

#include "city/feature_windows/quests/quests_window.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "lobby/map/camera/camera_controller.h"
#include "platform/scenes/scene.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

using Ostrel::TheWindows;
using Ostrel::WindowManager;

namespace {

template <class Open>
void InTown(Open open) {
  UIViewController::Instance->HideAll();
  const auto& screens = ScreenController::Instance;
  screens->Transition(ScreenState::Lobby, {screens, [open] {
                                             CityLink::LeaveGarden();
                                             InNextFrame(ScreenController::Instance, open);
                                           }});
}

}  // namespace

bool CityLink::IsAnyWindowOpen() { return WindowManager::Instance && TheWindows().IsAnyWindowOpen(); }

SignalStream CityLink::WindowOpens() {
  return WindowManager::Instance ? TheWindows().OnStartOpenObservable().Signal() : Silent();
}

SignalStream CityLink::LastWindowCloses() {
  return WindowManager::Instance ? TheWindows().LastWindowClosedObservable() : Silent();
}

void CityLink::LeaveGarden() {
  if (const auto eye = CameraController::Instance) eye->IsGardenShown.Set(false);
}

void CityLink::OpenQuestsWindow(std::optional<int> quest) {
  InTown([quest] { quest ? Ostrel::QuestsWindow::OpenWindow(*quest) : Ostrel::QuestsWindow::OpenWindow(); });
}

void CityLink::OpenPlayersPage() {
  InTown([] { Ostrel::StickerbookWindow::Open(Ostrel::StickerbookPageType::CityInfo); });
}

bool CityLink::IsFirstTutorialFinished() {
  const auto tutorials = Scenes::Find<Ostrel::TutorialController>();
  return tutorials && tutorials->IsFirstStartTutorialFinished();
}

bool CityLink::IsQuiet() {
  if (Ostrel::TheTutorials().IsActive() || Ostrel::TutorialController::IsHandFull()) return false;
  const auto button = GardenButton();
  return button && button->IsActive();
}

Ref<SceneObject> CityLink::BoardButton() { return Scenes::FindObject("ButtonBoardMain"); }
Ref<SceneObject> CityLink::GardenButton() { return Scenes::FindObject("GardenButton"); }

}  // namespace Vestra
