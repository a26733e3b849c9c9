#pragma once

#include "platform/object/enum.h"

namespace Vestra {

// The steps of the guide, in the numbers that saves and content use.
ENUM(TutorialStep, Merge_1_GardenToolBox01 = 1, Merge_1_GardenToolBox02, Merge_1_GardenToolBox03,
     Merge_1_GardenGloves01, Merge_1_GardenGloves02, Merge_2_GardenTool01, Merge_2_GardenTool02,
     Merge_3_GardenTool01, Merge_3_GardenTool02, Merge_3_GardenTool03, OpenChest, ProductItem1, ProductItem2,
     ProductItem3, Quest1000, Quest1020, Quest1030, Quest1040, QuestClear1000, QuestClear1020, QuestClear1030,
     QuestClear1040, StackItemBlueChest01, LevelUp, UnlockShopSale, UnlockShopInven,
     FlowerGarden_FirstMissionGame, FlowerGarden_FactoryFirstQuestReady, FlowerGarden_FactoryFirstWork,
     FlowerGarden_SpawnMaxFlower, FlowerGarden_FirstInventory, OpenBrownChest, ShopPurchase, UnlockBook,
     MainQuestButtonClick, ProductLemonTreeItem1, ProductLemonTreeItem2, Merge_4_Lemon01, LemonTreeQuest1000,
     SelectGardenToolBox1, Quest1150, ShowCityBuildingTips);

}  // namespace Vestra
