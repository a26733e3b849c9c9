/*
 * Turns one list of merge chains into two enumerations, so that a chain and its items cannot drift
 * apart. The list takes two macros as arguments and calls the first for each chain and the second
 * for a lone item. Passed VESTRA_CATEGORY, it yields one enumerator per chain; passed
 * VESTRA_ITEMS, one per level through the VESTRA_LEVELS macros. Jewel with 90 and 4 thus becomes
 * the category Jewel = 90 and the items Jewel_01 = 91 to Jewel_04 = 94. The helpers may follow the
 * list because macros are looked up where it is used.
 */
#pragma once

#include "platform/object/enum.h"

namespace Vestra {

// clang-format off

// Every merge chain with its number and the count of its levels. The items of a chain are numbered from there on:
// Gold_01 is 31, Gold_06 is 36.
#define VESTRA_MERGE_CHAINS(CHAIN, ITEM) \
  CHAIN(Gold, 30, 6)                             \
  CHAIN(XP, 60, 5)                               \
  CHAIN(Jewel, 90, 4)                            \
  CHAIN(huoli, 120, 5)                           \
  CHAIN(zongsede_xiongbu, 150, 2)                \
  CHAIN(lansede_xiongbu, 180, 2)                 \
  CHAIN(jinzi_xiongbu, 210, 1)                   \
  CHAIN(huoli_hezi, 240, 1)                      \
  CHAIN(Bank, 270, 3)                            \
  CHAIN(shijian_tiaoguo, 300, 9)                 \
  CHAIN(huayuan_gongju, 330, 15)                 \
  CHAIN(huayuan_shoutao, 360, 3)                 \
  CHAIN(huayuan_gongjuxiang, 390, 10)            \
  CHAIN(bolirongqi, 420, 7)                      \
  CHAIN(huapen, 450, 10)                         \
  CHAIN(zhongzi_xiaodai, 480, 4)                 \
  CHAIN(kongde_zhongzi_xiaodai, 510, 3)          \
  ITEM(Emptyzhongzi_xiaodai_04, 514)             \
  CHAIN(hua, 540, 6)                             \
  CHAIN(jieshi_lanzi, 570, 7)                    \
  CHAIN(Tile, 600, 3)                            \
  CHAIN(Brick, 630, 6)                           \
  CHAIN(xian, 660, 1)                            \
  CHAIN(yuanyi_he, 690, 1)                       \
  CHAIN(gongju_he, 720, 1)                       \
  CHAIN(dasao_he, 750, 1)                        \
  CHAIN(zhongzi_he, 780, 1)                      \
  CHAIN(dasao_gongjuxiang, 810, 10)              \
  CHAIN(dasao_gongju, 840, 12)                   \
  CHAIN(qingjieji, 870, 7)                       \
  CHAIN(gongju_hezi, 900, 10)                    \
  CHAIN(Tools, 930, 11)                          \
  CHAIN(luosi, 960, 5)                           \
  CHAIN(Paint, 990, 4)                           \
  CHAIN(mofa_dingshiqi, 1020, 8)                 \
  CHAIN(changyi, 1050, 8)                        \
  CHAIN(diaoxiang, 1080, 13)                     \
  CHAIN(Fond, 1110, 7)                           \
  CHAIN(ningmeng_bao, 1140, 7)                   \
  CHAIN(Tree, 1170, 8)                           \
  CHAIN(Logs, 1200, 3)                           \
  CHAIN(Light, 1230, 6)                          \
  CHAIN(hudie, 1260, 6)                          \
  CHAIN(qipao_liuxingyinyue, 1290, 3)            \
  CHAIN(Vase, 1320, 11)                          \
  CHAIN(haikui, 1350, 6)                         \
  CHAIN(lihelaizi_kaifa, 1380, 1)                \
  CHAIN(sumiaogongjuxiang, 1410, 10)             \
  CHAIN(caotu_gongju, 1440, 15)                  \
  CHAIN(caotu_he, 1470, 1)                       \
  CHAIN(niao_long, 1500, 4)                      \
  CHAIN(Birds, 1530, 10)                         \
  CHAIN(jijie_muban_jingyanzhi, 2010, 5)         \
  CHAIN(shengdanjie_shu, 2040, 6)                \
  CHAIN(huaquan, 2070, 6)                        \
  CHAIN(liwuhe_shu, 2100, 1)                     \
  CHAIN(liwuhe_xue, 2130, 1)                     \
  CHAIN(liwuhe_wazi, 2160, 1)                    \
  CHAIN(liwu_dianpu, 2190, 3)                    \
  CHAIN(bilu, 2220, 6)                           \
  CHAIN(lazhu, 2250, 7)                          \
  CHAIN(Oven, 2280, 6)                           \
  CHAIN(quqibing_fangzi, 2310, 8)                \
  CHAIN(jiaqi_tiandian, 2340, 12)                \
  CHAIN(Gnome, 2370, 2)                          \
  CHAIN(xueqiu, 2400, 5)                         \
  CHAIN(shu_zhuangshi, 2430, 12)                 \
  CHAIN(ningmeng_shu, 6000, 9)                   \
  CHAIN(ningmeng_yezi, 6030, 4)                  \
  CHAIN(ningmeng_hua, 6060, 3)                   \
  CHAIN(Lemon, 6090, 1)                          \
  CHAIN(ningmeng_bo, 6150, 2)                    \
  CHAIN(ningmengrou, 6180, 8)                    \
  CHAIN(ningmeng_zhongzi, 6210, 1)               \
  CHAIN(ningmeng_shiwu, 6240, 9)                 \
  CHAIN(ningmeng_feizao, 6270, 8)                \
  CHAIN(ningmeng_huazhuangpin, 6300, 9)          \
  CHAIN(shijian_jingyanzhi, 6330, 5)             \
  CHAIN(wanshengjie_jingyanzhi, 7200, 5)         \
  CHAIN(dongtian_21_jingyanzhi, 7230, 5)         \
  CHAIN(chuntian_22_jingyanzhi, 7260, 3)         \
  CHAIN(fuhuojie_22_jingyanzhi, 7290, 4)         \
  CHAIN(puman, 7320, 1)                          \
  CHAIN(baolei_zhentan_bao, 7350, 3)             \
  CHAIN(baolei_lu_qianxingzhe, 7380, 3)          \
  CHAIN(baolei_zhentan_chengtaogongju, 7410, 5)  \
  CHAIN(baolei_huochai, 7440, 5)                 \
  CHAIN(baolei_bier_pingheng, 7470, 5)           \
  CHAIN(baolei_xiezuo_shishi, 7500, 5)           \
  CHAIN(baolei_kexue_gongju, 7530, 8)            \
  CHAIN(baolei_koudai_bijiben, 7560, 7)          \
  CHAIN(baolei_zhengju, 7590, 8)                 \
  CHAIN(baolei_jianji, 7620, 9)                  \
  CHAIN(baolei_tansuo_guang, 7650, 8)            \
  CHAIN(baolei_touzi, 7680, 6)                   \
  CHAIN(baolei_zhenxiang, 7710, 12)              \
  CHAIN(zhiwu_lianhua, 7740, 12)                 \
  CHAIN(zhiwu_zhongzi_hezi, 7770, 3)             \
  CHAIN(zhiwu_xiyoude_zhongzi_hezi, 7800, 1)     \
  CHAIN(xiatian_22_jingyanzhi, 7830, 4)          \
  CHAIN(xiatian_tebiede_22_jingyanzhi, 7860, 1)  \
  CHAIN(zhiwu_mulan, 7890, 12)                   \
  CHAIN(mulan_zhongzi_hezi, 7920, 3)             \
  CHAIN(mulan_xiyoude_zhongzi_hezi, 7950, 1)     \
  CHAIN(chengshi_jianzao, 8010, 3)               \
  CHAIN(chengshi_qunzi, 8040, 3)                 \
  CHAIN(chengshi_nanxie, 8070, 3)                \
  CHAIN(chengshi_nüxie, 8100, 5)                 \
  CHAIN(chengshi_yuehui, 8130, 11)               \
  CHAIN(chengshi_yunshu, 8160, 12)               \
  CHAIN(chengshi_xin, 8190, 4)                   \
  CHAIN(chengshi_dianpu, 8220, 1)                \
  CHAIN(chengshi_youxiang, 8250, 1)              \
  CHAIN(hua_shui, 30000, 7)                      \
  CHAIN(hua_turang, 30030, 5)                    \
  CHAIN(hua_guo, 30060, 5)                       \
  CHAIN(hua_guang, 30090, 6)                     \
  CHAIN(hua_baihe_xiaodai, 30120, 1)             \
  CHAIN(hua_hongmo_xiaodai, 30150, 1)            \
  CHAIN(hua_xiuqiuhua_xiaodai, 30180, 1)         \
  CHAIN(hua_anshu_xiaodai, 30210, 1)             \
  CHAIN(hua_fenhongmeigui_xiaodai, 30240, 1)     \
  CHAIN(hua_yujinxiang_xiaodai, 30270, 1)        \
  CHAIN(hua_xiangrikui_xiaodai, 30300, 1)        \
  CHAIN(hua_furong_xiaodai, 30330, 1)            \
  CHAIN(hua_shui_chanpin, 30360, 1)              \
  CHAIN(hua_turang_chanpin, 30390, 1)            \
  CHAIN(hua_guo_chanpin, 30420, 1)               \
  CHAIN(hua_guang_chanpin, 30450, 1)             \
  CHAIN(hua_shenmidai, 30480, 3)                 \
  CHAIN(hua_nangua_xiaodai, 30510, 1)            \
  CHAIN(hua_dongtian_xiaodai, 30540, 1)          \
  CHAIN(hua_baihe, 33000, 5)                     \
  CHAIN(hua_hongmo, 33030, 5)                    \
  CHAIN(hua_xiuqiuhua, 33060, 5)                 \
  CHAIN(hua_anshu, 33090, 3)                     \
  CHAIN(hua_fenhongmeigui, 33120, 4)             \
  CHAIN(hua_yujinxiang, 33150, 4)                \
  CHAIN(hua_xiangrikui, 33180, 4)                \
  CHAIN(hua_furong, 33210, 5)                    \
  CHAIN(hua_nangua, 33240, 5)                    \
  CHAIN(hua_dongtian, 33270, 5)

// The end of the descent that the larger macros begin. Each entry brings its own comma, since the
// list puts its chains side by side with nothing between them. The sum has no parentheses, so the
// chain's number should stay a plain literal.
#define VESTRA_LEVELS_1(chain, first) chain##_01 = first + 1,
// Writes the lower levels first, then its own: zongsede_xiongbu with 150 gives 151 from the macro
// above and 152 here.
#define VESTRA_LEVELS_2(chain, first) VESTRA_LEVELS_1(chain, first) chain##_02 = first + 2,
// One macro for each count is needed because a macro cannot expand itself again.
#define VESTRA_LEVELS_3(chain, first) VESTRA_LEVELS_2(chain, first) chain##_03 = first + 3,
// The chain's number is handed down unchanged, so each level adds to that and not to the level
// before: Jewel_04 is 90 + 4.
#define VESTRA_LEVELS_4(chain, first) VESTRA_LEVELS_3(chain, first) chain##_04 = first + 4,
#define VESTRA_LEVELS_5(chain, first) VESTRA_LEVELS_4(chain, first) chain##_05 = first + 5,
#define VESTRA_LEVELS_6(chain, first) VESTRA_LEVELS_5(chain, first) chain##_06 = first + 6,
#define VESTRA_LEVELS_7(chain, first) VESTRA_LEVELS_6(chain, first) chain##_07 = first + 7,
// The zero belongs only to the name. As an offset, 08 would be read as an octal number and not
// compile.
#define VESTRA_LEVELS_8(chain, first) VESTRA_LEVELS_7(chain, first) chain##_08 = first + 8,
#define VESTRA_LEVELS_9(chain, first) VESTRA_LEVELS_8(chain, first) chain##_09 = first + 9,
#define VESTRA_LEVELS_10(chain, first) VESTRA_LEVELS_9(chain, first) chain##_10 = first + 10,
#define VESTRA_LEVELS_11(chain, first) VESTRA_LEVELS_10(chain, first) chain##_11 = first + 11,
#define VESTRA_LEVELS_12(chain, first) VESTRA_LEVELS_11(chain, first) chain##_12 = first + 12,
#define VESTRA_LEVELS_13(chain, first) VESTRA_LEVELS_12(chain, first) chain##_13 = first + 13,
// No chain in the list has 14 levels; this one serves as the step to 15.
#define VESTRA_LEVELS_14(chain, first) VESTRA_LEVELS_13(chain, first) chain##_14 = first + 14,
// The longest chain possible as it stands: 16 levels would ask for a macro that does not exist.
// The numbers themselves leave more room, since the next chain starts at least 30 further on.
// Level 30 of Gold would be 60, the number of XP, and an enumeration accepts equal values without
// complaint.
#define VESTRA_LEVELS_15(chain, first) VESTRA_LEVELS_14(chain, first) chain##_15 = first + 15,

// Has to accept the count of levels, though it drops it, because the list passes three arguments
// for each chain.
#define VESTRA_CATEGORY(chain, first, levels) chain = first,
// Expands to nothing, not even a comma, so a lone item leaves no trace among the categories.
#define VESTRA_NO_CATEGORY(item, number)
// The count is pasted into a macro's name, so the list must give it as a bare number from 1 to 15.
// Neither 06 nor a macro that stands for 6 would find VESTRA_LEVELS_6.
#define VESTRA_ITEMS(chain, first, levels) VESTRA_LEVELS_##levels(chain, first)
// Takes the number as it is, without adding a level. Emptyzhongzi_xiaodai_04 is 514, right after
// kongde_zhongzi_xiaodai_03 with 513, and fills the place of a fourth level under another name.
#define VESTRA_ITEM(item, number) item = number,

// clang-format on

ENUM_OF_LIST(ItemCategory, VESTRA_MERGE_CHAINS(VESTRA_CATEGORY, VESTRA_NO_CATEGORY));
// 0 is free for None because the lowest item is 31. The numbers of the chains themselves are not
// items: 30 is a category only. Every chain starts at a multiple of 30 and ends within 15 levels,
// so rounding an item down to such a multiple gives its category: 36 leads to 30, and 514 to 510.
// A new chain has to keep to this, and changing a number already in use would give saved or sent
// values another meaning.
ENUM_OF_LIST(ItemType, None = 0, VESTRA_MERGE_CHAINS(VESTRA_ITEMS, VESTRA_ITEM));

}  // namespace Vestra
