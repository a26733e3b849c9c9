/*
 * Runs a debug panel on which an account, a test date, a start location, a server and a data file
 * are chosen before the game starts. OnWake fills the controls from saved files and current
 * settings, and their handlers write changes straight back to those settings. The typed id, the
 * buttons and the rows of both lists all end in Login, which starts the game and destroys the
 * panel. Each dropdown has a vector of version numbers beside it, and the two must stay in the
 * same order, because a choice arrives as an index.
 */
#include "devtools/account_chooser.h"

#include <sstream>

#include "app/main_controller.h"
#include "app/start_controller.h"
#include "city/config/database/data_base_setup.h"
#include "city/net/network.h"
#include "city/profile/profile_controller.h"
#include "core/helpers/device.h"
#include "devtools/console/arguments.h"
#include "devtools/debug_controller.h"
#include "devtools/debug_hud.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AccountItem) {
  BASE(Component);
  FIELDS(AccountId, LoginButton, ActionButton);
}

DESCRIBE(PanelAccountChooser) {
  BASE(Component);
  FIELDS(HistoryLimit, DateTimeField, CustomId, DebugAppsflyerIdText, DebugIDFAText, BuildHash,
         ServerSelectedField, DataFileSelectedField, SetLocationToggle, DataUseServerConfigsToggle,
         DataUseUpdateByTablesToggle);
  FIELDS(StartLocationDropdown, ServersDropdown, DataFilesDropdown, FavoritesPanel, HistoryPanel, DataFileRow,
         ServerInputField, FavoriteItemTemplate, HistoryItemTemplate);
  OPERATIONS(OnEnter, OnAdd, OnNewProfile, OnDeviceId);
}

namespace {

constexpr std::string_view historyFile = "accountHistory.txt", favoritesFile = "favoriteAccounts.txt";
constexpr std::size_t visibleHashLength = 8;
// Stands for a server that isn't in the list; ServerInputField is shown for this value alone.
constexpr int customServer = -4;

// A limit of 0 reads nothing, and the default of -1 counts away from 0, so the whole file is read.
// A file that doesn't exist gives no lines.
std::deque<std::string> ReadFileLines(std::string_view name, int maxLinesCount = -1) {
  const std::string path = InFolder(Folders().data, name);
  std::istringstream file(FileExists(path) ? ReadFile(path) : "");
  std::deque<std::string> lines;
  for (std::string line; maxLinesCount-- != 0 && std::getline(file, line);) lines.push_back(line);
  return lines;
}

// Replaces the whole file, with one entry on each line as ReadFileLines expects.
void WriteFileLines(std::string_view name, const std::deque<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  KeepFile(InFolder(Folders().data, name), text);
}

// "2027-03-10 10:00:00"
std::string Written(DateTime time) {
  std::string text;
  time.Spell(text);
  // The date takes 10 characters, the separator one and the time 8. What follows the seconds is
  // cut off, and the separator at index 10 becomes a space.
  text.resize(19);
  text[10] = ' ';
  return text;
}

std::optional<DateTime> ReadLocalTime(std::string_view text) {
  DateTime time;
  if (!time.Unspell(text)) return {};
  // The typed text carries no zone of its own here; it is taken as local time.
  return time.OfKind(DateKind::Local);
}

// The id may be a number or a text. A text that isn't a number gives 0, as does a missing id.
int ArtifactIdOf(const JsonObject& build) {
  const JsonValue* const id = build.Find("artifactID");
  if (id && id->Kind() == JsonKind::Text) return Arguments::IntIfAny(id->AsText()).value_or(0);
  return build.GetInt("artifactID", 0);
}

// Adds to the numbers and the names together, so that an index means the same version in both.
void AddVersion(int version, std::string name, std::vector<int>& versions, Dropdown& list) {
  versions.push_back(version);
  std::vector<std::string> names = list.Options();
  names.push_back(std::move(name));
  list.SetOptions(std::move(names));
  list.Object().SetActive(true);  // without anything to choose from it is hidden
}

bool UpdateVersionSelected(int version, const std::vector<int>& versions, Dropdown& list, Text& selected) {
  const auto found = std::ranges::find(versions, version);
  if (found == versions.end()) return false;
  // Set silently, because the dropdown's handler leads back here and would otherwise run again.
  list.SetValueSilently(static_cast<int>(found - versions.begin()));
  // Reads the value that was just set, so it has to come after it.
  selected.SetText(list.Options()[list.Value()]);
  return true;
}

}  // namespace

