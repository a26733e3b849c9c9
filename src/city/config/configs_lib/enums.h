/*
 * Lists the values that the tables share, each with its C++ name and, where that differs, its text
 * in the XML. The values are numbered from 0 in the order written, so order is part of the format
 * wherever numbers are stored. In AwardType, for instance, cash is 3; a value put in before it
 * would make a stored 3 mean the newcomer. Add new values where no existing number moves. Changing
 * a C++ name is harmless only where XML gives the text separately.
 */
#pragma once

#include "platform/object/enum.h"

// The enumerations that several configuration tables share. Content knows the XML names; saves and the server
// know the numbers.
namespace Ostrel {

// What an amount is an amount of: the kinds of prices, awards and needs.
ENUM(AwardType, money, material, experience, cash, energy, recharge, item, levelup, needItem, friendEnergy,
     chest, skin, collection_score, expedition_energy, expedition_recharge, protectEnergy, unknown);

// No XML texts here, so the C++ names are also the names in the content, and renaming one would
// break its files.
ENUM(BuildingViewType, none, usual, tall, mixed);
// render2d is 0 and also the default of an entity.
ENUM(RenderType, render2d, render3d);
// Capitals in the C++ names make the XML texts necessary. Hogvard shows that the two can differ by
// more than that: its text is "hogvard_decor".
ENUM(DecorType, None XML("none"), Decor XML("decor"), Road XML("road"), Hogvard XML("hogvard_decor"),
     Obstacle XML("obstacle"), Building XML("building"));
// NEW is in capitals because the word in small letters is a C++ keyword. It is 0 here and the
// default page of an entity.
ENUM(ShopPage, NEW, houses, entertainment, productions, business, administrative, decor, wonders, mapobjects,
     zoo);
// NEW is the last value here, number 3, and not 0 as in ShopPage, so numbers of the two can't be
// exchanged.
ENUM(ShopView, none, external, hidden, NEW);
// The value end has number 11, equal to the count of tags before it. A tag added in front of it
// moves it to 12.
ENUM(DecorTag, roadfence, trees, flowers, city, statues, misc, spring, summer, autumn, winter, obstacle, end);
// Unknown sits in the middle, as number 11, and its text is "simple_click", so neither a zero nor
// the text "unknown" leads to it. Craft is "craftable" in the text.
ENUM(BuildingType, None XML("none"), Club XML("club"), Simple XML("simple"), Factory XML("factory"),
     Business XML("business"), Craft XML("craftable"), SpecialEvent XML("special_event"),
     NewResidence XML("new_residence"), Yacht XML("yacht"), Mart8 XML("mart8"),
     BoatStation XML("boat_station"), Unknown XML("simple_click"), FortuneWheel XML("fortune_wheel"),
     Administration XML("administration"), PostOffice XML("post_office"), Warehouse XML("warehouse"),
     Transport XML("transport"), Cargoport XML("cargoport"), Orderboard XML("orderboard"),
     SeaOrderBoard XML("sea_order_board"));

// A zero means SimpleItem, which is also the default in DbItem; Unknown is the last value, number
// 8.
ENUM(ItemType, SimpleItem XML("simple_item"), BonusItem XML("bonus_item"), ExteriorItem XML("exterior_item"),
     CollectionItem XML("collection_item"), Blueprint XML("blueprint"), NeedToLearn XML("need_to_learn"),
     NeedToCraftItem XML("need_to_craft_item"), Booster XML("booster"), Unknown XML("unknown"));
// The texts mix styles: SeaOrderBoard is "seaOrderBoard" here but "sea_order_board" in
// BuildingType, so don't copy texts between the two. Zero is Ask, while None is 5.
ENUM(ItemSource, Ask XML("ask"), Craft XML("craft"), Drop XML("drop"), Buy XML("buy"), Other XML("other"),
     None XML("none"), Earn XML("earn"), Colledge XML("colledge"), University XML("univercity"),
     Ticket XML("ticket"), BingoShop XML("bingoShop"), BingoShopOffer XML("bingoShopOffer"),
     Orderboard XML("orderboard"), SeaOrderBoard XML("seaOrderBoard"), PromotionCraft XML("promotionCraft"),
     Unknown XML("unknown"), FriendDrop XML("friendDrop"), ExpeditionDrop XML("expeditionDrop"));
// Unknown comes first here, so a zero means no known boost, unlike in ItemType.
ENUM(BoostItemType, Unknown XML("unknown"), SkipQuest XML("skip_quest"));
// With a single value there is none that means "no group"; DbItem keeps it in an optional for that
// reason.
ENUM(ItemGroupType, Goods XML("goods"));

// Unknown is written "test" in the content, and None has a text of its own, so the two stay
// distinct after reading.
ENUM(QuestEventType, Unknown XML("test"), None XML("none"), BuildingUnlock XML("building_unlock"),
     Special XML("special"), Built XML("built"), TutorialEnd XML("tutorialEnd"), HaveEntity XML("haveEntity"),
     OpenLocation XML("open_location"), SocialWindowFirstOpen XML("socialWindowFirstOpen"),
     Promotion XML("promotion"));
// Default is 0, so a zeroed value selects the ordinary window.
ENUM(QuestCompleteWindowType, Default XML("default"), FullScreenAward XML("full_screen_award"));
// end is 0 and start is 1, the reverse of what their meaning suggests; don't rely on their order
// in comparisons.
ENUM(UpgradeType, end, start);

// What the player has to do for a quest.
ENUM(ExerciseType, Unknown XML(""), HaveBuilding XML("have_building"), BuildBuilding XML("build_building"),
     BuildBuildingProduction XML("build_building_production"), HaveColliseum XML("have_colliseum"),
     HavePyramid XML("have_pyramid"), HaveSpas XML("have_spas"), CollectGoods XML("collect_goods"),
     EarnGoods XML("earn_goods"), MakeProduction XML("make_production"), FillShop XML("fill_shop"),
     UpgradeBuilding XML("upgrade_building"), CollectFromBuilding XML("collect_from_building"),
     HaveEntity XML("have_entity"), HaveDecoration XML("have_decoration"),
     BuildDecoration XML("build_decoration"), HaveExpansion XML("have_expansion"),
     VisitFriends XML("visit_friends"), RotateEntity XML("rotate_entity"), MoveEntity XML("move_entity"),
     ClearJunk XML("clear_junk_mob"), CollectFromHouse XML("collect_from_house"),
     StartProduction XML("start_production"), HaveParty XML("have_party"), LaunchParty XML("launch_party"),
     FullScreen XML("full_screen"), CollectMoney XML("collect_money"), EarnMoney XML("earn_money"),
     SwitchZoom XML("switch_zoom"), MakePopulation XML("make_population"), HelpFriends XML("help_friends"),
     HavePartyStar XML("have_party_star"), CompleteQuest XML("complete_quest"),
     CompleteOrder XML("complete_order"), CompleteQuestInLocation XML("complete_quest_in_location"),
     CraftStart XML("craft_start"), LaunchSnowfall XML("launch_snowfall"),
     FireExtinguish XML("fire_extinguish"), HaveBuildingStep XML("have_building_step"),
     CollectItems XML("collect_items"), FindItems XML("find_items"),
     CollectFlower_OBSOLETE XML("collect_flower"), OlympicCollectItems XML("olympic_collect_items"),
     CollectSpecialist XML("collect_specialist"), FindTickets XML("find_tickets"),
     StudyStudent XML("study_student"), SwitchMusic XML("switch_music"),
     CollectWending XML("collect_wending"), Deprecated XML("deprecated"), AddFriend XML("add_friend"),
     OpenLocation XML("open_location"), MakeOrder XML("make_order"), StartContract XML("start_contract"),
     FinishContract XML("finish_contract"), RemoveSpecificObstacle XML("remove_specific_obstacle"),
     OpenExpeditionZone XML("open_expedition_zone"), LevelReached XML("level_reached"),
     EnergyMaxReached XML("energy_max_reached"), ItemLimitReached XML("item_limit_reached"),
     QuestReady XML("quest_ready"), QuestShowed XML("quest_showed"),
     CharacterAnimation XML("character_animation"),
     ExpeditionLocationOpened XML("expedition_location_opened"),
     ObstaclePathAwailable XML("obstacle_path_awailable"), HaveMoney XML("have_money"),
     MergeQuest XML("merge_quest"));

}  // namespace Ostrel
