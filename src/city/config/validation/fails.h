/*
 * Describes findings as objects that carry a source and a text and can absorb later ones. A newer
 * finding is offered to an older one through TryMerge; on true the older one has taken in the new
 * source and speaks for both. Findings with an id merge when the ids are equal, while the others
 * refuse and stay separate. Notices about automatic fixes use the same base.
 */
#pragma once

#include "platform/object/counted.h"
#include "platform/text/format.h"

// What can be wrong with the configuration. Equal findings become one that names all their sources.
namespace Ostrel {

class Fail : public platform::Counted {
 public:
  explicit Fail(std::string source = {}, std::string logString = {})
      : Source(std::move(source)), LogString(std::move(logString)) {}

  std::string Source;     // where it was found
  std::string LogString;  // what was found
  std::string Places;     // in the source files, one for each finding that it has taken in

  virtual std::string ToHumanReadableString() const { return "[" + Source + "]: " + LogString; }
  // Takes in a newer finding of the same kind. False when that is another one.
  virtual bool TryMerge([[maybe_unused]] const Fail& newFail) { return false; }
  // An empty Source takes over the new one; otherwise the new one is appended after a comma, and
  // an empty new source adds nothing.
  void AddNewSourceToFail(const Fail& newFail) {
    if (Source.empty()) {
      Source = newFail.Source;
    } else if (!newFail.Source.empty() && !Source.contains(newFail.Source)) {
      Source += ", " + newFail.Source;
    }
  }
};

// A finding about one building, item or quest.
class FailAbout : public Fail {
 public:
  FailAbout(int id, std::string source, std::string logString)
      : Fail(std::move(source), std::move(logString)), Id(id) {}

  // Decides about merging, and tells the fixing steps which row of the source file to change.
  const int Id;

  bool TryMerge(const Fail& newFail) override {
    // The cast is unchecked and only ids are compared, so newFail has to be of the same class:
    // building 5 and quest 5 would otherwise count as one.
    if (static_cast<const FailAbout&>(newFail).Id != Id) return false;
    AddNewSourceToFail(newFail);
    return true;
  }
};

// Id is the building and the source is the quest, so several quests that refer to the same missing
// building can share one finding.
struct BuildingNotFound final : FailAbout {
  BuildingNotFound(int buildingId, int questId)
      : FailAbout(buildingId, std::to_string(questId),
                  platform::Format("references building/mapobject {} which doesn't exists", buildingId)) {}
};

struct FindItemFail final : FailAbout {
  FindItemFail(int itemId, std::string source)
      : FailAbout(itemId, std::move(source),
                  platform::Format("required item {} which is impossible to get", itemId)) {}
};
struct FindTicketFail final : FailAbout {
  FindTicketFail(int itemId, std::string source)
      : FailAbout(itemId, std::move(source),
                  platform::Format("required item {} which is impossible to get", itemId)) {}
};

struct ItemLimit final : FailAbout {
  ItemLimit(int itemId, int limit, std::string source)
      : FailAbout(itemId, std::move(source),
                  platform::Format("limit check for item {} failed. limit required: {}", itemId, limit)),
        Limit(limit) {}

  int Limit;  // the highest that any source asks for

  bool TryMerge(const Fail& newFail) override {
    // The base compares the ids first, since the limit of another item must not count. Limits 50
    // and then 80 for one item leave 80, and so do 80 and then 50.
    if (!FailAbout::TryMerge(newFail)) return false;
    const int other = static_cast<const ItemLimit&>(newFail).Limit;
    if (other > Limit) Limit = other;
    return true;
  }
};

struct QuestRequiresLockedBuilding final : FailAbout {
  QuestRequiresLockedBuilding(int questId, int buildingId, int questLevel, int unlockLevel)
      : FailAbout(
            buildingId, std::to_string(questId),
            platform::Format(" listed quests (from 'quests.xml' file) require building {} access on level "
                             "{}, but unlock level for this building is: {}",
                             buildingId, questLevel, unlockLevel)) {}
};

struct MakeProductionWrongFlagFail final : FailAbout {
  explicit MakeProductionWrongFlagFail(int questId)
      : FailAbout(questId, std::to_string(questId),
                  platform::Format("{} contains 'MakeProduction' exercise with 'remove' flag set to 'TRUE'",
                                   questId)) {}
};

// The source stays empty; the place is passed along when the finding is logged.
struct Qvd12849Fail final : FailAbout {
  explicit Qvd12849Fail(int itemId)
      : FailAbout(itemId, "", platform::Format("QVD-12849 Validation for {} failed", itemId)) {}
};

// Derives from Fail directly, so TryMerge refuses and each change keeps its own notice.
struct LimitFix final : Fail {
  LimitFix(std::string_view itemId, std::string_view oldLimit, std::string_view newLimit)
      : Fail("validator", platform::Format("item {} limit was automatically changed from {} to {}", itemId,
                                           oldLimit, newLimit)) {}
};
struct MakeProductionRemoveFlagFix final : Fail {
  explicit MakeProductionRemoveFlagFix(std::string_view questId)
      : Fail("validator",
             platform::Format("one of exercises from quest {} was automatically fixed. ", questId)) {}
};

struct UniqueFail final : Fail {
  template <class... Keys>
  explicit UniqueFail(std::string_view message, const Keys&... keys)
      : Fail("", platform::Format(message, keys...)) {}
  // The source starts out empty, so the usual form would begin with an empty pair of brackets.
  std::string ToHumanReadableString() const override { return LogString; }
};

}  // namespace Ostrel