void PanelAccountChooser::OnWake() {
  // Kept even when another date is shown, since TakeTestDate compares with it to see whether the
  // field was left alone.
  startDateTimeStr = Written(DateTime::Now());
  DateTimeField->SetText(lastStartDateTimeStr.empty() ? startDateTimeStr : lastStartDateTimeStr);
  if (const auto start = Vestra::StartController::Instance) {
    BuildHash->SetText(Format("build: (server) {} | (client) {}",
                              start->BuildServerHash.substr(0, visibleHashLength),
                              start->BuildClientHash.substr(0, visibleHashLength)));
  }
  ServersDropdown->OnValueChanged.Add(this,
                                      [this](int i) { SetCurrentSelectedServer(serversVersions.at(i)); });
  DataFilesDropdown->OnValueChanged.Add(
      this, [this](int i) { SetCurrentSelectedDataFile(dataFilesVersions.at(i)); });
  BindDataSwitches();
  // Favorites are loaded before the history, whose rows hide their button for ids that are already
  // favorites. An id that stands twice in the file gets one row.
  for (const std::string& id : ReadFileLines(favoritesFile))
    if (!favoriteItems.contains(id)) AddFavoriteItem(id);
  historyItems = ReadFileLines(historyFile, HistoryLimit);
  RefreshHistory();
  if (!DebugController::Instance) return;  // it is only looked at
  BindStartLocation();
  InitServersList();
}

void PanelAccountChooser::BindDataSwitches() {
  DataUseServerConfigsToggle->SetOnSilently(DataBaseSetup::UseServerConfigs);
  // This switch only shows the setting. The next one can be changed only while server configs are
  // in use.
  DataUseServerConfigsToggle->SetInteractable(false);
  DataUseUpdateByTablesToggle->SetOnSilently(DataBaseSetup::UseUpdateByTables);
  DataUseUpdateByTablesToggle->SetInteractable(DataBaseSetup::UseServerConfigs);
  DataUseUpdateByTablesToggle->OnValueChanged.Add(this,
                                                  [](bool on) { DataBaseSetup::UseUpdateByTables = on; });
}

void PanelAccountChooser::BindStartLocation() {
  const DebugController& options = *DebugController::Instance;
  SetLocationToggle->SetOnSilently(options.setStartLocation);
  StartLocationDropdown->SetInteractable(options.setStartLocation);
  // The handlers look up the controller anew at each call and don't keep the reference from above.
  SetLocationToggle->OnValueChanged.Add(this, [this](bool on) {
    StartLocationDropdown->SetInteractable(on);
    DebugController::Instance->setStartLocation = on;
  });
  std::vector<std::string> names;
  // The index of an option is cast to the enum and back, so the values must be listed as 0, 1, 2
  // and so on, without gaps.
  for (const LocationsType location : ValuesOf<LocationsType>()) names.push_back(ToText(location));
  StartLocationDropdown->SetOptions(std::move(names));
  StartLocationDropdown->SetValueSilently(static_cast<int>(options.StartLocation));
  StartLocationDropdown->OnValueChanged.Add(
      this, [](int i) { DebugController::Instance->StartLocation = static_cast<LocationsType>(i); });
}

void PanelAccountChooser::InitServersList() {
  if (!DebugController::Instance->ProductionServerDebug) return;
  for (const Ref<Text>& field : {ServerSelectedField, DataFileSelectedField})
    field->SetText("uncheck ProductionServerDebug to be able to select");
}

// --- Logging in

void PanelAccountChooser::OnEnter() {
  // An empty field is ignored, so no login happens without an id.
  if (!CustomId->GetText().empty()) Login(CustomId->GetText());
}

void PanelAccountChooser::OnAdd() {
  if (!CustomId->GetText().empty()) AddToFavorites(CustomId->GetText());
}

