/*
 * Runs the analytics against scripted device services and a test server, and checks what reaches
 * them. The Told fixture sets the clock, preferences and switches, and its cases read the events
 * back from the journal of the services. The last case uses PlayedCity instead and looks at the
 * requests that the server heard. Events travel with a delay, so each case has to run the loop
 * before it looks.
 */
#include "telemetry/city/analytics.h"

#include "city/config/resource.h"
#include "city/net/requests/statistics_requests.h"
#include "city/net/testing.h"
#include "city/offer_windows/bank_type.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "telemetry/crashlytics_helper.h"

using namespace platform;
using namespace Ostrel;
using Vestra::CrashlyticsHelper;

namespace {

// Begins each case at noon on 1 March 2026 with empty preferences and both switches on. The
// switches are static and outlive the fixture, so the destructor turns them off and clears the
// preferences again for the next case.
struct Told : World {
  Told() {
    clock.Set(DateTime(2026, 3, 1, 12));
    Preferences().Clear();
    Analytics::DeveloperOption = CrashlyticsHelper::FirebaseEnabled = true;
  }
  ~Told() {
    Analytics::DeveloperOption = CrashlyticsHelper::FirebaseEnabled = false;
    Preferences().Clear();
  }

  // The names of the events since the last call.
  std::string Events() {
    // Gives waiting events a second to reach the journal.
    Run(1);
    std::string names;
    for (const auto& [call, values] : services->script->Journal()) {
      // The prefix with its space is 15 characters long, so what remains is the name, and any
      // values after it.
      if (call.starts_with("firebase.event ")) names += call.substr(15) + ";";
    }
    services->script->TakeJournal();
    return names;
  }
  // Stands for a new launch on that day of March: the clock jumps and Init runs again on the same
  // instance.
  void Start(int day) {
    clock.Set(DateTime(2026, 3, day, 12));
    analytics->Init();
  }

  Ptr<Services> services = New<Services>();
  Ref<Analytics> analytics = Analytics::Instance;
};

}  // namespace

TEST_CASE_FIXTURE(Told, "the days on which the player of the city comes are counted") {
  Start(1);
  CHECK(Events() == "login_interval_days;");
  // A second launch on the same day must neither send an event nor raise the total.
  Start(1);
  CHECK(Events().empty());
  CHECK(Analytics::TotalLoginDays() == 1);

  // Day 2 is left out, so the total rises to 2 while the days in a row start again at 1.
  Start(3);
  CHECK(Events() == "login_interval_days;login_ge_2_days;");
  CHECK(Analytics::ContinuousLoginDays() == 1);
  Start(4);
  CHECK(Analytics::ContinuousLoginDays() == 2);
  CHECK(Analytics::TotalLoginDays() == 3);
  // Days 1, 3 and 4 lie within the last seven, which makes 3 and sets off the event checked below.
  CHECK(Analytics::GetTotalPlayGameDays(7) == 3);
  CHECK(Events() == "login_interval_days;v1_3days_login_within_7days;");

  // Ten ads are enough for the first-day event, but this is the fourth day. The count is stored
  // all the same, with its date.
  for (int i = 0; i < 10; ++i) analytics->RecordWatchAd(AdPlacementType{});
  CHECK_FALSE(Events().contains("v1_first_day"));
  CHECK(Preferences().GetText("WatchAdRecord") == "2026-03-04_10");
}

TEST_CASE_FIXTURE(Told, "events wait for Firebase, in their order and not without end") {
  CrashlyticsHelper::FirebaseEnabled = false;
  for (int i = 0; i < 2000; ++i) analytics->TrackShowPromotiom(i);
  CHECK(Events().empty());
  CrashlyticsHelper::FirebaseEnabled = true;
  Run(20);
  const auto& journal = services->script->Journal();
  // Of the 2000 events 500 arrive. The second one carries promoId 1, so the earliest events are
  // kept and come in order.
  CHECK(journal.size() == 500);
  CHECK(TextOf(*journal[1].values.Find("promoId")) == "1");
  CHECK(journal[1].values.Find("debug"));
}

TEST_CASE_FIXTURE(Told, "only players who are on Facebook are told of there, and only whole events") {
  // Sent before the login, so it must not show up among the Facebook lines; the first of those has
  // to be "two".
  analytics->MergeTrack("one");
  Ptr<Job> login = services->facebook->LogIn("").OwnedBy(services);
  Run(0.1f);
  analytics->MergeTrack("two", {{"b", std::int64_t{1}}, {"a", std::string("x")}});
  // An empty value keeps the event from Facebook, and an error event that names it goes to
  // Firebase instead.
  analytics->MergeTrack("three", {{"missing", {}}});
  std::string told;
  Run(1);
  for (const std::string& line : services->script->TakeJournal()) {
    if (line.starts_with("facebook.event") || line.contains("Error")) told += line + "\n";
  }
  CHECK(told.starts_with("facebook.event two a=x, "));
  CHECK(told.contains("firebase.event FbEventParamsError fbEventName=three"));
  CHECK_FALSE(told.contains("facebook.event three"));
}

TEST_CASE_FIXTURE(Told, "developers are not counted") {
  Analytics::DeveloperOption = false;
  Start(1);
  analytics->MergeSingleTrack("once");
  Analytics::DeveloperOption = true;
  analytics->MergeSingleTrack("once");
  analytics->TrackLoadAdFailed("network", "why");
  // The outcome depends on the build. Where IsDebug is true nothing may arrive, not even the
  // second "once", although the option is on again by then; elsewhere something must.
  CHECK(Events().empty() == Analytics::IsDebug());
}

TEST_CASE_FIXTURE(PlayedCity, "what the server keeps of its own goes with the next batch") {
  using namespace NetworkRequests;
  const auto methods = New<Methods>(server);
  ServeHost("city.localhost", *methods);
  Begin();
  Run(5);
  // Forgets the requests made while the city started, so that the list begins with those of this
  // case.
  methods->heard.clear();
  Analytics& analytics = *Analytics::Instance;
  analytics.TrackBankWindow(BankWindowClick::Event::Opened, BankType::Cash, true);
  analytics.TrackBuyQuestSpeedUp(5, QuestType::Orderboard, 3);
  analytics.TrackMultipleNotEnoughWindow(BankWindowClick::Event::Closed, {New<Resource>(AwardType::money, 1),
                                                                          New<Resource>(AwardType::item, 1)});
  Run(15);
  // Three calls give three requests: the missing item in the last call adds none of its own.
  CHECK(
      methods->heard.starts_with("Statistics\\BankWindowClick;Statistics\\QuestCashSpend;"
                                 "Statistics\\BankWindowClick;"));
  CHECK(told.empty());
  analytics.TrackBuyQuestSpeedUp(5, QuestType::Default, 3);
  CHECK(TakeErrors() == std::vector<std::string>{"Report.Error: Unsupported quest type: Default"});
}
