#pragma once

#include <string>

#include "core/constants/merge_game.h"
#include "platform/object/counted.h"
#include "telemetry/analytics/events/currency_events.h"

namespace platform {
class Sprite;
}

// How a good of the shop, of a mail or of a reward looks and sounds. Its key is a currency, an item, a
// decoration of the lobby or an image for the profile.
namespace Vestra::ShopDataUtils {

bool IsLobbyEventXP(std::string_view ItemKey);  // points for an event of the lobby

void PlayGetSound(std::string_view ItemKey);
// Gives it to the player, and says what kind of thing it was.
RewardType TryGetItem(std::string_view ItemKey, int ItemCount,
                      AnalyticsController::EarnedBy getFrom = AnalyticsController::EarnedBy::ETC,
                      bool withSound = true);
platform::Ptr<platform::Sprite> TryGetSprite(std::string_view ItemKey, int ItemCount);
platform::Ptr<platform::Sprite> TryGetSprite_Shop(std::string_view ItemKey, int ItemCount);
std::string TryGetText(std::string_view ItemKey, int ItemCount);

}  // namespace Vestra::ShopDataUtils
