#pragma once

#include <vector>

#include "city/config/resource.h"

// In how many pieces a resource flies. The amounts always add up to the whole.
namespace Ostrel::AwardDivision {

// None for the kinds that do not fly. Diamonds stay in one piece in an award that has several parts already.
Resources DivideToParts(const platform::Ptr<Resource>& resource, std::size_t partsSoFar);

}  // namespace Ostrel::AwardDivision
