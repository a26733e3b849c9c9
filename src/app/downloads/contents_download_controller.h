#pragma once

#include <string>
#include <vector>

#include "platform/container/roles.h"
#include "platform/object/implements.h"

namespace Vestra {

class UserData;

// Knows which content a player cannot do without, as far as he has come.
class ContentsDownloadController final : public platform::Implements<platform::IInitialize> {
 public:
  void Initialize() override {}
  static std::vector<std::string> GetEssentialAssets(const platform::Ptr<UserData>& userData);
};

}  // namespace Vestra
