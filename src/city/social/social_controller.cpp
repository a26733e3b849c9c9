#include "city/social/social_controller.h"

namespace Ostrel {

void SocialController::EndLogIn(Socials network, bool success) {
  if (success && !IsLoggedIn(network)) loggedInSocials_.push_back(network);
  onLoggedIn_.Raise(network, success);
}

}  // namespace Ostrel
