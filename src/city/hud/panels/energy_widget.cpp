#include "city/hud/panels/energy_widget.h"

#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/level.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ways_out.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "merge/economy/hud/energy_views.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/ads/show_ad_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

void ShowIfThere(const Ref<SceneObject>& object, bool show) {
  if (object) object->SetActive(show);
}

template <class T>
void ShowIfThere(const Ref<T>& component, bool show) {
  if (component) component->Object().SetActive(show);
}

}  // namespace

DESCRIBE(EnergyWidget) {
  BASE(Component);
  FIELDS(EnergyIcon, EnergyField, EnergyProgreesBar, EnergyTimeField, timebg, showWhenEnergyIsRecovering);
  FIELDS(energyPlus, EnergyButton, ADButton, FreeButton, EnergyPanel, ProtectEnergyPanel, ProtectEnergyField);
}

DESCRIBE(EnergyTimer) { BASE(TimerBehaviour); }

std::string EnergyTimer::FormatString(TimeSpan timeLeft) const {
  return Vestra::EnergyChargeTimeText::InMinutes(timeLeft);
}

void EnergyWidget::InitEnergy(bool isExpedition) {
  const ProfileController& profile = TheProfile();
  energy = isExpedition ? profile.ExpeditionEnergy : profile.Energy;
  IconsManager::Instance->SetIconToImage(*EnergyIcon, energy->EnergyType);
  UpdateValue();
  if (EnergyTimeField) EnergyTimeField->SetTimer(*energy->Timer);
  for (const Ref<Button>& refill : {ADButton, FreeButton}) {
    if (refill) refill->OnClick.Add(this, &EnergyWidget::OpenEnergyWindow);
  }
  energy->EnergyIsRecovering.Subscribe(this, &EnergyWidget::ShowRecovering);
  profile.CurrencyManager->OnCurrencyCountChanged.Add(this, [this](AwardType type) {
    if (type == energy->EnergyType) UpdateValue();
  });
  profile.Level->OnLevelChanged.Add(this, &EnergyWidget::UpdateValue);

  energy->NextAdTimer().OnTimer.Add(this, &EnergyWidget::UpdateButtons);
  if (const auto& gift = profile.DayliExpeditionFreeEnergy) {
    WatchFreeEnergy();
    gift->OnGetFreeEnergyObservable().Subscribe(this, &EnergyWidget::WatchFreeEnergy);
  }
  if (!isExpedition && ProtectEnergyPanel) FollowProtection();
}

void EnergyWidget::OnDestroy() {
  if (EnergyTimeField) EnergyTimeField->Clear();
  if (ProtectEnergyField) ProtectEnergyField->Clear();
}

void EnergyWidget::OpenEnergyWindow() { OpenEnergyWindowOf(*energy); }

void EnergyWidget::UpdateValue() {
  EnergyField->SetText(Format("{}/{}", energy->Value(), energy->MaxEnergy()));
  if (EnergyProgreesBar) EnergyProgreesBar->SetValue(float(energy->Value()) / energy->MaxEnergy());
  UpdateButtons();
}

// A gift comes before a film, and a film before buying.
void EnergyWidget::UpdateButtons() {
  const auto& gift = TheProfile().DayliExpeditionFreeEnergy;
  const bool offersGift = FreeButton && gift && gift->HaveAwardEnergy;
  const bool offersFilm = !offersGift && ADButton && energy->IsAdsAvailable();
  const bool offersRefill = !offersGift && !offersFilm && energy->Value() <= energy->UiData.ShowButtonValue;
  ShowIfThere(FreeButton, offersGift);
  ShowIfThere(ADButton, offersFilm);
  ShowIfThere(energyPlus, offersRefill);
  if (!EnergyButton) return;
  EnergyButton->OnClick.Clear();
  if (offersRefill) EnergyButton->OnClick.Add(this, &EnergyWidget::OpenEnergyWindow);
}

void EnergyWidget::WatchFreeEnergy() {
  const auto& timer = TheProfile().DayliExpeditionFreeEnergy->NextFreeenergyTimer;
  if (timer) timer->OnTimer.Add(this, &EnergyWidget::UpdateButtons);
}

void EnergyWidget::ShowRecovering(bool recovering) {
  ShowIfThere(showWhenEnergyIsRecovering, recovering);
  ShowIfThere(EnergyTimeField, recovering);
  ShowIfThere(timebg, recovering);
}

void EnergyWidget::FollowProtection() {
  const ProtectEnergy& protection = *TheProfile().ProtectEnergy;
  if (ProtectEnergyField) ProtectEnergyField->SetTimer(*protection.Timer);
  protection.ProtectEnergyIsActive.Subscribe(this, [this](bool isProtected) {
    ShowIfThere(EnergyPanel, !isProtected);
    ShowIfThere(ProtectEnergyPanel, isProtected);
    ShowIfThere(ProtectEnergyField, isProtected);
  });
}

}  // namespace Ostrel
