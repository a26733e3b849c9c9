#pragma once

#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

enum class AwardType;
ENUM(DailyBonusElementState, prevDay, current, nextDay);

// One day of the daily bonus with all of its awards, for a list. It only tells, and has no buttons.
class DailyBonusElement final : public platform::Component {
 public:
  static void Describe(platform::Description<DailyBonusElement>);

  void Init(int day, DailyBonusElementState state);
  void SetItemdInfo(int itemId);

 private:
  void ShowBackground(DailyBonusElementState state);
  void ShowAwards(int day);
  platform::Text& FieldOf(AwardType type) const;

  platform::Ref<platform::Text> dayField, currencyField, energyField, otherField;
  platform::Ref<platform::Image> background, itemImage;
};

}  // namespace Ostrel
