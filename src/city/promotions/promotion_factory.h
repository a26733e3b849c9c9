#pragma once

#include "platform/object/counted.h"

namespace Ostrel {

class Promotion;
struct PromotionSource;

namespace PromotionFactory {

// Of the class that its "type" names. An unknown type is reported and gives none.
platform::Ptr<Promotion> CreatePromotion(const PromotionSource& source);

}  // namespace PromotionFactory
}  // namespace Ostrel
