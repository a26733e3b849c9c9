/*
 * Runs the developers' console: the input line with its history and help, the filtered log, the
 * option toggles, the shops and the panel about the player. OnWake fills the command table and
 * loads the history; Init binds the toggles and builds the buttons and lists. A typed line goes
 * from OnEnterClick to ConvertCheat, which saves it, finds its action in cheatActions and calls
 * it. Saving and the two history buttons share lastCheatList and lastCheatListIndex. Switch opens
 * the console or closes it, depending on its present state.
 */
#include "devtools/console/console_debug.h"

#include "city/config/database/data_base_setup.h"
#include "city/economy/ad_controllers.h"
#include "city/net/network.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "core/text/letters.h"
#include "devtools/console/window_cheat.h"
#include "devtools/debug_controller.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ConsoleDebug) {
  BASE(Component);
  FIELDS(enterText, mainLog, isOKText, serverPath, HelpPanel, HelpParent, HelpText, blackMarketList,
         itemSources, logChannels, cheatButtons, cheatButton, StoreConfigsButton);
  FIELDS(ExceptionToggle, DailyCashToggle, AnalyticsToggle, AdLoadFailedToggle, IngonreBingoTutorialToggle,
         LogCashMonthCardByCurrentTimeToggle, BlackShopToggle);
  FIELDS(debugshow, PayerType, RandomAdInfo, RequestTotalPayTime, Country, selectCountry, AppsFlyerIdInput);
  OPERATIONS(Switch, OnEnterClick, OnNextClick, OnPrevClick, OnHelp, ToggleBlackMarketList, OpenBlackShop,
             OpenBlackShopDecor, OpenDebugShow, CloseDebugShow, SetCountry, GetAppsFlyerAward);
}

namespace {

void Flip(SceneObject& object) { object.SetActive(!object.IsSwitchedOn()); }

SceneObject& AddLabelled(std::string_view path, SceneObject& list, std::string_view label) {
  SceneObject& made = ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, path, &list);
  // The prefab has to contain a Text, which may be switched off. The caller gets the new object
  // back to hook its own handler to it.
  made.FindBelow<Text>(Inactive::Include)->SetText(std::string(label));
  return made;
}

// Takes what stands before the first dash: "FR-France" gives "FR". Without a dash, find returns
// npos and the whole text is kept.
std::string CodeOf(const std::string& country) { return country.substr(0, country.find('-')); }

}  // namespace

void ConsoleDebug::OnWake() {
  mainLog->SetText("");
  RegisterEconomy();
  RegisterTutorials();
  RegisterQuestsAndMap();
  RegisterShopsAndPromotions();
  RegisterFriends();
  RegisterDiagnostics();
  ReadHistory();
  StoreConfigsButton->Object().SetActive(DataBaseSetup::UseServerConfigs && DataBaseSetup::UseUpdateByTables);
}

void ConsoleDebug::Init() {
  BindOptions();
  AddCheatButtons();
  ListLogChannels();
  ListItemSources();
  Logger::Instance->OnFilteredMessage.Add(this, &ConsoleDebug::ShowLastText);
}

void ConsoleDebug::OnDisable() {
  if (Logger::Instance) Logger::Instance->InvalidateFilteredMessages();
}

void ConsoleDebug::Switch() {
  const std::optional<int> server = Network::ServerDescription().CurrentDevelopmentServer;
  serverPath->SetText(server ? std::to_string(*server) : "");
  Flip(Object());
  // On opening, the console becomes the last child of its parent: among five children it gets
  // index 4.
  if (Object().IsSwitchedOn()) Object().SetSiblingIndex(Object().Parent()->ChildCount() - 1);
}

// --- The line

void ConsoleDebug::RegisterCheat(std::string_view name, Action action) {
  // Names are stored in small letters and ConvertCheat lowers the typed one too, so "$SETCASH(5)"
  // finds "setCash". A clash raises during OnWake, when the commands are registered.
  if (!cheatActions.emplace(InSmallLetters(name), std::move(action)).second)
    Raise("There are two commands {}", name);
}

void ConsoleDebug::OnEnterClick() {
  try {
    // The line is copied because a command may write to enterText while its text is still being
    // read.
    ConvertCheat(std::string(enterText->GetText()));
  } catch (const std::exception&) {
    LogError("WTF {}", CurrentErrorText());
  }
  // Cleared after a failure too; the line can be fetched back from the history.
  enterText->SetText("");
}

