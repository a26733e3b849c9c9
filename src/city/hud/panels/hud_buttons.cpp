/*
 * Keeps the badges of four HUD buttons in step with the game and opens the matching window on a
 * click. The shop's badge is worked out whenever its button is enabled, while the social and
 * stickerbook buttons also listen for events from their OnWake. Each badge is computed anew from
 * the current state rather than counted up and down, so a missed or repeated event leaves no
 * lasting error after the next update. The settings button carries no badge.
 */
#include "city/hud/panels/hud_buttons.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/stickers/stickerbook_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/hud/ways_out.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/settings/settings_window.h"
#include "city/social/social_controller.h"
#include "city/windows/window_manager.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ShopButton) {
  BASE(Component);
  FIELD(Notifier);
}

// No event is followed here: the badge changes when the button is next enabled. One new kind that
// is not yet unlocked by CheckNewEntityUnlock but passes CheckNewEntityNotifier is enough to light
// it.
void ShopButton::OnEnable() {
  EntityController& city = OwnCity();
  Notifier->SetActive(
      std::ranges::any_of(TheDataBase().GetShopNewEntities(ShopPage::NEW), [&](const Ptr<EntityData>& kind) {
        return !city.CheckNewEntityUnlock(*kind) && city.CheckNewEntityNotifier(*kind);
      }));
}

DESCRIBE(SocialButton) {
  BASE(Component);
  FIELDS(energyIcon, newsIcon);
}

void SocialButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [] { OpenSocialWindow(); });
  // Both badges are drawn once by hand, since the events below report later changes.
  UpdateHelpBadge();
  UpdateNewsBadge();
  SocialController& social = TheSocial();
  social.OnFriendsCountChange.Add(this, &SocialButton::UpdateHelpBadge);
  social.OnIncomingRequestsChanged.Add(this, &SocialButton::UpdateNewsBadge);
  // Mail and friend requests share one badge, so both lead to UpdateNewsBadge, which looks at the
  // two together.
  OnMailChanged(*this, {this, &SocialButton::UpdateNewsBadge});
  FriendProfileController::Instance->OnHelpEnergyUsed.Add(this, &SocialButton::UpdateHelpBadge);
}

void SocialButton::UpdateHelpBadge() { energyIcon->SetActive(TheSocial().CanHelpAnyFriend()); }

void SocialButton::UpdateNewsBadge() {
  newsIcon->SetActive(!TheSocial().IncomingRequests().empty() || WaitingMailCount() > 0);
}

DESCRIBE(SettingsButton) { BASE(Component); }

void SettingsButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [] {
    // A second tap while the window is waiting or open adds no second copy to the queue.
    if (!TheWindows().IsWindowInQueueOrOpen(SettingsWindow::PREFAB_PATH))
      TheWindows().AddWindowToQueue(SettingsWindow::PREFAB_PATH);
  });
}

DESCRIBE(StickerbookButton) {
  BASE(Component);
  FIELD(notifierContainer);
}

// Checks the stage award first and goes through the collections only if there is none, stopping at
// the first with something to tell.
bool StickerbookButton::HasNews() {
  const StickerbookController& book = TheStickerbook();
  return book.CanGetStageAward() ||
         std::ranges::any_of(TheDataBase().StickerbookData->Collections, [&](const auto& collection) {
           return book.HaveCollectionNotification(collection->Id) || book.GetBuildingNotifier(*collection);
         });
}

void StickerbookButton::OnWake() {
  TheStickerbook().OnAddSticker.Add(this, &StickerbookButton::Shake);
  Object().Find<Button>()->OnClick.Add(this,
                                       [] { StickerbookWindow::Open(StickerbookPageType::Categories); });
  TheWindows().OnLastWindowClosed.Add(this, &StickerbookButton::UpdateBadge);  // it stays on behind the book
}

void StickerbookButton::UpdateBadge() { notifierContainer->SetActive(HasNews()); }

void StickerbookButton::Shake() {
  // A second sticker may arrive while the first shake of one second still runs. Stopping that and
  // restoring full scale keeps the new shake from starting at a distorted size, which could
  // otherwise build up over several stickers.
  shakeTween.Kill();
  Object().SetLocalScale(Vector3::One);
  shakeTween = ShakeScale(Object(), Vector3::One * SHAKE_STRENGTH, SHAKE_DURATION);
}

}  // namespace Ostrel
