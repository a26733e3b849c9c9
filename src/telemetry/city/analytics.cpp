/*
 * Decides whether events may be told, completes them with common parameters and passes them to
 * Facebook and Firebase. MergeTrack is the common way in, and MergeSingleTrack puts a mark in
 * Preferences before it to hold back repeats. Facebook is served at once, while Firebase events
 * wait in firebaseQueue_ until a single coroutine sends them frame by frame. Trouble with a
 * Facebook event is itself told as a Firebase event.
 */
#include "telemetry/city/analytics.h"

#include <algorithm>

#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "devtools/debug_controller.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "telemetry/crashlytics_helper.h"

namespace Ostrel {

using namespace platform;
using Vestra::CrashlyticsHelper;

namespace {

// Without Firebase nothing leaves. The beginning tells more about a run than its end.
constexpr std::size_t mostWaiting = 500;

// Whatever is neither a whole number nor a fraction gets 0 and so goes with the texts.
int KindOrder(const EventValue& value) {
  if (std::holds_alternative<std::int64_t>(value) || std::holds_alternative<int>(value)) return 1;
  if (std::holds_alternative<double>(value) || std::holds_alternative<float>(value)) return 2;
  return 0;
}

// One pass for each kind keeps the given order within a kind: {price 1.5, count 3, name "a", total
// 7} becomes name, count, total, price.
Analytics::Parameters ByKind(const Analytics::Parameters& parameters) {
  Analytics::Parameters ordered;
  for (const int kind : {0, 1, 2}) {
    for (const auto& [key, value] : parameters) {
      if (KindOrder(value) == kind) ordered.Set(key, value);
    }
  }
  return ordered;
}

void SetIfMissing(Analytics::Parameters& parameters, std::string_view key, EventValue value) {
  if (!parameters.Find(key)) parameters.Set(key, std::move(value));
}

// Works through SetIfMissing, so a value from the caller wins. The level is left out until the
// player's id is known, and the country as long as the debug controller or the services do not
// exist.
void AddCommonParameters(Analytics::Parameters& parameters) {
  if (const auto& profile = ProfileController::Instance; profile && profile->PlayerId) {
    SetIfMissing(parameters, "level", std::to_string(profile->Level->Value.Get()));
  }
  SetIfMissing(parameters, "version", Vestra::GlobalVars::Version());
  if (DebugController::Instance && Services::Instance())
    SetIfMissing(parameters, "country", ProfileController::GetCountry());
  SetIfMissing(parameters, "debug", std::int64_t{Analytics::IsDebug()});
}

// A daily mark has the day in its key, so it needs no reset: on the next day another key is asked
// for. Without the day the mark holds for good.
std::string MarkOf(std::string_view trackName, bool today) {
  return std::string(trackName).append(today ? Analytics::GetTodayString() : "").append("_alreadyTrack");
}

}  // namespace

// Nobody counts as a tester before the profile has a player id, so the answer, and LogEnabled with
// it, can change during a run.
bool Analytics::IsTester() {
  const auto& profile = ProfileController::Instance;
  if (Vestra::Debug::isDebugBuild || !profile || !profile->PlayerId) return false;
  return std::ranges::count(Vestra::Settings::Get().testers, *profile->PlayerId) > 0;
}
bool Analytics::IsDebug() { return Vestra::Debug::isDebugBuild || IsTester(); }
bool Analytics::LogEnabled() { return DeveloperOption || !IsDebug(); }

// When nothing may be told, AppLaunchMoment is skipped as well, so such a start does not enter the
// record of days either.
void Analytics::Init() {
  if (!LogEnabled()) return;
  EventSessionId = NewGuid();
  AppLaunchMoment();
}

void Analytics::MergeTrack(std::string_view trackName, Parameters parameters) {
  if (!LogEnabled()) return;
  AddCommonParameters(parameters);
  TrackFacebookEvent(trackName, parameters);
  TrackFirebaseEvent(trackName, parameters);
}

// The mark is set before the event is handed on: it says that the event was tried, not that it
// arrived.
void Analytics::MergeSingleTrack(std::string_view trackName, Parameters parameters, bool today) {
  if (!CanSendTrack(trackName, today)) return;
  MarkSendTrack(trackName, today);
  MergeTrack(trackName, std::move(parameters));
}

bool Analytics::CanSendTrack(std::string_view trackName, bool today) {
  return Preferences().GetInt(MarkOf(trackName, today)) == 0;
}
void Analytics::MarkSendTrack(std::string_view trackName, bool today) {
  Preferences().Set(MarkOf(trackName, today), 1);
}

void Analytics::TrackFacebookEvent(std::string_view trackName, const Parameters& parameters) {
  const Ref<Services> services = Services::Instance();
  if (!services || !services->facebook->IsLoggedIn()) return;
  // A single value equal to a default EventValue holds back the whole event from Facebook;
  // Firebase gets a warning with the event's name instead.
  const bool isMissingOne =
      std::ranges::any_of(parameters, [](const auto& one) { return one.second == EventValue(); });
  if (isMissingOne) {
    TrackFirebaseEvent("FbEventParamsError", {{"fbEventName", std::string(trackName)},
                                              {"warningStatus", std::string("EventParams Value Is Null")}});
    return;
  }
  try {
    services->telemetry->SendToFacebook(trackName, ByKind(parameters));
  } catch (const std::exception& error) {
    // Goes straight to Firebase and not through MergeTrack, so a failing Facebook event cannot set
    // off another one.
    TrackFirebaseEvent("FbEventError", {{"fbEventName", std::string(trackName)},
                                        {"paramsCount", std::to_string(std::ranges::distance(parameters))},
                                        {"errMsg", std::string(error.what())}});
  }
}

void Analytics::TrackFirebaseEvent(std::string_view trackName, const Parameters& parameters) {
  // When the queue is full the new event is dropped and the waiting ones stay.
  if (firebaseQueue_.size() >= mostWaiting) return;
  firebaseQueue_.push_back({std::string(trackName), ByKind(parameters)});
  // One sender at a time keeps the order; an event added while it runs is picked up by its loop.
  if (!isSending_) SendFirebaseQueue().OwnedBy(this);
}

Task<> Analytics::SendFirebaseQueue() {
  // The queue stays as it is and isSending_ stays false, so the next event tries again.
  if (!LogEnabled()) co_return;
  isSending_ = true;
  // Clears the flag however the coroutine ends; if it stayed true, no sender would ever start
  // again.
  const Finally done([this] { isSending_ = false; });
  while (!firebaseQueue_.empty()) {
    while (!CrashlyticsHelper::FirebaseEnabled) co_await Seconds(1);
    // Taken out before the wait below, during which other code may add to the queue.
    const FirebaseRequest next = std::move(firebaseQueue_.front());
    firebaseQueue_.pop_front();
    if (const Ref<Services> services = Services::Instance()) {
      services->telemetry->SendToFirebase(next.trackName, next.parameters);
    }
    // A full queue of 500 thus takes 500 frames, some 8 seconds at 60 frames a second.
    co_await NextFrame();
  }
}

// Unlike events, the id is not queued: a call before Firebase is ready has no effect.
void Analytics::SetUserId(std::string_view userId) {
  const Ref<Services> services = Services::Instance();
  if (services && LogEnabled() && CrashlyticsHelper::FirebaseEnabled)
    services->telemetry->SetFirebaseUser(userId);
}

}  // namespace Ostrel
