#include "social/friends/fake_friend_data.h"

#include "platform/data/json.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FakeFriendData) {
  FIELDS(CurrentName, CurrentImage, AppearTimingType, AppearTimingValue, AppearType, GrowType, GrowValue);
  FIELDS(RemovableType, SendGiftType, SendGiftValue, Status, Name, UniqueID, Level, ProfileImg,
         LatestAccessTime);
  FIELDS(InteractionDatas, InteractedDatas, InteractionCount, FriendState, presentUID, FriendRequestType);
}
DESCRIBE(FakeFriendsList) { FIELDS(FakeFriendDatas); }

Ptr<FakeFriendData> FakeFriendData::Copy() const {
  const auto copy = FromJson<Ptr<FakeFriendData>>(ToJson(*this));
  copy->InteractionDatas.clear();
  copy->InteractedDatas.clear();
  copy->InteractionCount.clear();
  return copy;
}

Ptr<FakeFriendsList> FakeFriendsList::GetInstance() {
  constexpr std::string_view file = "Friends/FakeFriendsList.json";
  auto list = New<FakeFriendsList>();
  if (const auto text = ReadContent(file)) FromJson(*text, *list, {.file = file});
  int id = 0;
  for (const auto& friendly : list->FakeFriendDatas) {
    const std::string key = "FakeFriends_" + friendly->CurrentName;
    friendly->Name = AppUtils::CheckI2Key(key) ? AppUtils::I2Format(key) : friendly->CurrentName;
    friendly->ProfileImg = friendly->CurrentImage;
    friendly->Level = static_cast<int>(friendly->GrowValue);
    friendly->LatestAccessTime = AppUtils::GetGameTime().Ticks();
    friendly->UniqueID = std::to_string(--id);
  }
  return list;
}

Ptr<FakeFriendData> FakeFriendsList::GetFakeFriendData(std::string_view uniqueID) const {
  const auto found =
      std::ranges::find(FakeFriendDatas, uniqueID, [](const auto& data) { return data->UniqueID; });
  return found == FakeFriendDatas.end() ? nullptr : *found;
}

}  // namespace Vestra
