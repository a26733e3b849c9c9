#pragma once

#include "platform/loop/task.h"

namespace Vestra {

class UserData;

// The copy of the save at the game's backend.
struct ICloudSave {
  static inline platform::Ref<ICloudSave> Instance;  // empty without the backend

  virtual platform::Task<> SaveUserData(platform::Ptr<UserData> userData) = 0;
};

}  // namespace Vestra
