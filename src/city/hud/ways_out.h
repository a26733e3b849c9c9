#pragma once

#include <string_view>

namespace Ostrel {

class BaseWindow;
class Energy;
class Entity;
class WindowManager;
enum class BankType;

// Where the HUD and the tooltips send the player.

namespace WindowPaths {
inline constexpr std::string_view Social = "Prefabs/UI/Windows/SocialWindow/SocialWindow";
}  // namespace WindowPaths

// One step, as the back key does where no window is open: out of a bubble, a move or a mode, or home. False
// in the quiet town.
bool GoBackInCity();
// Out of the offer of land that the lesson does not speak of, else out of the lesson, as a tap beside it
// does.
void GoBackInLesson();

void OpenEnergyWindowOf(Energy& energy);
void OpenReskinWindow(Entity& building);
void OpenQuestsWindow();
bool IsQuestsWindow(const BaseWindow& window);
void OpenSocialWindow();
void OpenBankWindow(BankType page);
void GoToMainBoard();
void GoToStoryEvent(std::string_view eventKey);  // its board, or its end popup; nothing for another event
void GoToOrder(int questId);                     // of the main board

}  // namespace Ostrel
