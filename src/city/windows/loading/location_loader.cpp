/*
 * Fills the screen shown while the player travels: the destination, the owner's face, name, city
 * and level, and a background. Init runs first and chooses by type between the friend being
 * visited and the player. SetLocation follows and replaces the general destination and the picture
 * where the location has its own.
 */
#include "city/windows/loading/location_loader.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "core/resources/resources_manager_ext.h"
#include "core/text/letters.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LocationLoader) {
  BASE(LoaderBehaviour);
  FIELDS(destinationField, playerNameField, cityNameField, levelField, avatar, homeButton, image);
  OPERATIONS(OnHomeClick);
}

void LocationLoader::Init(LoaderType type) {
  LoaderBehaviour::Init(type);
  const bool isVisit = type == LoaderType::ToFriend;
  homeButton->SetActive(isVisit);
  destinationField->SetText(
      Localization::Loc(isVisit ? "#MOBILE_VISIT_FRIEND_CITY" : "#MOBILE_LEAVE_FRIEND_CITY"));
  if (!isVisit) {
    ProfileController& player = TheProfile();
    // Returning here means that the lobby is hidden only on a visit.
    return ShowOwner(player.Avatar(), player.Name, player.CityName, player.Level->Value.Get());
  }
  // The friend must be set before the screen opens, because its data is read at once.
  const Friend& host = *FriendProfileController::Instance->Friend;
  // A friend without a personal name is passed on with an empty one, which hides the name field.
  ShowOwner(host.Avatar, host.PersonalName.value_or(""), host.CityName, host.Level);
  if (const auto lobby = Vestra::LobbyUIController::Instance) lobby->ShowCanvas(false);
}

void LocationLoader::ShowOwner(Ptr<LoadableSprite> face, const std::string& name, const std::string& city,
                               int level) {
  avatar->SetAvatar(std::move(face));
  playerNameField->Object().SetActive(!name.empty());
  playerNameField->SetText(name);
  cityNameField->SetText(city);
  levelField->SetText(Localization::LocNumber(level));
}

void LocationLoader::SetLocation(const std::string& locationId) {
  const std::string& key = TheDataBase().GetLocationData(locationId)->GoToLocKey;
  // Without a key of its own, the location keeps the general text that Init wrote.
  if (!key.empty()) destinationField->SetText(Localization::Loc(key));
  // A location "Beach" looks for the picture "beach_loader_bg".
  const std::string picture = InSmallLetters(locationId) + "_loader_bg";
  // No such picture: the image stays as the template has it.
  if (!ResourcesManager::Instance->IsAssetExist(picture)) return;
  // The sprite is set from the callback, so the screen can be seen with its old image first.
  ResourcesManagerExt::TrySetAssetToObjAsync<Sprite>(
      *ResourcesManager::Instance, *this, [this](const Ptr<Sprite>& sprite) { image->SetSprite(sprite); },
      picture);
}

void LocationLoader::OnHomeClick() { FriendProfileController::Instance->LeaveFriendCity(); }

}  // namespace Ostrel
