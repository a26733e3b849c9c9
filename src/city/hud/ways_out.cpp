#include "city/hud/ways_out.h"

#include "city/economy/energy.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/hud/ui_controller.h"
#include "city/windows/window_manager.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;

WindowManager& CityWindows() { return *UIController::Instance->WindowManager; }

void OpenEnergyWindowOf(Energy& energy) { CityWindows().OpenWindowOnTop(BaseEnergyWindow::Data(energy)); }

void OpenReskinWindow(Entity&) {
  // TODO(feature_windows): the ReskinWindow on top, with a ReskinWindowData of the building
}

void OpenQuestsWindow() { CityWindows().AddWindowToQueue(WindowPaths::Quests); }

bool IsQuestsWindow(const BaseWindow& window) { return ClassNameOf(window).ends_with("QuestsWindow"); }

void OpenSocialWindow() {
  // TODO(city_social): queue the SocialWindow, unless it is queued or open
}

void OpenBankWindow(BankType) {
  // TODO(offer_windows): BankWindow::OpenWindowOnTop on that page, from the lobby
}

void GoToMainBoard(std::optional<int> /*questId*/) {
  Vestra::ScreenController::Instance->Transition(Vestra::ScreenState::MissionGame,
                                                 {Vestra::ScreenController::Instance, [] {
                                                    // TODO(merge): MergeBoardController::Init of the main
                                                    // board, where BoardTaskPopup jumps to the order
                                                  }});
}

}  // namespace Ostrel
