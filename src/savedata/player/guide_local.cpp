/*
 * Sets up the fixed products that a new player's first generators and chests give, and names the
 * guide's saved fields. The order within a list matters, because products are taken from the
 * front.
 */
#include "savedata/player/guide_local.h"

#include "platform/object/described.h"

namespace Vestra {

using enum ItemType;

DESCRIBE(GuideLocal) {
  FIELDS(FixedGardenToolbox, FixedNingMengShu, FixedBlueChest01, FixedBrwonChest01, CreateFixedProductCnt);
  FIELDS(CreateFixedProductNingMengShuCnt, TutorialStep);
}

// These lists are starting values: a list in the save replaces its counterpart here, even when it
// is empty, so a used-up list does not fill again on loading. An item listed twice is given twice.
GuideLocal::GuideLocal()
    : FixedGardenToolbox({huayuan_shoutao_01, huayuan_gongju_01,  huayuan_gongju_01,  huayuan_gongju_01,
                          huayuan_gongju_01,  huayuan_shoutao_01, huayuan_gongju_01,  huayuan_gongju_01,
                          huayuan_shoutao_01, huayuan_gongju_01,  huayuan_shoutao_01, huayuan_gongju_01,
                          huayuan_gongju_01,  huayuan_gongju_01,  bolirongqi_01,      huayuan_shoutao_01,
                          huayuan_shoutao_01, huayuan_gongju_01,  huayuan_gongju_01,  huayuan_gongju_01}),
      FixedNingMengShu({Lemon_01, Lemon_01}),
      FixedBlueChest01({bolirongqi_01, huayuan_gongjuxiang_01, huapen_01, zhongzi_xiaodai_01, huapen_01,
                        bolirongqi_02, shijian_tiaoguo_03, huayuan_shoutao_01, shijian_tiaoguo_03,
                        jieshi_lanzi_01}),
      FixedBrwonChest01({dasao_gongjuxiang_01, gongju_hezi_01, dasao_gongjuxiang_02, gongju_hezi_02,
                         shijian_tiaoguo_03, Tree_01, Tree_01, shijian_tiaoguo_03}) {}

}  // namespace Vestra