// A random number of five to seven digits serves as the new id.
void PanelAccountChooser::OnNewProfile() { Login(std::to_string(RandomInt(10'000, 9'999'999))); }
void PanelAccountChooser::OnDeviceId() { Login(Vestra::DeviceUtils::UDID()); }

void PanelAccountChooser::Login(std::string platformId) {
  Log("Login platformId: {}", platformId);
  // Fields left empty don't overwrite the values set before.
  if (!DebugAppsflyerIdText->GetText().empty())
    ProfileController::appsFlyerId = DebugAppsflyerIdText->GetText();
  if (!DebugIDFAText->GetText().empty()) ProfileController::idfa = DebugIDFAText->GetText();
  ShowChoiceOnHud();
  // Comes before the check of the date, so the id is in the history even when the date is refused.
  AddToHistory(platformId);
  // An unreadable date stops the login: the field goes back to the time at which the panel opened,
  // and the panel stays.
  if (!TakeTestDate()) return DateTimeField->SetText(startDateTimeStr);
  // The id is moved away here, so whatever needs it must come earlier.
  Vestra::MainController::Instance->StartGame(std::move(platformId));
  Object().Destroy();
}

void PanelAccountChooser::ShowChoiceOnHud() const {
  const DebugController& options = *DebugController::Instance;
  if (!options.debugHud) return;
  DebugHUD& hud = *options.debugHud->Find<DebugHUD>();
  hud.UpdateVersionText(Format("{} - {}", ServerSelectedField->GetText(), DataFileSelectedField->GetText()));
  // Just one note is added: with both options on, it is the one for local data.
  if (options.LoadDataLocal) {
    hud.AppendVersionText(" // Data Local");
  } else if (options.LoadBundlesLocal) {
    hud.AppendVersionText(" // Bundles Local");
  }
}

bool PanelAccountChooser::TakeTestDate() {
  std::string typed(Trimmed(DateTimeField->GetText()));
  // The untouched opening time counts as no test date, so the game doesn't start with a fixed
  // clock just because the field was filled.
  if (typed == startDateTimeStr) typed.clear();
  std::optional<DateTime>& date = DebugController::Instance->TestDateTime;
  // Also clears the date of an earlier login when none is typed, or when the text can't be read.
  date = typed.empty() ? std::nullopt : ReadLocalTime(typed);
  if (!typed.empty() && !date) return false;
  // Remembered only once it is accepted, and empty when there is no test date; OnWake offers it
  // again.
  lastStartDateTimeStr = typed;
  return true;
}

// --- The two lists

AccountItem& PanelAccountChooser::AddRow(AccountItem& original, SceneObject& list, const std::string& id) {
  AccountItem& row = Instantiate(original, &list);
  // The copy is switched on explicitly, so the template itself may stay inactive in the panel.
  row.Object().SetActive(true);
  row.AccountId->SetText(id);
  // The id is captured by value, as the click comes long after the caller's string may be gone.
  row.LoginButton->OnClick.Add(this, [this, id] { Login(id); });
  return row;
}

// Rebuilds all rows. The old ones are destroyed immediately, because the loop waits for the number
// of children to fall to 0.
void PanelAccountChooser::RefreshHistory() {
  while (HistoryPanel->ChildCount() > 0) HistoryPanel->Child(0).DestroyNow();
  for (const std::string& id : historyItems) {
    AccountItem& row = AddRow(*HistoryItemTemplate, *HistoryPanel, id);
    const bool isDevice = id == Vestra::DeviceUtils::UDID();
    // Changes only the label; the row's buttons still work with the real id.
    if (isDevice) row.AccountId->SetText("DEVICE ID");
    row.ActionButton->Object().SetActive(!isDevice && !favoriteItems.contains(id));
    row.ActionButton->OnClick.Add(this, [this, id] { AddToFavorites(id); });
  }
}

void PanelAccountChooser::AddToHistory(const std::string& id) {
  // Compares with the newest entry only: logging in as A, B and A again gives three entries, but A
  // twice in a row gives one.
  if (!historyItems.empty() && historyItems.front() == id) return;
  historyItems.push_front(id);
  // New ids enter at the front, so the oldest are the ones cut off.
  if (std::ssize(historyItems) > HistoryLimit) historyItems.resize(HistoryLimit);
  WriteFileLines(historyFile, historyItems);
}

void PanelAccountChooser::AddToFavorites(const std::string& id) {
  if (favoriteItems.contains(id)) return;
  AddFavoriteItem(id);
  WriteFavorites();
}

// Adds the row without writing the file, so OnWake can use it while reading that file.
// AddToFavorites writes afterwards.
void PanelAccountChooser::AddFavoriteItem(const std::string& id) {
  AccountItem& row = AddRow(*FavoriteItemTemplate, *FavoritesPanel, id);
  row.ActionButton->OnClick.Add(this, [this, id] { RemoveFromFavorite(id); });
  favoriteItems[id] = row;
}

void PanelAccountChooser::RemoveFromFavorite(const std::string& id) {
  // The id must be among the favorites. The row goes first, since it is reached through the entry
  // erased next.
  favoriteItems[id]->Object().Destroy();
  favoriteItems.erase(id);
  WriteFavorites();
}

void PanelAccountChooser::WriteFavorites() const {
  std::deque<std::string> ids;
  for (const auto& [id, _] : favoriteItems) ids.push_back(id);
  WriteFileLines(favoritesFile, ids);
}

// --- The builds

std::vector<PanelAccountChooser::Version> PanelAccountChooser::ParseJson(const JsonArray& builds,
                                                                         int limitCount,
                                                                         std::string_view currentHash) {
  std::vector<Version> versions;
  for (const JsonValue& entry : builds) {
    // Entries that aren't objects are passed over without using up the limit.
    if (entry.Kind() != JsonKind::Object) continue;
    // A limit of 0 gives nothing; a negative one moves away from 0 and so takes every build.
    if (limitCount-- == 0) break;
    const JsonObject build = entry.AsObject();
    const int id = ArtifactIdOf(build);
    const std::string hash = build.GetText("hash"), branch = build.GetText("branch");
    std::string date = build.GetText("buildDate");
    // Drops the zone: "2027-03-10T10:00:00+03:00" becomes "2027-03-10 10:00:00" after the next
    // line. Without a plus sign, find gives npos and the whole text stays.
    date = date.substr(0, date.find('+'));
    std::ranges::replace(date, 'T', ' ');
    // Gives, say, "!!! [2027-03-10 10:00:00] 57 (main) /1a2b3c4d", where the marks show the build
    // with the current hash. A branch that equals the hash is left out.
    versions.push_back(
        {id, Format("{}[{}] {}{} /{}", hash == currentHash ? "!!! " : "", date, id,
                    branch == hash ? "" : Format(" ({})", branch), hash.substr(0, visibleHashLength))});
  }
  return versions;
}

// A saved version that is no longer listed gives way to the first of the list, and so does a
// missing preference. An empty list gives -1.
int PanelAccountChooser::GetLastSelected(std::string_view key, const std::vector<int>& versions) {
  if (versions.empty()) return -1;
  const int last = Preferences().GetInt(key, versions.front());
  return std::ranges::count(versions, last) > 0 ? last : versions.front();
}

void PanelAccountChooser::AddServerVersion(int version, std::string name) {
  AddVersion(version, std::move(name), serversVersions, *ServersDropdown);
}

void PanelAccountChooser::AddDataFileVersion(int version, std::string name) {
  AddVersion(version, std::move(name), dataFilesVersions, *DataFilesDropdown);
}

void PanelAccountChooser::SetCurrentSelectedServer(int version) {
  // Judged by the version that was asked for, before an unlisted one is replaced below.
  DataFileRow->SetActive(version > 0);
  if (UpdateVersionSelected(version, serversVersions, *ServersDropdown, *ServerSelectedField)) {
    // Only listed versions are saved, so the fallback doesn't overwrite the last real choice.
    Preferences().Set("PREF_LAST_USER_SERVER", version);
  } else {
    version = customServer;
  }
  Network::ServerDescription().CurrentDevelopmentServer = version;
  // Shown both when the custom entry is picked and when the version wasn't found.
  ServerInputField->SetActive(version == customServer);
}

void PanelAccountChooser::SetCurrentSelectedDataFile(int version) {
  // Unlike with servers, an unlisted version changes nothing: the earlier choice and the
  // preference stay.
  if (!UpdateVersionSelected(version, dataFilesVersions, *DataFilesDropdown, *DataFileSelectedField)) return;
  Preferences().Set("PREF_LAST_USER_DATA_FILE", version);
  // A listed -1 stands for no particular data file, so the setting is emptied.
  Network::ServerDescription().CurrentDevelopmentDataFile =
      version == -1 ? std::nullopt : std::optional(version);
}

}  // namespace Ostrel
