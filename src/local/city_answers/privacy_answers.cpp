#include "core/constants/settings.h"
#include "local/city/city.h"

// The terms of use, for a game with accounts. Where all stays on this computer there is nothing to agree to.
namespace Vestra {

using namespace platform;

namespace {

void AskForConsent(LocalCity& city) {
  const Settings& settings = Settings::Get();
  if (!settings.HasAccounts || city.Profile().GetBool("hasAcceptedTerms", false)) {
    city.Player().Remove("privacy");
    return;
  }
  city.Player().Set("privacy", JsonObject{{"privacy_link", settings.privacyPoliceURL},
                                          {"terms_link", settings.termsOfServiceURL},
                                          {"is_first_time", true}});
}

JsonObject AcceptTerms(LocalCity& city, const JsonObject&) {
  city.Profile().Set("hasAcceptedTerms", true);
  city.Player().Remove("privacy");
  return {};
}

const SessionSteps privacySteps{{"privacy", AskForConsent}};
const CityAnswers privacyAnswers{{"Privacy\\Accept", AcceptTerms}};

}  // namespace
}  // namespace Vestra
