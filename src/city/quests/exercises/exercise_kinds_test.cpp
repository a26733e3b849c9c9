#include "city/quests/exercises/exercise_kinds.h"

#include <doctest/doctest.h>

#include "city/config/testing.h"
#include "core/helpers/enum_tool.h"

namespace Ostrel {

using namespace platform;

TEST_CASE("each kind of task stands in one row, and its texts are there") {
  using enum ExerciseType;
  const std::set<ExerciseType> outOfUse{Unknown,    HavePartyStar, LaunchSnowfall, CollectFlower_OBSOLETE,
                                        Deprecated, StartContract};
  for (const ExerciseType type : Vestra::EnumTool::AllValues<ExerciseType>()) {
    CAPTURE(ToText(type));
    const auto rows = std::ranges::count_if(
        ExerciseKind::All(), [type](const auto& kind) { return std::ranges::count(kind.types, type) > 0; });
    if (type != Unknown) CHECK(rows == (outOfUse.contains(type) ? 0 : 1));
    const auto kind = ExerciseKind::Of(type);
    CHECK((kind != nullptr) == !outOfUse.contains(type));
    if (!kind) continue;
    for (const ExerciseText& text : {kind->text, kind->hint}) {
      CAPTURE(std::string(text.Key()));
      CHECK((text.Key().empty() || HasText(text.Key())));
    }
  }
}

}  // namespace Ostrel
