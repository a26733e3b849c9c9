#pragma once

#include <deque>

#include "platform/object/ordered_map.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Dropdown;
class InputField;
class JsonArray;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class AccountItem final : public platform::Component {
 public:
  static void Describe(platform::Description<AccountItem>);

  platform::Ref<platform::Text> AccountId;
  platform::Ref<platform::Button> LoginButton, ActionButton;
};

// The developers' first screen: the game starts as whoever is chosen here, also on another day.
class PanelAccountChooser final : public platform::Component {
 public:
  static void Describe(platform::Description<PanelAccountChooser>);

  // --- The builds of the server and of its data. Nobody has a list of them yet.
  struct Version {
    int Id;
    std::string Name;
  };
  // With a negative limit, all of them.
  static std::vector<Version> ParseJson(const platform::JsonArray& builds, int limitCount,
                                        std::string_view currentHash);
  static int GetLastSelected(std::string_view key, const std::vector<int>& versions);
  void AddServerVersion(int version, std::string name);
  void AddDataFileVersion(int version, std::string name);
  void SetCurrentSelectedServer(int version);
  void SetCurrentSelectedDataFile(int version);

 private:
  void OnWake() override;
  void BindDataSwitches();
  void BindStartLocation();
  void InitServersList();

  void OnEnter();
  void OnAdd();
  void OnNewProfile();
  void OnDeviceId();
  void Login(std::string platformId);
  void ShowChoiceOnHud() const;
  bool TakeTestDate();  // false for one that can't be read

  AccountItem& AddRow(AccountItem& original, platform::SceneObject& list, const std::string& id);
  void RefreshHistory();
  void AddToHistory(const std::string& id);
  void AddToFavorites(const std::string& id);
  void AddFavoriteItem(const std::string& id);
  void RemoveFromFavorite(const std::string& id);
  void WriteFavorites() const;

  static inline std::string lastStartDateTimeStr;  // as typed at the last log-in
  std::string startDateTimeStr;
  int HistoryLimit = 20;
  std::deque<std::string> historyItems;  // the newest first
  platform::OrderedMap<std::string, platform::Ref<AccountItem>> favoriteItems;
  std::vector<int> serversVersions, dataFilesVersions;

  platform::Ref<platform::InputField> DateTimeField, CustomId, DebugAppsflyerIdText, DebugIDFAText;
  platform::Ref<platform::Text> BuildHash, ServerSelectedField, DataFileSelectedField;
  platform::Ref<platform::Toggle> SetLocationToggle, DataUseServerConfigsToggle, DataUseUpdateByTablesToggle;
  platform::Ref<platform::Dropdown> StartLocationDropdown, ServersDropdown, DataFilesDropdown;
  platform::Ref<platform::SceneObject> FavoritesPanel, HistoryPanel, DataFileRow, ServerInputField;
  platform::Ref<AccountItem> FavoriteItemTemplate, HistoryItemTemplate;
};

}  // namespace Ostrel
