/*
 * Turns links that open the program into a friend request or the use of a gift code. Init
 * subscribes to later links and also handles the one from the launch; before it has run,
 * ProcessDeepLinkData ignores what it is given.
 */
#include "city/hud/notifications/deep_link_controller.h"

#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "core/constants/settings.h"
#include "merge/economy/links/deep_link_reward_controller.h"
#include "platform/device/services.h"
#include "platform/net/http_message.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DeepLinkController) { BASE(Component); }

void DeepLinkController::Init() {
  // A second call leaves here, so the handler is not subscribed twice.
  if (std::exchange(inited, true)) return;
  Device& device = TheDevice();
  device.LinkOpened.Add(this, &DeepLinkController::ProcessDeepLinkData);
  const bool isMergeGift = device.launchLink.contains(Vestra::DeepLinkRewardController::Marker);
  // A link with the merge marker stays in launchLink; another one is taken out as it is handled.
  if (!device.launchLink.empty() && !isMergeGift) ProcessDeepLinkData(std::exchange(device.launchLink, {}));
}

void DeepLinkController::ProcessDeepLinkData(const std::string& data) {
  if (!inited) return;
  const std::optional<HttpAddress> link = HttpAddress::Parse(data);
  if (!link) return LogWarning("DeepLinkController: not a link: {}", WithoutQuery(data));
  const std::optional<std::string> hash = QueryValue(link->target, HASH_ARGUMENT_NAME);
  if (link->scheme != SCHEME || link->host != Vestra::Settings::Get().deepLinkHost || !hash) return;

  // The query is cut off before unescaping, so an escaped question mark stays part of the path.
  // The comparison is exact, final slash included.
  const std::string path = Unescape(WithoutQuery(link->target));
  if (path == FRIEND_PREFIX) TheSocial().SendFriendRequest(*hash);
  if (path == GIFT_PREFIX) TheProfile().CommunityGiftManager->UseCode(*hash);
}

}  // namespace Ostrel
