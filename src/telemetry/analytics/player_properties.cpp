/*
 * Sends what is known of the player as user properties, through LogAppEvent_Ea_UserSet and
 * LogAppEvent_Ea_UserAdd. Init_EventAnalytics hangs OnQuit on pause, loss of focus and quitting,
 * and OnQuit then takes a snapshot of level, money and quests from the save. The other functions
 * send at once what their caller passes or what the services and billing hold. Play time and
 * log-ins go as increments through UserAdd, the rest as present values through UserSet.
 * _canLogUserData holds back the snapshot alone.
 */
#include "telemetry/analytics/player_properties.h"

#include "city/map/input/camera_behaviour.h"
#include "city/map/map_controller.h"
#include "city/net/objects/player_data.h"
#include "city/offer_windows/billing_controller.h"
#include "core/collections/sequences.h"
#include "core/constants/environment.h"
#include "merge/quests/quest_controller.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/frame.h"
#include "platform/scenes/application.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/quest_tables.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

namespace {

// Seconds since it was asked last, at first since the start of the program.
class PlayTime {
 public:
  // Both readings are cut to whole seconds before the subtraction, so no fraction is lost over
  // several calls: asked at 10.6 and 21.2 it gives 10 and 11, together 21.
  int Take() {
    const int now = static_cast<int>(RealTime());
    return now - std::exchange(last_, now);
  }

 private:
  int last_ = 0;
};

// An id without a row in the quest table is left out. Each entry ends with "; ", the last one too.
std::string OpenQuests(const UserData& save) {
  std::string text;
  for (const int id : save.Quest->Opened) {
    const auto row = QuestData::GetData(id);
    if (row) text += Format("{} ({}); ", row->Desc, id);
  }
  return text;
}

// How far the player is in each area where he has had a quest.
std::string AreaProgress(const UserData& save) {
  // Without a quest controller the property goes out as empty text, and the rest of the snapshot
  // is still sent.
  if (!QuestController::Instance) return {};
  std::vector<std::string> areas;
  // Several quests share an area, so each area is taken once, in the order in which it is met:
  // those of opened quests come before those with completed quests only.
  for (const auto* ids : {&save.Quest->Opened, &save.Quest->Completed}) {
    for (const int id : *ids) {
      const auto row = QuestData::GetData(id);
      if (row && !Contains(areas, row->AreaGroupKey)) areas.push_back(row->AreaGroupKey);
    }
  }
  std::string text;
  for (const std::string& area : areas) {
    // The pair holds the number of quests first, but the text puts the completed ones in front: 3
    // done out of 5 reads "3/5".
    const auto [quests, completed] = TheOrders().GetAreaCompleteProgress(area);
    text += Format("{}: {}/{}; ", area, completed, quests);
  }
  return text;
}

// One visit may end with a loss of focus, a pause and a quit in a row. The snapshot is then sent
// again each time, but Take has moved its mark, so the play time between them is not added twice.
void OnQuit() {
  static PlayTime playTime;
  // Leaving before Take keeps the seconds: they go with the next call that is let through.
  if (!_canLogUserData) return;
  WithSave([](const UserData& save) {
    LogAppEvent_Ea_UserSet({{"current_level", save.Level.Get()},
                            {"current_coin", save.GetGold()},
                            {"current_jewel", save.GetJewel()},
                            {"current_eventgem", save.EventCoin.Get()},
                            {"taskprogress", OpenQuests(save)},
                            {"areaprogress", AreaProgress(save)}});
    LogAppEvent_Ea_UserAdd({{"total_play_time", playTime.Take()}});
  });
}

}  // namespace

void Init_EventAnalytics() {
  // Until this flag turns true, OnQuit sends nothing, though it is already hooked up below.
  _canLogUserData = false;
  SetupSuperProperties();
  Application::OnPause().Add(Program(), [](bool paused) {
    if (paused) OnQuit();
  });
  Application::OnFocus().Add(Program(), [](bool focused) {
    if (!focused) OnQuit();
  });
  Application::OnQuit().Add(Program(), &OnQuit);
}

void UpdatePlayerInfo_EventAnalytics(const Ostrel::PlayerInfoData& data) {
  const Ref<Services> services = Services::Instance();
  if (!services) return;
  // Only the presence of the key counts, not its value 0. The return above comes before it, so a
  // call without services does not use up the first log-in.
  if (!Preferences().Has("IsFirstLogin")) {
    Preferences().Set("IsFirstLogin", 0);
    LogAppEvent_Ea_UserSet({{"device_id", services->telemetry->DeviceId()},
                            {"region", services->device->region},
                            {"first_login_time", DateTime::UtcNow()}},
                           true);
  }
  // A player id of 0 is sent as empty text rather than "0".
  LogAppEvent_Ea_UserSet({{"quom_id", data.PlayerId ? std::to_string(data.PlayerId) : std::string()}});
  LogAppEvent_Ea_UserAdd({{"total_login", 1}});
  const auto& billing = *Ostrel::BillingController::Instance;
  LogAppEvent_Ea_UserSet({{"app_version", GlobalVars::Version()},
                          {"last_login_time", DateTime::UtcNow()},
                          {"current_level", data.Level},
                          {"current_coin", data.Money},
                          {"currnet_banknote", data.Cash},
                          {"user_name", data.Name.value_or("")},
                          {"system", services->device->platformName},
                          {"total_purchase_time", billing.PurchasesCount},
                          {"total_revenue", billing.PurchasesSum},
                          {"user_status", std::string()}});  // whoever gets in is banned no more
}

void PlayerBand_EventAnalytics() { LogAppEvent_Ea_UserSet({{"user_status", std::string("ban")}}); }

void PayInfo_EventAnalytics(bool isFirstPay, float priceUSD, std::string_view productId) {
  // Sent for the first purchase alone, while the last_pay values below go out anew with every
  // purchase.
  if (isFirstPay) LogAppEvent_Ea_UserSet({{"first_pay_time", DateTime::UtcNow()}});
  LogAppEvent_Ea_UserSet({{"last_pay_time", DateTime::UtcNow()},
                          {"last_pay_price", priceUSD},
                          {"last_pay_content", std::string(productId)}});
}

void UpdatePlayerQuest_EventAnalytics(int questId) { LogAppEvent_Ea_UserSet({{"taskprogress", questId}}); }

void OnQuitUpdatePlayerInfo_EventAnalytics() {
  static PlayTime playTime;
  LogAppEvent_Ea_UserAdd({{"total_play_time", playTime.Take()}});
  // The zoom can be read only while a map with a camera exists; otherwise the play time goes
  // alone.
  if (const auto& map = Ostrel::MapController::Instance; map && map->CameraBehaviour)
    LogAppEvent_Ea_UserSet({{"camera_orthographicsize", map->CameraBehaviour->GetCurrentZoom()}});
}

}  // namespace Vestra::AnalyticsController
