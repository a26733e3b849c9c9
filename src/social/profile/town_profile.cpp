#include "social/profile/town_profile.h"

#include <algorithm>
#include <array>

#include "backend/session/nakama_session_api.h"
#include "city/economy/client_vars.h"
#include "city/profile/profile_controller.h"
#include "merge/economy/fund_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/player/profile_data_local.h"
#include "social/friends/friends_controller.h"
#include "social/profile/profile_popups.h"

namespace Vestra {

using Ostrel::ProfileController;
using Ostrel::TheClientVars;
using Ostrel::TheProfile;

namespace {

// The faces that both have; the first is that of a newcomer.
struct Face {
  std::string_view town;
  int garden;
};
constexpr std::array faces{
    Face{"profile_avatar_07", 0}, Face{"profile_avatar_02", 1}, Face{"profile_avatar_01", 2},
    Face{"profile_avatar_04", 3}, Face{"profile_avatar_03", 4}, Face{"profile_avatar_05", 5},
    Face{"profile_avatar_09", 6}, Face{"profile_avatar_08", 7}, Face{"profile_avatar_06", 8}};

constexpr std::string_view nameIsChosen = "nameIsChosen";  // among the town's variables

bool HasNewcomersFace() { return TheProfile().AvatarName == faces.front().town; }

// One that the town has none for is shown there as it is.
std::string TownFaceOf(int picture) {
  const auto face = std::ranges::find(faces, picture, &Face::garden);
  return face == faces.end() ? platform::Format("yonghu_tupian_{}", picture) : std::string(face->town);
}

}  // namespace

void TownProfile::NoteNameChosen() {
  if (ChosenName().empty()) TheClientVars().SaveVar(nameIsChosen, true);
}

std::string TownProfile::ChosenName() {
  return TheClientVars().GetBool(nameIsChosen) ? TheProfile().Name : std::string();
}

std::optional<int> TownProfile::ChosenPicture() {
  const auto face = std::ranges::find(faces, TheProfile().AvatarName, &Face::town);
  return face == faces.end() || HasNewcomersFace() ? std::nullopt : std::optional(face->garden);
}

std::string TownProfile::ShownName() {
  const std::string& name = TheSave().ProfileData->NickName.Get();
  return name.empty() && ProfileController::Instance ? TheProfile().Name : name;
}

int TownProfile::ShownPicture() {
  const ProfileDataLocal& garden = *TheSave().ProfileData;
  const bool hasChosen = garden.profileChangeCount.Get() > 0 || !ProfileController::Instance;
  return hasChosen ? garden.Profile.Get() : ChosenPicture().value_or(garden.Profile.Get());
}

int TownProfile::PriceOfName() {
  const bool isFree = TheSave().ProfileData->nickNameChangeCount.Get() < SetNicknamePopup::FreeChanges;
  return isFree ? 0 : FriendsController::NicknameChangeCost;
}

void TownProfile::NoteUnpaidName(const std::string& name) {
  TheSave().ProfileData->UnpaidName = name;
  UserProfileSaveController::Instance->Save(true);
}

void TownProfile::TakePaidName(const std::string& name, int picture) {
  ProfileDataLocal& profile = *TheSave().ProfileData;
  const int price = std::min(PriceOfName(), TheSave().GetJewel());  // he may have spent some elsewhere
  if (price > 0) FundController::Instance->UseJewel(price, {}, FundController::JewelSpent::Etc);
  profile.UnpaidName.clear();
  Introduce(name, picture);
  profile.SetNickName(name, true);
  if (picture != profile.Profile.Get()) profile.SetProfileImage(picture);
  SaveEverywhere();
}

void TownProfile::FinishRenaming() {
  const auto& account = NakamaSessionApi::Instance->Account;
  if (!account) return;  // the next start looks again
  const std::string name = std::exchange(TheSave().ProfileData->UnpaidName, {});
  if (name.empty() || account->username != name) return;
  const auto facts = NakamaSessionApi::GetUserMetadata(account->metadata);
  TakePaidName(name, facts ? facts->Profile_Image : TheSave().ProfileData->Profile.Get());
}

void TownProfile::Introduce(const std::string& name, int picture) {
  if (ChosenName().empty()) TheProfile().SetName(name);
  const bool isSameInBoth = TheProfile().AvatarName == TownFaceOf(ShownPicture());
  if (isSameInBoth || HasNewcomersFace()) TheProfile().SetAvatarName(TownFaceOf(picture));
}

}  // namespace Vestra
