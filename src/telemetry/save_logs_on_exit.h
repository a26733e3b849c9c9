#pragma once

#include <string>

#include "platform/scenes/component.h"

namespace Ostrel {

// For developers: writes what the log has said to a file of its own when the program ends.
class SaveLogsToDirectoryOnExitPlay final : public platform::Component {
 public:
  static void Describe(platform::Description<SaveLogsToDirectoryOnExitPlay>);
  void Init(std::string saveDirectoryPath);

 private:
  void OnQuit() override;
  void OnDestroy() override;

  std::string logs_, saveDir_;
};

}  // namespace Ostrel
