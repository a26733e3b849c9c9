/*
 * Describes the content structures field by field, so that content can set them by name, such as
 * "placeableAppearType". Lists left out keep one effect with a delay of 0.47 s; renaming a field
 * here breaks content that names it.
 */
#include "scene/placeables/placeable_content.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(EffectSpawnType) { FIELDS(delay, isFront, isFollowing, effectKey, localPos, scaleValue); }
DESCRIBE(PlaceableChildContent) {
  FIELDS(placeableAppearType, placeableDisappearType, placeableItemType, playSound, effectCustom, orderCustom,
         appearEffectList, disappearEffectList);
}
DESCRIBE(AppearSettings) {
  FIELDS(appearOrderY, appearOrderY_Repeat, appearFadeTime, appearScaleTime, appearMoveTime, appearCutOffTime,
         disappearOrderY, disappearScaleValue_Smaller, disappearScaleTime_Smaller, disappearScaleValue_Larger,
         disappearScaleTime_Larger, disappearFadeTime, disappearCutOffTime, childPlaceableWaitTimeMinForce,
         childPlaceableWaitTimeMin, childPlaceableWaitTimeMax);
}

}  // namespace Vestra
