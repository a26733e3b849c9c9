/*
 * Reports the start of a session, the time spent and the first steps of a player.
 * LogEvent_AppLaunched tells the launch and passes its count on to the login events, while
 * ReportProgressV2 and Initialize start coroutines owned by Program that wait for what they need,
 * so the caller does not have to. Several functions fill the one shared parameters buffer, so
 * filling and sending must not be split by a wait.
 */
#include "telemetry/analytics/events/session_events.h"

#include <algorithm>

#include "core/constants/environment.h"
#include "merge/shop/shop_controller.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/object/places.h"
#include "platform/stream/broker.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/quest_tables.h"
#include "telemetry/analytics/events/event.h"
#include "telemetry/promo/build_info.h"
#include "ui/game_messages.h"

namespace Vestra::AnalyticsController {

using namespace platform;

namespace {

// Returns at once when the profile controller exists already, so that a late caller does not wait
// for a message that may have gone by. Otherwise the message with the key All ends the wait, and
// those with another key are filtered out.
Task<> WaitForManagers() {
  co_await UserData::WaitUntilInstance();
  if (UserProfileSaveController::Instance) co_return;
  co_await NextOf(
      Receive<ManagerInitialized>().Filter([](const ManagerInitialized& m) { return m.Key == "All"; }));
}

// Hands the count back so that login_times carries the same number as valueToSum here.
std::int64_t TellLaunch(const UserData& save) {
  const std::int64_t count = save.AppEventData->GetCount("APP_LAUNCHED");
  Tell("APP_LAUNCHED", {{"valueToSum", count}, EverPaid, UserLevel, ConnectedDays});
  return count;
}

Task<> LogEvent_AppLaunchedAsync() {
  co_await UserData::WaitUntilInstance();
  WithSave(&TellLaunch);
}

void LogDeviceActiviate(const Services& services) {
  ClearParameters(parameters);
  AddParameters(parameters, {{"device_activate_time", DateTime::UtcNow()}});
  LogAppEvent_Ea_Once("device_activiate", parameters, services.telemetry->DeviceId());
}

// Without Services nothing is sent and _canLogUserData stays as it was. The player is logged in to
// telemetry before the first event, so that register and login come after his id is known.
// UidController::Instance must exist by now.
void LogAppEvent_Ea_Login(const Parameters& login, bool isFirstLogin) {
  const Ref<Services> services = Services::Instance();
  if (!services) return;
  _canLogUserData = true;
  SetSuperPropertiesFromLogin();
  services->telemetry->LogIn(UidController::Instance->Id);
  // The register key holds the unique id of the device, so it differs by device and not by player.
  // first_login_time is sent in this branch alone, while last_login_time below goes out at each
  // login.
  if (isFirstLogin) {
    LogAppEvent_Ea_Once("register", login, "register_" + services->device->uniqueId);
    LogAppEvent_Ea_UserSet({{"device_id", services->telemetry->DeviceId()},
                            {"channel", std::string()},
                            {"region", services->device->region},
                            {"first_login_time", DateTime::UtcNow()}},
                           true);
  }
  LogAppEvent_Ea("login", login);
  LogDeviceActiviate(*services);
  LogAppEvent_Ea_UserAdd({{"total_login", 1}});
  LogAppEvent_Ea_UserSet({{"app_version", GlobalVars::Version()},
                          {"build_number", Builder::BuildInfo::BuildNumber()},
                          {"last_login_time", DateTime::UtcNow()}});
}

// Clears the shared buffer first, since LogDeviceActiviate has used it just before and its time
// must not end up in player_info.
void LogEvent_PlayerInfo(const UserData& save) {
  const double earned = Preferences().GetFloat("AdCashEarnings");  // with advertisements, in dollars
  ClearParameters(parameters);
  AddParameters(parameters, {{"is_payer", save.Shop->IsPayUser()},
                             {"current_tasknum", static_cast<int>(save.Quest->Completed.Size())},
                             {"current_level", save.Level.Get()},
                             {"current_banknote", save.GetJewel()},
                             {"current_coin", save.GetGold()},
                             {"is_ad0.01", earned >= 0.01}});
  LogAppEvent_Kochava("player_info", parameters);
}

}  // namespace

void LogEvent_AppLaunched() {
  // With no save yet, APP_LAUNCHED alone is told, as soon as there is one; the login and
  // player_info events belong to the path below.
  if (!UserData::Instance) {
    LogEvent_AppLaunchedAsync().OwnedBy(Program());
    return;
  }
  WithSave([](const UserData& save) {
    const std::int64_t count = TellLaunch(save);
    const int days = GetConnectedDays();
    // A count of 0 or 1 is a first login. Count 1 with 0 days gives first_login true and no
    // Login_1day; count 5 with 2 days gives false, and Login_1day goes out too.
    const bool isFirst = count < 2;
    const Parameters login{{"first_login", isFirst}, {"login_times", count}, {"login_days", days}};
    LogAppEvent_Kochava("login", login);
    if (days >= 1) LogAppEvent_Firebase("Login_1day", login);
    LogAppEvent_Ea_Login(login, isFirst);
    LogEvent_PlayerInfo(save);
  });
}

void LogAppEvent_Ea_FirstLaunch() {
  const std::string& device = Defines::GetUniqueIdentifier();
  LogAppEvent_Ea_Once("first_launch", {{"device_id", device}}, "firstLaunch_" + device);
}

// The same time goes out twice, as valueToSum and as HOW_MANY_TIMES. Without a save nothing is
// told.
void LogEvent_SessionTime(std::string_view session, int time) {
  if (!UserData::Instance) return;
  Tell("SESSION_TIME", {{"valueToSum", time},
                        {"WHERE", session},
                        {"HOW_MANY_TIMES", time},
                        EverPaid,
                        UserLevel,
                        ConnectedDays});
}

// --- The first steps

namespace {

Task<> ConnectWhenReady() {
  co_await WaitForManagers();
  LogEvent_SEQUENCE_CONNECT();
}

Task<> ReportStep(FirstProgress_V2 step) {
  // App_Launched goes on without waiting, and the connect event gets a coroutine of its own for
  // the wait. The other steps wait for the managers right here.
  if (step == FirstProgress_V2::App_Launched) {
    ConnectWhenReady().OwnedBy(Program());
  } else {
    co_await WaitForManagers();
  }
  // Stands before the check for a repeated step, so STATE_INFO goes out each time this step is
  // reported, not once for a save.
  if (step == FirstProgress_V2::Loading_Resources_Finished) LogEvent_STATE_INFO(0);
  IsFirstPlay_V2();

  const int number = static_cast<int>(step);
  // A step that the save knows ends here, and a new one is marked before it is sent. App_Launched
  // can arrive with no save and then passes without check or mark.
  if (const auto save = UserData::Instance) {
    if (save->AppEventData->ContainsFirstProgress(number)) co_return;
    save->AppEventData->AddFirstProgress(number);
  }
  // Filled after the last wait, so no other coroutine can resume and take the buffer before
  // LogEvent. The number is padded to two digits, as in 03.
  parameters = {{"STEP", Fill("{0:00}.{1}", number, step)}};
  LogEvent("INITIAL_LAUNCH_FUNNEL", parameters);
}

// A quest without a row in the table is not regular, so it cannot keep QUEST_ALL_CLEAR from being
// yes.
bool IsRegular(int questId) {
  const auto row = QuestData::GetData(questId);
  return row && row->RepeatType == 0;
}

}  // namespace

void ReportProgressV2(FirstProgress_V2 step) { ReportStep(step).OwnedBy(Program()); }

// A group other than 0 is sent as AFTER_GROUP unchanged; 0, which ReportStep passes, takes the
// figure of the shop controller instead.
void LogEvent_STATE_INFO(int nextGroup) {
  WithSave([nextGroup](const UserData& save) {
    Tell("STATE_INFO",
         {TaskSequence,
          UserLevel,
          EverPaid,
          ConnectedDays,
          {"CATEGORY", save.AppEventData->YesterdayConnectCount},
          {"TYPE", save.EventDataLocal->EventKey.Get()},
          {"HOW_MANY_JEWELS", save.GetJewel()},
          {"HOW_MANY_COINS", save.GetGold()},
          {"COUNT", static_cast<int>(save.Quest->Opened.Size())},
          {"AFTER_GROUP", nextGroup == 0 ? ShopController::GetCurrentMaxPurchasedPriceDaily() : nextGroup},
          DevicePlatform,
          {"EVENT_COUNT", save.EventCoin.Get()},
          EventTime,
          EventPast});
  });
}

// QUEST_ALL_CLEAR is yes when no open quest has RepeatType 0, so an empty list gives yes as well.
// A single open quest of that type turns it to no.
void LogEvent_SEQUENCE_CONNECT() {
  WithSave([](const UserData& save) {
    Tell("SEQUENCE_CONNECT",
         {UserLevel,
          EverPaid,
          ConnectedDays,
          {"SEQUENCE", save.AppEventData->AddConnectDailyCount()},
          DeviceId,
          CaUid,
          {"QUEST_ALL_CLEAR", YesOrNo(std::ranges::none_of(save.Quest->Opened, &IsRegular))}});
  });
}

namespace {

// Waits for both instances, so Initialize may be called before the save is loaded.
Task<> TellDaysBefore() {
  co_await Until([] { return UserData::Instance && UserProfileSaveController::Instance; });
  TheSave().AppEventData->TrySendMissionGameDailyData();
  TheSave().AppEventData->TrySendLobbyDailyData();
}

}  // namespace

void Initialize() { TellDaysBefore().OwnedBy(Program()); }

}  // namespace Vestra::AnalyticsController
