#include "city/hud/notifications/rate_app_controller.h"

#include "city/config/entities/entity_data.h"
#include "city/economy/level.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/hear_once.h"
#include "city/hud/ways_out.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/statistics_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_tutorials.h"
#include "city/social/social_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "core/constants/environment.h"
#include "core/constants/settings.h"
#include "core/helpers/device.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"
#include "ui/screens/attention.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr int bestRating = 5;

bool IsRated() { return Preferences().GetInt(RateAppController::APP_RATED_KEY) == 1; }

bool WasNeverAsked() { return !IsRated() && !Preferences().Has(RateAppController::TIMER_END_KEY); }

void OpenStorePage() {
  TheDevice().OpenAddress(Vestra::Settings::Get().StoreDetailsUrl + Vestra::AndroidHelper::GetPackageName());
  Analytics::Instance->TrackFacebookEvent("fb_mobile_rate",
                                          {{"_valueToSum", double(bestRating)},
                                           {"fb_content_type", std::string("app")},
                                           {"fb_content_id", Vestra::GlobalVars::Version()},
                                           {"fb_max_rating_value", std::int64_t(bestRating)}});
  Analytics::Instance->TrackRateApp(NetworkRequests::RateAppType::rate);
}

}  // namespace

DESCRIBE(RateAppController) { BASE(Component); }

void RateAppController::Init() {
  if (IsRated()) return;
  if (WasNeverAsked()) {
    TheProfile().Level->OnLevelChanged.Add(this, &RateAppController::CheckFirstLevel);
  } else if (Preferences().GetInt(LATER_ANSWER_COUNT_KEY) < MAX_LATER_ANSWER_COUNT) {
    ResumeWaiting();
  }
}

void RateAppController::ResumeWaiting() {
  const std::string stored = Preferences().GetText(TIMER_END_KEY);
  DateTime end;
  if (!end.Unspell(stored)) {
    LogWarning("RateAppController: Init: cleaning up timer end key because failed to handle it: {}", stored);
    Preferences().Delete(TIMER_END_KEY);
    return AskAtNextLevel();
  }
  if (end < DateTime::Now()) return AskAtNextLevel();
  SetTimer(end - DateTime::Now());
}

void RateAppController::CheckFirstLevel(int level) {
  constexpr int firstLevelToAsk = 5;
  if (level < firstLevelToAsk) return;
  TheProfile().Level->OnLevelChanged.Remove(this, &RateAppController::CheckFirstLevel);
  if (WasNeverAsked()) ShowRequest().OwnedBy(this);
}

void RateAppController::Check(const Resources& awards) {
  if (!WasNeverAsked() || Resource::GetEntitiesFrom(awards).empty()) return;
  LeadToPrize(Resource::GetEntitiesFrom(awards).front().EntityData->Id).OwnedBy(this);
}

Task<> RateAppController::LeadToPrize(int won) {
  co_await Vestra::Attention::Turn();
  if (!WasNeverAsked()) co_return;  // another card was won meanwhile
  SetTimer(ASK_DELAY_LONG);
  const Vestra::Callback<> ask(this, [this] { ShowRequest().OwnedBy(this); });
  TheTutorials().StartTutorial(New<RateAppPlaceFromWarehouseTutorial>(won, ask), true);
}

void RateAppController::LaterCountIncrement() {
  Preferences().Set(LATER_ANSWER_COUNT_KEY, Preferences().GetInt(LATER_ANSWER_COUNT_KEY) + 1);
  Preferences().Flush();
}

void RateAppController::SetTimer(TimeSpan duration) {
  const DateTime end = DateTime::Now() + duration;
  Preferences().Set(TIMER_END_KEY, ToText(end));
  Preferences().Flush();
  timer = Vestra::GameLoad::Instance->TimerManager->MakeTimer(end);
  timer->OnTimer.Add(this, &RateAppController::AskAtNextLevel);
}

void RateAppController::AskAtNextLevel() {
  HearOnce(TheProfile().Level->OnLevelChanged, *this, [self = this] {
    if (IsRated()) return;
    self->SetTimer(ASK_DELAY_LONG);
    self->ShowRequest().OwnedBy(self);
  });
}

Task<> RateAppController::ShowRequest() {
  if (Vestra::Settings::Get().StoreDetailsUrl.empty()) co_return;  // he could rate it nowhere
  co_await Vestra::Attention::Turn();
  if (IsRated()) co_return;  // two happy moments can come together
  Analytics::Instance->TrackRateApp(NetworkRequests::RateAppType::open_window);
  TheWindows().OpenWindowOnTop(
      MessageWindow::RATE_APP_PATH_PREFAB,
      MessageWindow::Data{"", MessageWindow::Buttons::YES_NO, {this, &RateAppController::OnResult}}, false);
}

// The thanks do not depend on the answer.
void RateAppController::OnResult(bool rated) {
  Preferences().Set(APP_RATED_KEY, 1);
  Preferences().Delete(TIMER_END_KEY);
  Preferences().Delete(LATER_ANSWER_COUNT_KEY);
  Preferences().Flush();
  if (rated) OpenStorePage();
  CityServer().RateApplication(bestRating,
                               {this, [](const JsonObject& answer) {
                                  const Resources awards =
                                      Resource::DeserializeAwardsFromJsonObj(answer).value_or(Resources());
                                  if (!awards.empty())
                                    AwardController::GiveAwards(awards, ShowAwardType::window);
                                }});
}

}  // namespace Ostrel
