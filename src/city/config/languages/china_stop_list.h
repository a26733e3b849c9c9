#pragma once

#include <set>
#include <string>

#include "platform/loop/task.h"

namespace Ostrel {

// The words that builds for China must not show in what players write.
class ChinaStopList final : public platform::Counted {
 public:
  // False when the list cannot be had. Other builds need none.
  platform::Task<bool> Init();

  // Without the words of the list, in builds for China; else as it is.
  std::string GetClearString(std::string dirtyString) const;

  void MakeStopList(std::string_view str);            // one word or phrase in each line
  std::string WithoutListed(std::string text) const;  // in every build

 private:
  std::set<std::string, std::less<>> stopList;
};

}  // namespace Ostrel
