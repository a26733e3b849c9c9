#include "city/economy/energy.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/config/progress/levels_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/hud/messages/message_controller.h"
#include "city/hud/messages/messages.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "platform/draw/text/arabic.h"
#include "telemetry/logger.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

// --- Advertisements

AdCounter::AdCounter(ShowAdData::Placement placement)
    : nextAdTimer(TheProfile().TimerManager->MakeTimer()),
      maxAdsCount(placement.Settings.Count),
      nextAdTimeout(placement.Settings.Timeout) {
  nextAdTimer->OnTimer.Add(this, &AdCounter::GiveOneBack);
  SetAdsInfo(placement.CurrentAds);
}

void AdCounter::SetAdsInfo(ShowAdData::CurrentAds ads) {
  currentAdsCount = ads.Count;
  if (nextAdTimer->IsActive() || currentAdsCount >= maxAdsCount) return;
  if (const auto next = ads.NextAdTime()) nextAdTimer->Restart(*next);  // it may have come during the loading
}

bool AdCounter::IsAdsAvailable() const { return currentAdsCount > 0 && TheAds().IsReady(); }

void AdCounter::GiveOneBack() {
  if (++currentAdsCount < maxAdsCount) nextAdTimer->Restart(TimeSpan::Seconds(nextAdTimeout));
}

// --- A pool

Energy::Energy(AwardType energyType, const EnergyData& energyData, ShowAdData::Placement adPlacementData,
               ConfigsLib::EnergyUiData energyUiData)
    : EnergyType(energyType),
      Data(energyData),
      UiData(std::move(energyUiData)),
      EnergyIsRecovering(energyData.DeltaTime > 0),
      Timer(TheProfile().TimerManager->MakeTimer()),
      ads_(New<AdCounter>(std::move(adPlacementData))) {
  if (!EnergyHelper::IsEnergyResource(*New<Resource>(energyType, 0)))
    Raise("Energy: ctor: wrong energyType: {}", NameOf(energyType));
  if (Data.RecoveryTime <= 0) Raise("Energy: ctor: {} has no recovery time", NameOf(energyType));
  TheCurrencies().OnCurrencyCountChanged.Add(this, &Energy::OnCurrencyCountChanged);
  TheProfile().Level->OnLevelChanged.Add(this, [this] {
    if (Value() < MaxEnergy()) RestoreEnergy();
  });
  if (Data.RecoveryTime < Data.DeltaTime) {
    Logger::LogError(
        Format("Energy: ctor: recovery times mismatch: {} < {}", Data.RecoveryTime, Data.DeltaTime));
  }
  Timer->OnTimer.Add(this, &Energy::OnStepEnded);
  if (EnergyIsRecovering.Get()) StartStep(Data.RecoveryTimeSpan() - Data.DeltaTimeSpan());
}

int Energy::Value() const { return TheCurrencies().GetCurrencyCount(EnergyType); }

int Energy::MaxEnergy() const {
  const Ptr<LevelData> level = TheProfile().Level->CurrentLevelData();
  return EnergyType == AwardType::energy ? level->MaxEnergy : level->MaxExpeditionEnergy;
}

bool Energy::IsBehind() const { return Timer->IsActive() && DateTime::UtcNow() >= nextEnergyUpdate; }

bool Energy::HaveEnergy(int count) {
  if (TheProfile().ProtectEnergy->ProtectEnergyIsActive.Get() || Value() >= count) return true;
  TheWindows().OpenWindowOnTop(BaseEnergyWindow::Data(*this, count));
  return false;
}

void Energy::RestoreEnergy() {
  if (Value() >= MaxEnergy()) {
    return Vestra::Report::Error(
        Format("Energy: RestoreEnergy: no need to restore: {} >= {}", Value(), MaxEnergy()));
  }
  TheCurrencies().AddValue(EnergyType, MaxEnergy() - Value());
}

void Energy::DoMessage(int sceneId, int count) const {
  const Ptr<Entity> entity = OwnCity().Entities.TryGetEntityBySceneId(sceneId);
  if (!entity || !entity->EntityBehaviour) return;
  if (const auto message =
          MessageController::Instance->DoMessage<PictureMessage>(entity->EntityBehaviour->Object()))
    message->SetInfo(WithSign("-", Localization::LocEx("#ENERGY_VALUE", count)),
                     *New<Resource>(EnergyType, count));
}

void Energy::SetEnergyCount(int count) {
  for (const auto& [type, cheat] : {std::pair(AwardType::energy, CheatType::energy),
                                    std::pair(AwardType::expedition_energy, CheatType::expedition_energy)}) {
    const int diff = count - TheCurrencies().GetCurrencyCount(type);
    if (diff == 0) continue;
    CityServer().DoCheat(cheat, diff);
    TheCurrencies().AddValue(type, diff);
  }
}

