#include "city/feature_windows/daily_bonus/day_elements.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/daily_bonus_db.h"
#include "city/economy/ad_controllers.h"
#include "city/hud/audio/audio_clip_type.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DailyBonusDayElement) {
  BASE(Component);
  FIELDS(Day, DayField, dailyBonusCount, dailyBonusImg, PrevDayBg, TodayBg, NextDayBg, ReceivedMark,
         ReceiveButtonPanel, ReceiveButtonText, Loader, DoubleButton);
  OPERATIONS(Receive, ShowAds);
}
DESCRIBE(DailyBonusFifthDayElement) {
  BASE(DailyBonusDayElement);
  FIELDS(ChipReceiveButton);
  OPERATIONS(ReceiveChip);
}

static void GiveDailyBonus(const Resources& awards) {
  namespace Events = Vestra::AnalyticsController;
  AwardController::Instance->GiveAwards(awards);
  for (const Ptr<Resource>& award : awards) {
    if (award->Type == AwardType::cash)
      Events::LogEvent_Currency_JewelEarned(award->Count(), true, Events::JewelEarnedBy::DailyBonus);
    if (award->Type == AwardType::money)
      Events::LogEvent_Currency_CoinEarned(award->Count(), Events::CoinEarnedBy::DailyBonus, true);
  }
}

// --- Any day

void DailyBonusDayElement::Init(const DailyRoll& data) {
  DayField->SetText(Localization::LocEx("#DAILY_BONUS_DAY", Day));
  const Resource& award = *TheDataBase().DailyBonusDB->DailyAwardsData[Day].at(0);
  IconsManager::Instance->SetIconToImage(*dailyBonusImg, award.Type, award.Count());
  dailyBonusCount->SetText(std::to_string(award.Count()));
  const int today = data.DaySessionStarted;
  SetState(Day < today ? When::Past : Day == today ? When::Today : When::Later);
}

void DailyBonusDayElement::SetState(When when) {
  PrevDayBg->SetActive(when == When::Past);
  ReceivedMark->SetActive(when == When::Past);
  TodayBg->SetActive(when == When::Today);
  ReceiveButtonPanel->SetActive(when == When::Today);
  NextDayBg->SetActive(when == When::Later);
  SetShown(*DoubleButton, TheProfile().DailyBonusController->IsAdsAvailable());
  Loader->SetActive(false);
}

void DailyBonusDayElement::DisableButtons() {
  for (const Ref<Button>& button : ReceiveButtonPanel->FindAllBelow<Button>()) button->SetInteractable(false);
}

// The awards count also when the window has been closed meanwhile.
NetworkRequest::Answered DailyBonusDayElement::BeginReceiving() {
  DisableButtons();
  ReceiveButtonText->SetActive(false);
  Loader->SetActive(true);
  Analytics::Instance->TrackLoginDays();
  return {ProfileController::Instance, [tile = Ref<DailyBonusDayElement>(*this)](const JsonObject& answer) {
            GiveDailyBonus(Resource::DeserializeAwardsFromJsonObj(answer).value_or(Resources()));
            if (tile) tile->OnAwardsReceived();
          }};
}

void DailyBonusDayElement::Receive() {
  CityServer().GetDailyBonusChoose(isShowAd, BeginReceiving());
  PlayCitySound(AudioClipType::AwardButtonClick);
}

void DailyBonusDayElement::ShowAds() {
  DisableButtons();
  DailyBonusController& ads = *TheProfile().DailyBonusController;
  ads.OnShowAdComplete.Add(this, &DailyBonusDayElement::OnShowAdComplete);
  ads.ShowAd();
  PlayCitySound(AudioClipType::AwardButtonClick);
}

void DailyBonusDayElement::OnShowAdComplete(bool adCompleted) {
  TheProfile().DailyBonusController->OnShowAdComplete.Remove(this, &DailyBonusDayElement::OnShowAdComplete);
  isShowAd = adCompleted;
  Receive();
}

// --- The last one

void DailyBonusFifthDayElement::Init(const DailyRoll& data) {
  DailyBonusDayElement::Init(data);
  ChipReceiveButton->SetActive(DailyRoll::CanHaveMoreBonusEntity());
}

void DailyBonusFifthDayElement::ReceiveCash() {
  ChipReceiveButton->SetActive(false);
  CityServer().GetDailyBonusChoose(true, isShowAd, BeginReceiving());
  PlayCitySound(AudioClipType::GenericClick);
}

void DailyBonusFifthDayElement::ReceiveChip() {
  SetState(When::Past);
  OnChipSelected();
  PlayCitySound(AudioClipType::AwardButtonClick);
  Analytics::Instance->TrackLoginDays();
}

}  // namespace Ostrel
