#include "core/constants/settings.h"
#include "local/city/city.h"

// The terms of use. A newcomer is left alone with them until he comes back.
namespace Vestra {

using namespace platform;

namespace {

void AskForConsent(LocalCity& city) {
  const JsonObject profile = city.Profile();
  const bool isBack = profile.GetBool("hasOpenedCity", false) && !profile.GetBool("new_player", false);
  profile.Set("hasOpenedCity", true);
  if (!isBack || profile.GetBool("hasAcceptedTerms", false)) return;
  city.Player().Set("privacy", JsonObject{{"privacy_link", Settings::Get().privacyPoliceURL},
                                          {"terms_link", Settings::Get().termsOfServiceURL},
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
