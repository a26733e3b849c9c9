#pragma once

#include <optional>
#include <set>
#include <string>

#include "platform/object/enum.h"
#include "platform/stream/collections.h"

namespace Vestra {

// The quests of the boards, or those of one event.
class QuestLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<QuestLocal>);

  platform::ReactiveList<int> Opened;
  platform::ReactiveList<int> Completed;
  std::optional<std::string> BookmarkKey;          // the area that the player has marked
  std::optional<std::set<std::string>> PaidAreas;  // he has had their rewards; none in saves that do not tell
};

}  // namespace Vestra