void Energy::StartStep(TimeSpan length) {
  nextEnergyUpdate = DateTime::UtcNow() + length;
  Timer->Restart(nextEnergyUpdate);
}

void Energy::OnClockPutBack(TimeSpan by) {
  if (Timer->IsActive()) StartStep(Timer->TimeLeft() - by);
}

// After a pause it ends late, and makes up for all steps that have passed. The change starts the next one.
void Energy::OnStepEnded() {
  const int late = static_cast<int>((DateTime::UtcNow() - nextEnergyUpdate).TotalSeconds());
  overTime = late % Data.RecoveryTime;
  const int points = std::clamp(MaxEnergy() - Value(), 0, late / Data.RecoveryTime + 1);
  TheCurrencies().AddValue(EnergyType, points, true);
  if (Value() >= MaxEnergy()) OnEnergyLimitReachedByTimer();
}

void Energy::OnCurrencyCountChanged(AwardType type, int count, int diff) {
  if (type != EnergyType) return;
  if (count < MaxEnergy()) {
    if (Timer->IsActive()) return;
    EnergyIsRecovering.Set(true);
    return StartStep(TimeSpan::Seconds(Data.RecoveryTime - std::exchange(overTime, 0)));
  }
  overTime = 0;  // a full pool saves up no time
  if (count - diff < MaxEnergy()) OnEnergyLimitReached(EnergyType);
  EnergyIsRecovering.Set(false);
  Timer->Cancel();
}

AdPlacementType Energy::AdPlacement() const {
  return EnergyType == AwardType::energy ? AdPlacementType::Energy : AdPlacementType::Expedition_Energy;
}

void Energy::ShowAd() {
  TheAds().OnAdResult.Add(this, &Energy::OnAdResult);
  TheAds().ShowAd(AdPlacement());
}

void Energy::OnAdResult(Vestra::ShowResult result, const std::optional<ShowAdResponse>& response,
                        AdPlacementType placement) {
  if (placement != AdPlacement()) return;
  TheAds().OnAdResult.Remove(this, &Energy::OnAdResult);
  if (result == Vestra::ShowResult::Finished && response) ads_->SetAdsInfo(response->CurrentAds);
  OnShowAdResult(result, response);
}

bool EnergyHelper::IsEnergyResource(const Resource& resource) {
  return resource.Type == AwardType::energy || resource.Type == AwardType::expedition_energy;
}

Energy& EnergyHelper::GetEnergy(const Resource& resource) {
  if (!IsEnergyResource(resource))
    Raise("EnergyHelper: GetEnergy: no energy resource: {}", resource.ToString());
  return resource.Type == AwardType::energy ? *TheProfile().Energy : *TheProfile().ExpeditionEnergy;
}

// --- Free energy

ProtectEnergy::ProtectEnergy(const ProtectEnergyData& protectEnergyData)
    : Timer(TheProfile().TimerManager->MakeTimer()) {
  TheCurrencies().OnCurrencyCountChanged.Add(this, &ProtectEnergy::OnCurrencyCountChanged);
  Timer->OnTimer.Add(this, &ProtectEnergy::OnEnded);
  Take(protectEnergyData.protectEnergy);
}

int ProtectEnergy::Value() const { return TheCurrencies().GetCurrencyCount(AwardType::protectEnergy); }

std::optional<DateTime> ProtectEnergy::EndDate() const {
  return StartDate.transform([this](DateTime start) { return start + TimeSpan::Seconds(DeltaTime); });
}

TimeSpan ProtectEnergy::GetDuration() const {
  return StartDate ? *EndDate() - DateTime::UtcNow() : TimeSpan();
}

void ProtectEnergy::Take(int seconds) {
  DeltaTime = seconds;
  if (seconds > 0 && !StartDate) StartDate = DateTime::UtcNow();
  CheckState();
}

void ProtectEnergy::CheckState() {
  if (DeltaTime < 0) return;
  ProtectEnergyIsActive.Set(IsActive());
  if (IsActive()) return StartTimer(GetDuration());
  Timer->Cancel();
}

void ProtectEnergy::OnCurrencyCountChanged(AwardType type, int count, int diff) {
  if (type != AwardType::protectEnergy || diff < 0) return;
  if (count > 0 && !StartDate) return AskServer();
  Take(count);
}

// The seconds that were used go, or the next award would bring them back.
void ProtectEnergy::OnEnded() {
  StartDate.reset();
  DeltaTime = 0;
  TheCurrencies().AddValue(AwardType::protectEnergy, -Value(), true);
  AskServer();
}

void ProtectEnergy::AskServer() {
  CityServer().GetProtectEnergyInfo({this, [this](const JsonObject& answer) {
                                       Take(answer["protectEnergy"].AsObject()["protectEnergy"].ToInt());
                                     }});
}

}  // namespace Ostrel
