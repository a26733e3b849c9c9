#include "merge/economy/hud/energy_views.h"

#include <cmath>

#include <algorithm>

#include "backend/social/guild_help_list_controller.h"
#include "city/economy/energy.h"
#include "city/profile/profile_controller.h"
#include "core/time/time_util.h"
#include "merge/economy/energy_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "scene/duration_texts.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;
using Ostrel::TheProfile;

DESCRIBE(EnergyChargeTimeText) {
  BASE(Component);
  FIELDS(_root);
}
DESCRIBE(Recthuoli_wuqiong) {
  BASE(Component);
  FIELDS(_energyPanel, _protectEnergyField);
}
DESCRIBE(FreeEnergyRedBadget) {
  BASE(Component);
  FIELDS(_textCount);
}
DESCRIBE(EnergyBoosterView) {
  BASE(Component);
  FIELDS(Text_EnergyBooster, Icon_Energy, FX_EnergyBooster, Obj_EnergyBoosterTimer);
}
DESCRIBE(TopHudEnergyBoosterView) {
  BASE(Component);
  FIELDS(FX_EnergyBooster);
}

void EnergyChargeTimeText::OnInjected() {
  CombineLatest([](bool recovers, bool isFree) { return recovers && !isFree; },
                TheProfile().Energy->EnergyIsRecovering.Values(), energy_->ObservableIsFree())
      .Subscribe(this, [this](bool shows) { _root->SetActive(shows); });
}

void EnergyChargeTimeText::OnUpdate() {
  Object().Find<Text>()->SetText(
      InMinutes(std::min(TheProfile().Energy->Timer->TimeLeft(), energy_->LeftToBoosterPoint())));
}

std::string EnergyChargeTimeText::InMinutes(TimeSpan left) {
  const int seconds = std::max(0, static_cast<int>(left.TotalSeconds()));
  return Format("{}:{:02}", seconds / 60 % 60, seconds % 60);
}

void Recthuoli_wuqiong::OnInjected() {
  energy_->ObservableIsFree().Subscribe(this, [this](bool isFree) {
    _energyPanel->SetLocalScale(isFree ? Vector3() : Vector3::One);
    Object().SetActive(isFree);
  });
}

void Recthuoli_wuqiong::OnUpdate() {
  _protectEnergyField->SetText(AppUtils::GetSimpleDuration_Sec(energy_->GetLeftFreeTime().TotalSeconds()));
}

void FreeEnergyRedBadget::OnInjected() {
  GuildHelpListController::GetHelpCnt().Subscribe(this, [this](int waiting) {
    if (_textCount) _textCount->SetText(std::to_string(waiting));
    Object().SetActive(waiting > 0);
  });
}

void EnergyBoosterView::OnInjected() {
  userData_->EnergyBoosterEndTime.Subscribe(this, &EnergyBoosterView::Refresh);
}

void EnergyBoosterView::Refresh() {
  if (countdown_) countdown_->Cut();
  const bool isActive = userData_->Shop->CheckEnergyBooster();
  Icon_Energy->SetActive(!isActive);
  FX_EnergyBooster->SetActive(isActive);
  Obj_EnergyBoosterTimer->SetActive(isActive);
  energy_->EnergyChargeTime.Set(isActive ? EnergyController::BoosterChargeMinute
                                         : EnergyController::DefaultChargeMinute);
  if (!isActive) return;

  Property<DateTime>& end = userData_->EnergyBoosterEndTime;
  const DateTime bought = userData_->Shop->GetEnergyBoosterExpiredTime();
  if (end.Get() < AppUtils::GetGameTime() && end.Get() != bought)
    return end.Set(bought);  // which comes here again
  countdown_ = TimeUtil::IntervalRemainTime().Subscribe(this, &EnergyBoosterView::ShowLeft);
}

// By the clock, which goes on while the program sleeps.
void EnergyBoosterView::ShowLeft() {
  const DateTime end = userData_->EnergyBoosterEndTime.Get();
  const double left = std::ceil((end - AppUtils::GetGameTime()).TotalSeconds());
  const bool isRenewed = left < 0 && end != userData_->Shop->GetEnergyBoosterExpiredTime();
  if (isRenewed || !userData_->Shop->CheckEnergyBooster()) return Refresh();
  Text_EnergyBooster->SetText(left < 60 ? AppUtils::GetDuration_Sec(std::max(0.0, left))
                                        : AppUtils::GetDuration_Min(left / 60));
}

void TopHudEnergyBoosterView::OnInjected() {
  Refresh();
  Receive<ChangeLobbyObjectMsg>().Subscribe(this, [this](const ChangeLobbyObjectMsg& change) {
    if (change.AreaKey == "FlowerGardenCustom") Refresh();
  });
}

void TopHudEnergyBoosterView::Refresh() {
  const DateTime end = energy_->SetEnergyBooster();
  FX_EnergyBooster->SetActive(energy_->PossibleBooster.Get());
  if (timer_) timer_->Cut();
  if (!energy_->PossibleBooster.Get()) return;
  timer_ = TimeUtil::IntervalRemainTime().Subscribe(this, [this, end] {
    if (end < AppUtils::GetGameTime()) Refresh();
  });
}

}  // namespace Vestra
