/*
 * Holds the shared vocabulary of the merge game: numbered enumerations, tests that sort boards,
 * board sizes and flight times, and the texts by which scene objects are found. An enumerator
 * without a number of its own takes the one after its predecessor, so its place in the list is its
 * value, and inserting or removing one in the middle shifts those behind it. Nothing here changes
 * at run time, and the inline constants have one definition for the units that include them.
 */
#pragma once

#include <string_view>

#include "platform/object/enum.h"

// What all features of the merge game share. Saves, content and servers know the numbers.
namespace Vestra {

// The plain boards run from None = 0 to Fortress = 6, and the jumps to 101 and 1001 leave room. A
// new board right after Fortress becomes 7 and shifts nothing, but it also needs a case in
// IsEventBoard, which otherwise raises for it.
ENUM(MergeBoardIdent, None, Main, LemonTree, FlowerGarden, CityMan, Season, Fortress, Test = 101,
     Editor1 = 1001);
ENUM(Currencies, None, Coin, Diamond, XP, Energy, EventCoin, LobbyEventPoint, SeasonXP);
// Zero is a real event here, Halloween_0, so a zeroed value does not mean "no event"; Default =
// 999 stands apart from the counted ones.
ENUM(LobbyEvent, Halloween_0, Christmas_0, Spring_0, Easter_0, Summer_0, Anniversary1st, Default = 999);
// Counts from 1, and not in step with MergeBoardIdent: CityMan is 2 here but 4 there, Fortress 3
// here but 6 there. Convert by name, since a cast between the two picks another board.
ENUM(LocalEvent, Lemon = 1, CityMan, Fortress);
// Runs from Exist = 0 to Warehouse = 13; a new way to spawn belongs after Warehouse, where it gets
// 14.
ENUM(ItemSpawnType, Exist, Merge, Inventory, Coord, Stack, Bubble, UndoSale, Consumed, Unhidden, Unlock,
     SelfLevelUp, FlowerFactory, Replace, Warehouse);
ENUM(ChestState, NotOpen, Opening, Opened);
ENUM(ScreenState, Lobby, MissionGame);
// The levels rise from None = 0 to Crown = 7, so a level put between two others would renumber the
// higher ones.
ENUM(VIPType, None, Silver, Gold, Platinum, Diamond, Supreme, Elite, Crown);
ENUM(ItemVisibility, Visible, HiddenWithVisibleInside);
ENUM(AtlasType, AtlasMissionGame, AtlasShop, AtlasProfile, AtlasEventCustomer, AtlasSceneGame, AtlasLobby,
     AtlasPeriodicalPass, AtlasGuildUI, AtlasUI);
ENUM(AreaType, NearHorizontalAndVertical, Near1x1, Near3x3);
// Starts at 101, so Effect_DestroyMergeItem is 102 and zero is no prefab.
ENUM(PrefabType, Effect_MergeAble = 101, Effect_DestroyMergeItem);
ENUM(RewardType, Currency, MissionGameItem, LobbyItem, huoli_wuqiong);
// The number 3 is left out: EventPass is 2 and JustEvent 4. Code that counts through the values
// must allow for the gap.
ENUM(LobbyEventType, None, EventPoint, EventPass, JustEvent = 4);
ENUM(LobbyEventEarnType, None, FromMissionGame, QuestComplete, ShopPurchase, FriendsPresent, FlowerBoardQuest,
     FlowerFactoryQuest, LemonEventCustomer, CityManQuest, PlantingFlowers, FortressQuest);
ENUM(BookTagType, None, Common, Activity, Other);
ENUM(GuideHandType, Shop_ExpandBoard, MainPlate_InventroyButton, StorePopup_BuyExpandButton);

namespace SceneName {
// The text differs from the constant's name, so a scene is to be looked up by the constant's
// value.
inline constexpr std::string_view GameScene = "GameSceneInStoryGame";
inline constexpr std::string_view StartScene = "StartSceneInStoryGame";
}  // namespace SceneName

namespace EnumAssistant {
// Raises for a number that is no board.
bool IsEventBoard(MergeBoardIdent value);
// This test and those below it only compare, so a number that is no board gives false here, while
// IsEventBoard raises for it. Being constexpr, they can also be used in constant expressions.
constexpr bool IsMainBoard(MergeBoardIdent value) { return value == MergeBoardIdent::Main; }
constexpr bool IsLemonTree(MergeBoardIdent value) { return value == MergeBoardIdent::LemonTree; }
constexpr bool IsFlowerGarden(MergeBoardIdent value) { return value == MergeBoardIdent::FlowerGarden; }
constexpr bool IsCityMan(MergeBoardIdent value) { return value == MergeBoardIdent::CityMan; }
constexpr bool IsSeason(MergeBoardIdent value) { return value == MergeBoardIdent::Season; }
constexpr bool IsFortress(MergeBoardIdent value) { return value == MergeBoardIdent::Fortress; }
}  // namespace EnumAssistant

// Measures of the boards and of the ways that items fly.
namespace Define {
// The row counts below differ by board, but there is one column count: 7 columns by 8 rows make 56
// cells, and the expanded 9 rows make 63.
inline constexpr int BoardCol = 7;
inline constexpr int BoardRow = 8;
inline constexpr int BoardRowExpand = 9;
inline constexpr int BoardEventRow = 7;
inline constexpr int BoardFlowerGardenRow = 7;
inline constexpr int BoardSeasonRow = 8;
inline constexpr int BoardCityRow = 8;
inline constexpr int BoardFortressRow = 8;
// One row more than BoardEventRow, which takes an event board from 49 to 56 cells.
inline constexpr int BoardEventRowExpand = 8;
// Equals the largest of the row counts above, BoardRowExpand. It is a number of its own and not
// derived, so it must be raised by hand if a board grows past 9 rows.
inline constexpr int BoardRowMax = 9;
inline constexpr int FlowerGardenInventoryCow = 4;
inline constexpr int FlowerGardenInventoryRow = 6;
inline constexpr int FlowerGardenInventoryItemViewMax = 10;
inline constexpr int BoardExpandShowLevel = 3;
inline constexpr float ItemMoveSpeed = 500;  // the rest in seconds
inline constexpr float ItemMoveDuration = 0.4f;
inline constexpr float ItemJumpMoveDuration = 0.6f;
// The bounds enclose both other jump durations, 0.6 and 0.95; keep minimum below maximum when
// tuning any of them.
inline constexpr float ItemJumpMoveDurationMin = 0.56875f;
inline constexpr float ItemJumpMoveDurationMax = 1.25f;
inline constexpr float ItemJumpMoveDurationSecond = 0.95f;
// Items are square: laid edge to edge, 7 columns take 980 in width and 9 rows 1260 in height.
inline constexpr float ItemWidth = 140;
inline constexpr float ItemHeight = 140;
inline constexpr int BagDefaultAmount = 5;
inline constexpr int FirstQuestId = 1000;
inline constexpr int ADRewardMul = 2;
inline constexpr std::string_view Platform = "android";
}  // namespace Define

// Names under which the container knows objects of the scene.
namespace ZenId {
// These are plain pointers, so == between two of them compares addresses and not letters; wrap one
// in a string_view to compare the text.
inline constexpr const char* MissionGame = "MissionGame";
inline constexpr const char* Board = "Board";
inline constexpr const char* Facade = "Facade";
inline constexpr const char* BoardEffectParent = "BoardEffectParent";
inline constexpr const char* MergeItemParent = "MergeItemParent";
inline constexpr const char* MergeItemMoveParent = "MergeItemMoveParent";
inline constexpr const char* TestRunnerEditMode = "TestRunnerEditMode";
inline constexpr const char* StackButton = "StackButton";
// Unlike its neighbours, this constant has a text that differs from its name by a prefix; the text
// is what counts in a lookup.
inline constexpr const char* WarehouseButton = "RectTransformWarehouseButton";
inline constexpr const char* ShopButton = "ShopButton";
inline constexpr const char* MergeShopButton = "MergeShopButton";
inline constexpr const char* RectTransformLevel = "RectTransformLevel";
inline constexpr const char* RectTransformGold = "RectTransformGold";
inline constexpr const char* RectTransformJewel = "RectTransformJewel";
inline constexpr const char* RectTransformEnergy = "RectTransformEnergy";
inline constexpr const char* RectTransformMainBoardButton = "RectTransformMainBoardButton";
inline constexpr const char* RectTransformEventBoardButton = "RectTransformEventBoardButton";
inline constexpr const char* RectTransformFlowerBoardButton = "RectTransformFlowerBoardButton";
inline constexpr const char* RectTransformLobbyHUDButton = "RectTransformLobbyHUDButton";
inline constexpr const char* RectTransformGetEffectParent = "RectTransformGetEffectParent";
inline constexpr const char* RectTransformOpenChest = "RectTransformOpenChest";
inline constexpr const char* RectTransformSpeedChest = "RectTransformSpeedChest";
inline constexpr const char* RectTransformQuestButton = "RectTransformQuestButton";
inline constexpr const char* RectTransformQuestButtonMissionGame = "RectTransformQuestButtonMissionGame";
inline constexpr const char* RectTransformInventoryButton = "RectTransformInventoryButton";
inline constexpr const char* RectTransformQuestRewardCompleteButton =
    "RectTransformQuestRewardCompleteButton";
inline constexpr const char* TopUI = "TopUI";
inline constexpr const char* RectTransformSettingButton = "RectTransformSettingButton";
inline constexpr const char* RectTransformMailboxButton = "RectTransformMailboxButton";
inline constexpr const char* RectTransformEventBoardButtonMissionGame =
    "RectTransformEventBoardButtonMissionGame";
inline constexpr const char* RectTransformEventCoinMissionGame = "RectTransformEventCoinMissionGame";
inline constexpr const char* RectTransformFriendsButton = "RectTransformFriendsButton";
inline constexpr const char* FriendsSlider = "FriendsSlider";
inline constexpr const char* FriendsMailBox = "FriendsMailBox";
inline constexpr const char* RectTransformFlowerQuestButtonMissionGame =
    "RectTransformFlowerQuestButtonMissionGame";
inline constexpr const char* RectTransformHalloweenPoint = "RectTransformHalloweenPoint";
inline constexpr const char* RectTransformCityManEventBoardButton = "RectTransformCityManEventBoardButton";
inline constexpr const char* RectTransformFortressEventBoardButton = "RectTransformFortressEventBoardButton";
inline constexpr const char* RectTransformSeasonXPMissionGame = "RectTransformSeasonXPMissionGame";
inline constexpr const char* RectTransformFlowerBoosterLobby = "RectTransformFlowerBoosterLobby";
inline constexpr const char* UICanvasViewPopup = "UICanvasViewPopup";
inline constexpr const char* RectTransformLobbyHUDButtonLeft = "RectTransformLobbyHUDButtonLeft";
inline constexpr const char* RectTransformLobbyHUDButtonRight = "RectTransformLobbyHUDButtonRight";
inline constexpr const char* RectTransformFlowerBoardQuestPeriodicalPassPoint =
    "RectTransformFlowerBoardQuestPeriodicalPassPoint";
inline constexpr const char* ShowAppearEffectSummerMansion = "ShowAppearEffectSummerMansion";
inline constexpr const char* RectTransformBookButton = "RectTransformBookButton";
inline constexpr const char* RectTransformMainQuestButtonMissionGame =
    "RectTransformMainQuestButtonMissionGame";
inline constexpr const char* RectTransformBookButtonMissionGame = "RectTransformBookButtonMissionGame";
inline constexpr const char* RectTransformLemonTreeTaskButton = "RectTransformLemonTreeTaskButton";
inline constexpr const char* RectTransformCityBuildingTips = "RectTransformCityBuildingTips";
}  // namespace ZenId

}  // namespace Vestra
