/*
 * Checks the wording of TimeAgoText with spans that skip a unit, hold more than two units, or hold
 * none.
 */
#include "city/social/accounts/account_windows.h"

#include "city/config/database/testing.h"

namespace Ostrel {

using namespace platform;

TEST_CASE_FIXTURE(TablesWorld, "how long ago the other city was played, in its two largest units") {
  // The unit words come from the localization tables, which must be loaded before the first text
  // is made.
  Load();
  const std::pair<TimeSpan, std::string_view> cases[] = {
      {TimeSpan::Days(16) + TimeSpan::Hours(5), "2 weeks 2 days ago"},
      {TimeSpan::Days(7) + TimeSpan::Hours(5), "1 week 5 hours ago"},
      {TimeSpan::Days(6) + TimeSpan::Seconds(1), "6 days 1 second ago"},
      {TimeSpan::Minutes(61) + TimeSpan::Seconds(1), "1 hour 1 minute ago"},
      {TimeSpan::Seconds(59), "59 seconds ago"},
      {TimeSpan(), "ago"},
  };
  for (const auto& [span, text] : cases) CHECK(ChooseProfileWindow::TimeAgoText(span) == text);
}

}  // namespace Ostrel