void ConsoleDebug::ConvertCheat(const std::string& text) {
  if (text.empty()) return;
  if (text[0] != '$' && text[0] != '/') return ShowWrongCheat();
  // Saved before it is taken apart, so a line with a missing bracket or a misspelt name can be
  // called up again and corrected.
  Remember(text);
  const std::size_t open = text.find('('), close = text.find(')');
  if (open == std::string::npos || close == std::string::npos) return ShowWrongCheat();
  if (close < open) Raise("\")\" comes before \"(\"");
  // In "$setCash(500)" the brackets are at 8 and 12, so the name is the 7 characters from 1 and
  // the argument the 3 from 9. The first character is "$" or "/", so open is at least 1 and open -
  // 1 can't wrap around. Text after the first ")" is ignored.
  const auto command = cheatActions.find(InSmallLetters(text.substr(1, open - 1)));
  if (command == cheatActions.end()) return ShowWrongCheat();
  // Written before the action runs, so that the action can put its own answer in its place.
  isOKText->SetText("OK:" + command->first);
  command->second(text.substr(open + 1, close - open - 1));
}

void ConsoleDebug::ShowWrongCheat() {
  isOKText->SetText("wrong cheat");
  enterText->SetText("wrong cheat");
}

void ConsoleDebug::ReadHistory() {
  try {
    for (const JsonValue& line : JsonArray::Parse(Preferences().GetText(CHEAT_HISTORY_LIST_KEY, "[]")))
      lastCheatList.emplace_back(line.AsText());
  } catch (const Error& error) {
    LogWarning("The console's history can't be read: {}", error.what());
  }
  // Points at the newest line, or is -1 when there is none.
  lastCheatListIndex = static_cast<int>(lastCheatList.size()) - 1;
}

void ConsoleDebug::Remember(const std::string& line) {
  // A line entered again moves to the end instead of being listed twice.
  std::erase(lastCheatList, line);
  lastCheatList.push_back(line);
  if (lastCheatList.size() > MAX_LAST_CHEAT_LIST_INDEX) lastCheatList.erase(lastCheatList.begin());
  Preferences().Set(CHEAT_HISTORY_LIST_KEY, JsonArray::From(lastCheatList).ToJson());
  // Flushed at once, because the command itself runs only after this.
  Preferences().Flush();
  lastCheatListIndex = static_cast<int>(lastCheatList.size()) - 1;
}

void ConsoleDebug::OnNextClick() {
  if (lastCheatList.empty()) return;
  // Goes round at the end: with three lines, 2 is followed by 0. The -1 that OnPrevClick can leave
  // behind also becomes 0.
  if (++lastCheatListIndex >= std::ssize(lastCheatList)) lastCheatListIndex = 0;
  enterText->SetText(lastCheatList[lastCheatListIndex]);
}

void ConsoleDebug::OnPrevClick() {
  if (lastCheatList.empty()) return;
  if (lastCheatListIndex < 0) lastCheatListIndex = static_cast<int>(lastCheatList.size()) - 1;
  // Shows the line first and steps back afterwards, so the first press after a command brings up
  // that command. With lines a, b, c the presses give c, b, a, and then c again, as -1 is turned
  // into the last index.
  enterText->SetText(lastCheatList[lastCheatListIndex--]);
}

void ConsoleDebug::OnHelp() {
  Flip(*HelpPanel);
  // The list is built on the first opening and kept, so a command registered later would not be in
  // it.
  if (std::exchange(isHelpInited, true)) return;
  for (const auto& [name, _] : cheatActions) {
    Button& entry = Instantiate(*HelpText, HelpParent.Get());
    entry.Object().SetActive(true);
    entry.Object().FindBelow<Text>()->SetText(name);
    entry.OnClick.Add(this, [this, name] { SetCheatText(name); });
  }
}

void ConsoleDebug::SetCheatText(std::string_view name) {
  // Leaves a line such as "$setcash()", ready for an argument to be typed between the brackets.
  enterText->SetText(Format("${}()", name));
  HelpPanel->SetActive(false);
}

// --- The log and the options

void ConsoleDebug::ShowLastText() {
  // Messages also arrive while the console is hidden; the text is then not fetched.
  if (IsActive()) mainLog->SetText(Logger::Instance->GetFilteredMessages());
}

void ConsoleDebug::BindOptions() {
  // Ties a toggle to one bool field, given as a pointer to member, so five options share this
  // code. The toggle takes over the option's value silently, and before the handler is added, so
  // that showing the value doesn't count as a change.
  const auto bind = [this](Toggle& toggle, bool ReleaseOptions::* option) {
    toggle.SetOnSilently((*DebugController::Instance).*option);
    toggle.OnValueChanged.Add(this, [option](bool on) { (*DebugController::Instance).*option = on; });
  };
  bind(*ExceptionToggle, &ReleaseOptions::AutoExceptionWindow);
  bind(*DailyCashToggle, &ReleaseOptions::ForceSkipDailyCashDay);
  bind(*AdLoadFailedToggle, &ReleaseOptions::LoadAdsFailed);
  bind(*IngonreBingoTutorialToggle, &ReleaseOptions::IgnoreBingoTutorial);
  bind(*LogCashMonthCardByCurrentTimeToggle, &ReleaseOptions::LogCashMonthCardByCurrentTime);
  AnalyticsToggle->SetOnSilently(DebugController::Instance->Analytics);
  // Analytics goes through its setter, not a plain write to the field as with the options above.
  AnalyticsToggle->OnValueChanged.Add(DebugController::Instance, &DebugController::SetAnalytics);
  BlackShopToggle->OnValueChanged.Add(this, &ConsoleDebug::SetBlackShop);
}

