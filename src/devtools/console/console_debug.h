/*
 * Keeps a table from cheat names to actions that take one string, with Refs to the controls around
 * it. DebugController calls Init right after it has made the debug HUD, and DebugHUD::OnConsole
 * leads to Switch. ConvertCheat takes a whole typed line, while SetCash and SetLevel can be called
 * without a console object.
 */
#pragma once

#include <functional>
#include <map>

#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Dropdown;
class InputField;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

// This declaration is enough for OpenItemsShop to take the enum by value: a scoped enum without a
// stated type rests on int.
enum class ItemSource;

// Runs lines like "$setCash(5000)", and shows the city's log, the options and buttons for the usual cheats.
class ConsoleDebug final : public platform::Component {
 public:
  static void Describe(platform::Description<ConsoleDebug>);
  static constexpr std::size_t MAX_LAST_CHEAT_LIST_INDEX = 20;
  static constexpr std::string_view CHEAT_HISTORY_LIST_KEY = "CHEAT_HISTORY_LIST_KEY";

  void Init();
  void Switch();
  void ConvertCheat(const std::string& text);  // what fails in the command raises

  // Static, so DebugController can set a new player's cash and level without reaching for the HUD.
  static void SetCash(int amount);
  static void SetLevel(int level);

 private:
  using Argument = const std::string&;
  using Action = std::function<void(Argument)>;

  void OnWake() override;
  void OnEnable() override { ShowLastText(); }
  void OnDisable() override;

  // --- The line
  void RegisterCheat(std::string_view name, Action action);
  void OnEnterClick();
  void ShowWrongCheat();
  void ReadHistory();
  void Remember(const std::string& line);
  void OnNextClick();
  void OnPrevClick();
  void OnHelp();
  void SetCheatText(std::string_view name);

  // --- The log and the options
  void ShowLastText();
  void BindOptions();
  void ListLogChannels();
  void SetBlackShop();

  // --- The shops
  void ListItemSources();
  void ToggleBlackMarketList();
  void OpenItemsShop(ItemSource source);
  void OpenBlackShop();
  void OpenBlackShopDecor();

  // --- About the player
  void OpenDebugShow();
  void CloseDebugShow();
  void Refresh();
  void SetCountry();
  void GetAppsFlyerAward();

  // --- The cheats, in console_commands.cpp
  void RegisterEconomy();
  void RegisterTutorials();
  void RegisterQuestsAndMap();
  void RegisterShopsAndPromotions();
  void RegisterFriends();
  void RegisterDiagnostics();
  void AddCheatButtons();
  void AddButton(std::string label, std::function<void()> action);
  void AddQuest(int id);
  // The id comes by value, since a coroutine may go on after the caller's own variables are gone.
  platform::Task<> AddFriend(int playerId);
  void ActionCheatGoToEntity(Argument entityId);

  // The map has no transparent comparison, so a lookup with a string_view needs a std::string made
  // first.
  std::map<std::string, Action> cheatActions;  // by their names in small letters
  std::vector<std::string> lastCheatList;      // the oldest first
  int lastCheatListIndex = 0;
  bool isHelpInited = false;
  // Strings put here hold their memory until they are removed or the console is destroyed.
  std::vector<std::string> memoryPressureChunks;

  platform::Ref<platform::InputField> enterText, Country, AppsFlyerIdInput;
  platform::Ref<platform::Text> mainLog, isOKText, serverPath, PayerType, RandomAdInfo, RequestTotalPayTime;
  platform::Ref<platform::Toggle> ExceptionToggle, DailyCashToggle, AnalyticsToggle, AdLoadFailedToggle,
      IngonreBingoTutorialToggle, LogCashMonthCardByCurrentTimeToggle, BlackShopToggle;
  platform::Ref<platform::Button> HelpText, StoreConfigsButton, cheatButton;
  platform::Ref<platform::Dropdown> selectCountry;
  platform::Ref<platform::SceneObject> HelpPanel, HelpParent, blackMarketList, itemSources, logChannels,
      cheatButtons, debugshow;
};

}  // namespace Ostrel
