/*
 * Keeps the player's nickname, chosen image and collected images, and counts changes of the name
 * and the image up to a ceiling. Images are added through a check against the built-in ones and
 * those already owned, so that neither is stored again. Beside the owned images runs a list of
 * recent ones, which a caller fills and clears.
 */
#include "savedata/player/profile_data_local.h"

#include "core/collections/sequences.h"
#include "platform/draw/text/tags.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr int builtInImages[] = {0, 35, 36, 37};

void CountChange(Property<int>& changes) {
  // Stops at the ceiling: 998 becomes 999, and 999 gives min(1000, 999), so it stays there.
  changes.Set(std::min(changes.Get() + 1, ProfileDataLocal::mostChanges));
}

}  // namespace

DESCRIBE(ProfileDataLocal) {
  FIELDS(NickName, Profile, nickNameChangeCount, ProfileImageList, RecentProfileImageList, profileChangeCount,
         UnpaidName);
}

void ProfileDataLocal::SetNickName(std::string nickName, bool addNicknameChangeCount) {
  NickName.Set(AsTyped(nickName));
  if (addNicknameChangeCount) AddNickNameChangeCount();
}

void ProfileDataLocal::AddNickNameChangeCount() { CountChange(nickNameChangeCount); }

void ProfileDataLocal::SetProfileImage(int index) {
  Profile.Set(index);
  CountChange(profileChangeCount);
}

bool ProfileDataLocal::ContainsProfileImage(int index) const {
  return Contains(builtInImages, index) || ProfileImageList.Contains(index);
}

void ProfileDataLocal::AddProfileImage(int index, bool addRecent) {
  if (ContainsProfileImage(index)) return;
  ProfileImageList.Add(index);
  if (addRecent) RecentProfileImageList.Add(index);
}

void ProfileDataLocal::AddProfileImage(std::span<const int> list) {
  if (list.size() == 1) return AddProfileImage(list.front(), true);
  // Passes false because the next step enters the whole list as recent; with true a new image
  // would be added there twice.
  for (const int index : list) AddProfileImage(index, false);
  SetRecentProfileList(list);
}

void ProfileDataLocal::SetRecentProfileList(std::span<const int> list) {
  for (const int index : list) RecentProfileImageList.Add(index);
}

}  // namespace Vestra