void ConsoleDebug::ListLogChannels() {
  for (const LogType channel : ValuesOf<LogType>()) {
    const auto toggle = AddLabelled("Prefabs/UI/HUD/DebugToggle", *logChannels, NameOf(channel))
                            .FindBelow<Toggle>(Inactive::Include);
    toggle->SetOnSilently(Logger::Instance->IsLogEnabled(channel));
    // The channel is captured by value because the handler runs long after the loop has ended.
    toggle->OnValueChanged.Add(this, [channel](bool on) { Logger::Instance->EnableLog(channel, on); });
  }
}

void ConsoleDebug::SetBlackShop() { DebugController::Instance->HiddenShopOnly = BlackShopToggle->IsOn(); }

// --- The shops

void ConsoleDebug::ListItemSources() {
  for (const ItemSource source : ValuesOf<ItemSource>()) {
    SceneObject& entry =
        AddLabelled("Prefabs/UI/HUD/DebugHUDBlackMarketListItem", *itemSources, NameOf(source));
    // The list is closed first, then OpenItemsShop puts the console away and shows the window.
    entry.Find<Button>()->OnClick.Add(this, [this, source] {
      ToggleBlackMarketList();
      OpenItemsShop(source);
    });
  }
}

void ConsoleDebug::ToggleBlackMarketList() { Flip(*blackMarketList); }

void ConsoleDebug::OpenItemsShop(ItemSource source) {
  // Switch flips the console, so this relies on being called while it is open; the same goes for
  // the two methods below.
  Switch();
  WindowCheat::Show({CheatTypeWindow::items, source});
}

void ConsoleDebug::OpenBlackShop() {
  Switch();
  WindowCheat::Show({CheatTypeWindow::buildings});
}

void ConsoleDebug::OpenBlackShopDecor() {
  Switch();
  WindowCheat::Show({CheatTypeWindow::decor});
}

// --- About the player

void ConsoleDebug::OpenDebugShow() {
  // Filled before it is shown, so the panel doesn't appear with the values of its last opening.
  Refresh();
  debugshow->SetActive(true);
}

void ConsoleDebug::CloseDebugShow() { debugshow->SetActive(false); }

void ConsoleDebug::Refresh() {
  const std::string country = ProfileController::GetCountry();
  const auto& countries = selectCountry->Options();
  const auto listed = std::ranges::find(countries, country, &CodeOf);
  // Entry 0 also serves for a country that isn't listed, and then the field below gets the code.
  // With "DE-Germany" and "FR-France", "FR" selects 1 and empties the field, while "XX" selects 0
  // and fills in "XX". SetCountry reads them back the same way, so an unchanged panel yields the
  // same country.
  selectCountry->SetValue(listed == countries.end() ? 0 : static_cast<int>(listed - countries.begin()));
  Country->SetText(selectCountry->Value() == 0 ? country : "");

  const ProfileController& profile = TheProfile();
  // Without a player, the method ends before the ad counts are asked for.
  if (!profile.PlayerId) {
    PayerType->SetText("");
    return RandomAdInfo->SetText("");
  }
  PayerType->SetText(DailyCashSalePromotion::IsPayer() ? "付费用户" : "未付费用户");
  RandomAdInfo->SetText(Format("{} / {}", profile.AdAwardController->GetCurrentAdsCount(),
                               profile.AdAwardController->GetMaxAdsCount()));
  const auto gifts = ThePromotions().GetPromotions<TotalPayGiftPromotion>();
  // Shows 0 when there is no such promotion.
  RequestTotalPayTime->SetText(std::to_string(gifts.empty() ? 0 : gifts.front()->PromotionStartTime()));
}

void ConsoleDebug::SetCountry() {
  const std::string& typed = Country->GetText();
  DebugController::Instance->SetCountry(
      typed.empty() ? CodeOf(selectCountry->Options().at(selectCountry->Value())) : typed);
  CloseDebugShow();
  Switch();
}

void ConsoleDebug::GetAppsFlyerAward() {
  if (AppsFlyerIdInput->GetText().empty()) return;
  const auto leave = [this] {
    CloseDebugShow();
    // Switched off outright and not through Switch: the answer may come when the console is
    // already closed, and a flip would open it again.
    Object().SetActive(false);
  };
  CityServer().GetPurchaseHistoryAward(AppsFlyerIdInput->GetText(), {this, leave});
}

}  // namespace Ostrel
