#pragma once

#include <optional>
#include <string>

#include "platform/loop/task.h"
#include "platform/object/enum.h"

namespace Vestra {

class UserData;

// What the server tells the game to do otherwise.
struct ResOptionData {
  static void Describe(platform::Description<ResOptionData>);
  std::string IosCouponInvisibleVersion, BeginnerRankView, ReportSuspicious;
  std::string VersionAosMin, VersionAosMax, VersionIosMin, VersionIosMax;
  std::string AppEventButtonEnabled;
};

// The answer to an upload.
struct ResPacketDataSetUser {
  static void Describe(platform::Description<ResPacketDataSetUser>);
  ResOptionData optionData;
  double timestamp = 0;
};

// The cloud has refused a save: it has one that this device has not seen.
struct SavedElsewhere {};

// The copy of the save at the game's backend.
struct ICloudSave {
  static inline platform::Ref<ICloudSave> Instance;  // empty without the backend

  virtual platform::Task<std::optional<ResPacketDataSetUser>> SaveUserData(
      platform::Ptr<UserData> userData) = 0;  // none when it fails
};

}  // namespace Vestra
