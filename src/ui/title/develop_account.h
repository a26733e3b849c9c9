#pragma once

#include <string>

#include "platform/scenes/component.h"

namespace Vestra {

// Where developers note whose game they start. The start itself asks only for the fixed answers.
class DevelopAccount final : public platform::Component {
 public:
  static void Describe(platform::Description<DevelopAccount>);

  static inline std::string Uid;
  static constexpr bool TestMode = false, OverWrite = false;
  static constexpr bool UnloadServerData = false;  // the cloud's save is looked at, but not taken
  static constexpr int AddedDays = 0, SetUserGroupForce = 0;

  void Reset();

 private:
  std::string _uid;
  bool _testMode = false, _unloadServerData = false, _overWrite = false;
  int day = 0, userGroupForce = 0;
};

}  // namespace Vestra
