/*
 * Gives names to numbers and pieces of text that would otherwise be written out wherever they are
 * used: enumerations, parts of resource names, ids, and the tables of the daily bonus. The values
 * are compile-time constants, so a change takes effect only in code that is built again. The ids
 * are plain ints sorted into namespaces, and the compiler will not notice an item id passed where
 * an entity id is meant. The bonus tables draw on ItemID, which therefore has to stand before
 * them.
 */
#pragma once

#include <array>
#include <string_view>

#include "platform/object/enum.h"

// What all features of the city game share. Content and the server know the numbers.
namespace Ostrel {

// Each value is a bit of its own; 2 has no name here.
ENUM(TestGroup, Timers = 1, RegularRndQuestsOn = 4, InitFailStat = 8);
ENUM(EntitySide, RightTop, RightBottom, LeftBottom, LeftTop);
// Counted from 0, so the order is part of the data: a name put in before Regular would move it
// from 3 to 4.
ENUM(QuestType, Default, RandomBingo, RandomPromotion, Regular, Orderboard, SeaOrderBoard);
// Names without a number take the one before plus 1: valley_grass is 151, valley_grass_yellow 141,
// valley_rocks 41. A name inserted between such a pair would shift the second.
ENUM(SurfaceType, whatever = 255, grass = 150, valley_grass, grass_yellow = 140, valley_grass_yellow,
     leafs = 130, snow = 220, water = 70, water_small = 65, water_splash = 60, sand = 100, rocks = 40,
     valley_rocks, ice = 230);
// Starting at -1 leaves 0 for iOS and 1 for Android.
ENUM(Platform, Undefined = -1, iOS, Android);
ENUM(BuildType, Development, Release, DevelopmentSeparate);

// Declared without their values, which is enough to pass them to the functions below. The
// underlying type is int by default, and the full definitions have to keep it.
enum class Direction;
enum class SortingLayers;

// Parts of the names of files and resources.
namespace Consts {
inline constexpr std::string_view THUMB = "_thumb";
inline constexpr std::string_view ANIMATIONS = "animations";
inline constexpr std::string_view ANIM = "_anim";
inline constexpr std::string_view ANIM_WORK = "_anim_work";
inline constexpr std::string_view TALL = "_tall";
inline constexpr std::string_view X2 = "_x2";
inline constexpr std::string_view EMPTY = "";
inline constexpr std::string_view SPACE = " ";
inline constexpr std::string_view ZERO = "0";
inline constexpr std::string_view ONE = "1";
inline constexpr std::string_view TWO = "2";
inline constexpr std::string_view LINE = "_";
inline constexpr std::string_view FRAME = "_frame";
inline constexpr std::string_view SLASH = "/";
// Ends with its slash, so a path is joined to it without SLASH.
inline constexpr std::string_view ASSETRESOURCES = "Assets/Resources/";
inline constexpr std::string_view PREFAB = ".prefab";
inline constexpr std::string_view PNG = ".png";
inline constexpr std::string_view JSON = ".json";
inline constexpr std::string_view ASSET = ".asset";
inline constexpr std::string_view PEFAB_ENDING = "_pref";
inline constexpr std::string_view ALPHA_ENDING = "_alpha";
inline constexpr std::string_view MESH_ENDING = "_mesh";
inline constexpr std::string_view TEXTUER_ENDING = "_tex";
inline constexpr std::string_view ALPHA_TEXTURE = "_AlphaTex";
inline constexpr std::string_view MAIN_TEXTURE = "_MainTex";
// The underscore stands at the end, unlike in the endings above, so it separates this piece from
// what follows it.
inline constexpr std::string_view FC_SUFFIX = "fc_";
inline constexpr std::string_view AREA_MAP = "_area_map";
// Names a single resource and has no file ending, whereas the two folders below end with a slash
// and need a name after them.
inline constexpr std::string_view AUDIO_SOUND_DATA = "Audio/sound_data";
inline constexpr std::string_view AUDIO_RESOURCES = "Audio/Data/";
inline constexpr std::string_view AUDIO_PREFABS = "Prefabs/Audio/";
inline constexpr float AlphaInEditMode = 0.6f;  // of entities that are not being edited

// These functions return views, so the text behind them must outlive the call: a literal or a
// lasting table, not a string built inside.
std::string_view GetDirection(Direction dir);   // "se"
std::string_view GetDirection_(Direction dir);  // "_se"
std::string_view GetSortingLayerName(SortingLayers layer);
}  // namespace Consts

namespace AlphaShader {
inline constexpr std::string_view Tint = "_Color";
}
namespace PREFABS_PATHS {
// Stated without ASSETRESOURCES and PREFAB; with both it would read
// "Assets/Resources/Prefabs/UI/BlockPanel.prefab".
inline constexpr std::string_view BLOCK_PANEL = "Prefabs/UI/BlockPanel";
}

namespace ItemID {
inline constexpr int BUILDER = 10108;
inline constexpr int DESIGNER = 10032;
inline constexpr int MECHANIC = 10066;
inline constexpr int CONSTRUCT = 10154;
inline constexpr int ENGINEER = 10071;
inline constexpr int ARCHITECT = 10153;
// The four chips have consecutive numbers, in the order in which DailyBonus::CHIPS lists them.
inline constexpr int CASINO_GREEN_CHIP = 10179;
inline constexpr int CASINO_RED_CHIP = 10180;
inline constexpr int CASINO_BLACK_CHIP = 10181;
inline constexpr int CASINO_GOLD_CHIP = 10182;
// The item, not the building: EntityID::CASINO is 502, and the two cannot stand in for each other.
inline constexpr int CASINO_ID = 15231;
inline constexpr int WATER_ID = 10107;
inline constexpr int STAR_ITEM = 20;
inline constexpr int CUP_ITEM = 21;
inline constexpr int HEART_ITEM = 22;
inline constexpr int COUPON_ID = 10686;
inline constexpr int COLLECT_ID = 100031;
inline constexpr int COLLECT_COST_ID = 100035;
inline constexpr int ADD_STUFF_ID = 100036;
inline constexpr int ADD_STUFF_COST_ID = 100037;
}  // namespace ItemID

namespace PromotionId {
inline constexpr int COME_BACK = 4;
}
namespace ActionAwardId {
inline constexpr int DAILY_BONUS = 43;
}
namespace QuestId {
inline constexpr int UFO_QUEST = 1419;
inline constexpr int DUZID_QUEST_HOLDER = 1448;
inline constexpr int NAGOR = 3219;
inline constexpr int VALLEY = 3416;
inline constexpr int PESKI = 3671;
}  // namespace QuestId

namespace EntityID {
// Some numbers have two names: 205, 3001 and 3011. Two such names cannot both be cases of one
// switch, and a number does not always lead back to a single name.
inline constexpr int LIGHTHOUSE = 3006;
inline constexpr int FORTUNE_WHEEL = 376;
inline constexpr int PORT_ID = 3023;
inline constexpr int COLLEDGE_ID = 80;
inline constexpr int BRIDGE = 3008;
inline constexpr int UNIVERSITY_ID = 258;
// The same entity as MAYOR_HOUSE_LEV04, so both must change together.
inline constexpr int MAYOR_HOUSE_ID = 205;
inline constexpr int WATER_TOWER = 121;
inline constexpr int AIRPORT = 3002;
inline constexpr int CITY_NAME_BOARD = 1042;
inline constexpr int YACHT = 143;
inline constexpr int OLYMPIC_VILLAGE = 242;
inline constexpr int HAWAIIN_RESTAURANT = 212;
inline constexpr int SURF_STATION = 216;
inline constexpr int OSTREL_WORD = 1119;
inline constexpr int ASTROLOGER = 170;
inline constexpr int CASINO = 502;
inline constexpr int SHAR_ID = 188;
inline constexpr int PONY_ID = 1051;
inline constexpr int ANGEL_ID = 2020;
inline constexpr int DEER_ID = 2108;
inline constexpr int CAROUSEL_ID = 166;
inline constexpr int FLOWERS_SHOP = 57;
inline constexpr int NY_SHOP = 237;
inline constexpr int NY2015_HOUSE_02 = 273;
inline constexpr int EIFFEL_TOWER = 114;
inline constexpr int NY2015_HOUSE_01 = 272;
// The levels are 85, 86, 99 and 205, so the next one cannot be found by adding 1.
inline constexpr int MAYOR_HOUSE_LEV01 = 85;
inline constexpr int WATERPARK = 3018;
inline constexpr int AQUA_BIKE = 3011;
inline constexpr int STADIUM_ID = 366;
inline constexpr int GATE_1 = 3057;
inline constexpr int GATE_2 = 3058;
inline constexpr int CONCERT_HALL_ID = 55;
inline constexpr int VOLLEYBALL_COURT_ID = 61;
inline constexpr int WEDDING_PALACE = 78;
inline constexpr int FILM_SET_ID = 214;
// The club and its two upgrades, 54, 82 and 213, are separate entities without a regular step
// between them.
inline constexpr int CLUB_ID = 54;
inline constexpr int CLUB_UPGRADE_ONE_ID = 82;
inline constexpr int CLUB_UPGRADE_TWO_ID = 213;
inline constexpr int TENNIS_COURT_ID = 7;
inline constexpr int LOVE_REALITY_SHOW_ID = 76;
inline constexpr int FARM_ID = 45;
inline constexpr int FRUIT_FARM_ID = 81;
inline constexpr int DAIRY_FARM_ID = 72;
inline constexpr int CANDY_FACTORY_ID = 164;
inline constexpr int CONSTRUCTION_FACTORY_ID = 600;
inline constexpr int TEXTILE_FACTORY_ID = 41;
inline constexpr int ELECTRONICS_PLANT_ID = 42;
inline constexpr int MAYOR_HOUSE_LEV02 = 86;
inline constexpr int MAYOR_HOUSE_LEV03 = 99;
inline constexpr int MAYOR_HOUSE_LEV04 = 205;
inline constexpr int ADMINISTRATION = 303;
inline constexpr int COTTAGE = 1;
inline constexpr int UFO_ID = 3013;
inline constexpr int DUZID_ID = 3014;
inline constexpr int SHIP_ID = 3015;
inline constexpr int ZOMBIE_ID = 3016;
inline constexpr int NESSY_ID = 3017;
inline constexpr int SEA_PORT = 3005;
inline constexpr int STATION_ID = 3001;
inline constexpr int YETI_ID = 3024;
inline constexpr int MAMONT_ID = 3035;
inline constexpr int WINTER_DRAGON_ID = 3045;
inline constexpr int FOREST_SPIRIT_ID = 3027;
inline constexpr int WATER_SPIRIT_ID = 3030;
inline constexpr int AIR_SPIRIT_ID = 3043;
inline constexpr int FIRE_SPIRIT_ID = 3044;
inline constexpr int VALLEY_KEEPER_ID = 3037;
inline constexpr int VALLEY_EAST_TEMPLE = 3040;
inline constexpr int MERMAID_PALACE = 3042;
inline constexpr int FISHING_VILLAGE = 3041;
inline constexpr int MUMMY_ID = 3047;
inline constexpr int GENIE_ID = 3048;
inline constexpr int RESCUE_STATION_ID = 14;
inline constexpr int RESCUE_STATION_ID_2 = 120;
inline constexpr int CAROLINAS_LAB = 485;
// The same number as STATION_ID: a test for one also matches the other.
inline constexpr int TRAIN_DEF = 3001;
inline constexpr int TRAIN_VALLEY = 3039;
inline constexpr int TRAIN_WINTER = 3020;
inline constexpr int ROCKS_DEF = 3021;
inline constexpr int CAR_DEF = 3012;
inline constexpr int CAR_VALLEY = 3038;
inline constexpr int CAR_NAGOR = 3029;
inline constexpr int SKI = 3009;
// The same number as AQUA_BIKE.
inline constexpr int WATER_BIKE = 3011;
inline constexpr int GLASS_SHAR_SANTA = 2109;
inline constexpr int GLASS_SHAR_SNOWMAN = 2657;
}  // namespace EntityID

// Filled by position from three ints, so two swapped numbers would still compile. The members bear
// the names of namespaces, but a name before :: skips data members, so ItemID::WATER_ID keeps its
// meaning.
struct ChipsEntityBonusData {
  int EntityID, ItemID, ActionID;
};

// The casino of the daily bonus.
namespace DailyBonus {
struct Chip {
  int ItemID, Count;
};
inline constexpr int CASINO_MAX = 5;
// The outer braces are for std::array, the next for the array inside it, the inner ones for each
// Chip. The size is written out: a fifth chip does not compile until 4 is raised, while a missing
// one would leave an entry of zeros.
inline constexpr std::array<Chip, 4> CHIPS = {{{ItemID::CASINO_GREEN_CHIP, 1},
                                               {ItemID::CASINO_RED_CHIP, 1},
                                               {ItemID::CASINO_BLACK_CHIP, 1},
                                               {ItemID::CASINO_GOLD_CHIP, 1}}};
// Each row reads entity, item, action: the first ties entity 504 to item 15256 and action 100596.
// As with CHIPS, the size has to grow with the rows.
inline constexpr std::array<ChipsEntityBonusData, 6> CHIPS_ENTITY_BONUS = {{{504, 15256, 100596},
                                                                            {507, 15610, 100597},
                                                                            {515, 15016, 100609},
                                                                            {526, 15234, 100610},
                                                                            {528, 11398, 100611},
                                                                            {532, 11740, 100612}}};
}  // namespace DailyBonus

}  // namespace Ostrel
