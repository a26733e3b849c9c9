#include "local/city/unanswered_methods.h"

#include <algorithm>

namespace Vestra {

namespace {

// A name that ends with a backslash stands for all of its family that have no answer.
constexpr std::string_view kUnanswered[] = {
    // The session takes it itself.
    "Initialize",

    // Reports that a publisher would collect. The game never asks for them again.
    "Statistics\\", "RateApplication", "SaveNeedItems", "SetNotificationToken",

    // No feature asks for the first; the second has nothing to give to a player of these servers.
    "Expedition\\GetState", "GetPurchaseHistoryAward"};

}  // namespace

bool NeedsNoAnswer(std::string_view method) {
  return std::ranges::any_of(kUnanswered, [&](std::string_view name) {
    return name.ends_with('\\') ? method.starts_with(name) : method == name;
  });
}

}  // namespace Vestra
