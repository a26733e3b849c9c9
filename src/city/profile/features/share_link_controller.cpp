#include "city/profile/features/share_link_controller.h"

#include "city/config/languages/localization.h"
#include "city/net/network_controller.h"
#include "city/net/requests/social_requests.h"
#include "core/constants/settings.h"
#include "platform/device/services.h"

namespace Ostrel {

void ShareLinkController::ShareLink() {
  if (std::exchange(Sharing, true)) return;
  const auto share = [this] {
    Sharing = false;
    platform::TheDevice().Share(Vestra::Settings::Get().COMMUNITY_PAGE, "text/html",
                                Localization::Loc("#MOBILE_INVITE_TO_PLAY"));
  };
  NetworkController::Instance->SendRequest(NetworkRequests::GetUserHashRequest({this, share}));
}

}  // namespace Ostrel
