#pragma once

#include <span>
#include <string>

#include "core/reactive/obscured_property.h"
#include "platform/object/enum.h"
#include "platform/stream/collections.h"

namespace Vestra {

// How the player appears to others.
class ProfileDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<ProfileDataLocal>);

  static constexpr int mostChanges = 999;

  platform::Property<std::string> NickName;
  platform::Property<int> Profile;  // the chosen image
  platform::Property<int> nickNameChangeCount;
  std::string UnpaidName;                        // the player has asked for it, and others may see it already
  platform::ReactiveList<int> ProfileImageList;  // owned, without the built-in ones
  platform::ReactiveList<int> RecentProfileImageList;  // not yet shown as new
  platform::Property<int> profileChangeCount;

  void SetNickName(std::string nickName, bool addNicknameChangeCount);
  void AddNickNameChangeCount();
  void SetProfileImage(int index);
  bool ContainsProfileImage(int index) const;
  void AddProfileImage(int index, bool addRecent);
  void AddProfileImage(std::span<const int> list);
  void SetRecentProfileList(std::span<const int> list);  // adds to it
  void ClearRecentProfileList() { RecentProfileImageList.Clear(); }
};

}  // namespace Vestra
