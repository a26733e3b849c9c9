/*
 * Subtracts one tally of named amounts from another and puts what remains into words, as signed
 * changes or as the counts of both sides.
 */
#include "journeys/kit/belongings.h"

#include "platform/text/texts.h"

namespace Journeys {

using namespace platform;

namespace {

// Without those that are the same in both.
Belongings Difference(const Belongings& before, const Belongings& after) {
  Belongings difference = after;
  // A name missing from `after` is created here at 0, so what has gone comes out negative: 3
  // before and none after gives -3.
  for (const auto& [name, count] : before) difference[name] -= count;
  std::erase_if(difference, [](const auto& change) { return change.second == 0; });
  return difference;
}

}  // namespace

std::string ChangesBetween(const Belongings& before, const Belongings& after) {
  return Joined(Difference(before, after), ", ",
                [](const auto& change) { return Format("{} {:+}", change.first, change.second); });
}

std::string DifferencesBetween(std::string_view first, const Belongings& ofFirst, std::string_view second,
                               const Belongings& ofSecond) {
  return Joined(Difference(ofFirst, ofSecond), "\n", [&](const auto& difference) {
    const auto& [name, more] = difference;
    const auto found = ofFirst.find(name);
    // With 120 in the first and 115 in the second, `more` is -5 and the line ends with 120 - 5 =
    // 115.
    const std::int64_t count = found == ofFirst.end() ? 0 : found->second;
    return Format("{}: {} {}, {}: {}", first, count, name, second, count + more);
  });
}

}  // namespace Journeys
