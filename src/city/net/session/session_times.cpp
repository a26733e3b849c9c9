#include "city/net/session/session_times.h"

#include <cstdlib>
#include <optional>

#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/statistics_requests.h"
#include "city/profile/profile_controller.h"
#include "platform/files/key_value_file.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr TimeSpan longestGap = TimeSpan::Minutes(1);
constexpr TimeSpan volumeReportAfter = TimeSpan::Minutes(3);

std::optional<DateTime> ReadTime(const std::string& key) {
  if (!Preferences().Has(key)) return {};
  return DateTime::FromNumber(std::atoll(Preferences().GetText(key).c_str()));
}
void StoreNow(const std::string& key) {
  Preferences().Set(key, std::to_string(DateTime::Now().ToNumber()));
  Preferences().FlushSoon();  // a slow disk would hold up the picture at every request
}

}  // namespace

void SessionTimes::Check(NetworkController& session) {
  const auto profile = ProfileController::Instance;
  if (!profile || !profile->PlayerId || !profile->ClientSettings) return;  // the city is still being loaded
  const std::string player = std::to_string(*profile->PlayerId);
  const std::string firstKey = "FIRST_REQUEST_TIME_" + player, lastKey = "LAST_REQUEST_TIME_" + player;
  const auto first = ReadTime(firstKey), last = ReadTime(lastKey);

  if (!first) {
    StoreNow(firstKey);
    return session.Request->SendVolume();
  }
  if (last && DateTime::Now() - *last > longestGap) {
    session.SendRequest(NetworkRequests::MobileSessionRequest(*first, *last));
    Preferences().Delete(lastKey);
    StoreNow(firstKey);
    return session.Request->SendVolume();
  }
  if (last && !volumeSent && DateTime::Now() - *first > volumeReportAfter) {
    session.Request->SendVolume();
    volumeSent = true;
  }
  StoreNow(lastKey);
}

}  // namespace Ostrel
