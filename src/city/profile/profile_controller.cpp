#include "city/profile/profile_controller.h"

#include "app/main_controller.h"
#include "city/config/database/data_base_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/inventory.h"
#include "city/net/objects/player_data.h"
#include "city/offer_windows/billing_controller.h"
#include "core/text/html.h"
#include "platform/data/json.h"
#include "platform/device/service_memory.h"
#include "platform/object/described.h"
#include "telemetry/analytics/player_properties.h"
#include "telemetry/crashlytics_helper.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ProfileController) { BASE(Component); }

void ProfileController::Init(const JsonObject& profile) {
  IsNewPlayer = profile.GetBool("new_player", false);
  const auto player = FromJson<PlayerInfoData>(profile["player"].ToJson());
  JoinTestGroups(profile["testGroups"].AsArray());
  TakePlayer(player);
  Greeting = profile.GetText("greetingMessage");
  BillingController::Instance->PurchasesCount = profile.GetInt("paymentCount", 0);
  BillingController::Instance->PurchasesSum = profile.GetInt("paymentSum", 0);
  ClientSettings = New<Ostrel::ClientSettings>(profile.GetObject("settings"));
  Inventory = New<Ostrel::Inventory>(profile.GetObject("inventory"));
  OpenPurse(player, profile);
  Vestra::AnalyticsController::UpdatePlayerInfo_EventAnalytics(player);
}

void ProfileController::OpenPurse(const PlayerInfoData& player, const JsonObject& profile) {
  const auto ads = FromJson<ShowAdData>(profile["showAd"].ToJson());
  const EnergyClientDB& windows = *DataBaseController::Instance->EnergyClientDB;
  CurrencyManager = New<Ostrel::CurrencyManager>(player);
  Level = New<Ostrel::Level>(player.Level, player.ExperienceOnLevel);
  Energy = New<Ostrel::Energy>(AwardType::energy, *player.Energies->Basic, ads.Energy, windows.Basic());
  ExpeditionEnergy = New<Ostrel::Energy>(AwardType::expedition_energy, *player.Energies->Expedition,
                                         ads.ExpeditionEnergy, windows.Expedition());
  ProtectEnergy = New<Ostrel::ProtectEnergy>(*player.ProtectEnergy);
}

// TODO(profile): skins go to their controller, and collection score to the stickerbook
void ProfileController::AddResource(const Resource& resource) {
  if (CurrencyManager->Handles(resource.Type)) return CurrencyManager->AddValue(resource);
  if (resource.Type == AwardType::experience) return Level->AddExperience(resource.Count());
  if (resource.Type == AwardType::item)
    return Inventory->AddItem(resource.ResourceType().Id.value(), resource.Count());
  Vestra::Report::Error(Format("Unknown resource type: {}", NameOf(resource.Type)));
}

void ProfileController::AddResources(const Resources& resources) {
  for (const auto& resource : resources) AddResource(*resource);
}

void ProfileController::JoinTestGroups(const JsonArray& groups) {
  for (const JsonValue& number : groups) {
    const TestGroup group = TestGroups.emplace_back(static_cast<TestGroup>(number.ToInt()));
    if (const auto crashes = Vestra::CrashlyticsHelper::Instance)
      crashes->AddMarker("testgroup-" + ToText(group));
  }
}

void ProfileController::TakePlayer(const PlayerInfoData& player) {
  PlayerId = player.PlayerId;
  MergeUdid = player.MergeUdid.value_or("");
  if (MergeUdid.empty()) MergeUdid = NewGuid();
  CityName = Vestra::HtmlDecode(player.CityName.value_or(""));
  AvatarName = player.AvatarName.value_or("");
  if (player.CreationTime) {
    CreationTime =
        Vestra::MainController::Instance->TimeManager->ServerTimestampToClientTime(*player.CreationTime);
  }
}

}  // namespace Ostrel
