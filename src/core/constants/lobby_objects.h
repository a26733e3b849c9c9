#pragma once

#include "platform/object/enum.h"

namespace Vestra {

// clang-format off

// The objects of the lobby map that can change, one group of numbers for each area.
ENUM(ChangeableType,
     Flowers_0 = 0, Flowers_1, Flowers_2, Flowers_3, Flowers_4, Flowers_5, Flowers_6, Flowers_7, Flowers_8,
     Flowers_9, Flowers_10,
     DecoMansion_Base = 11, DecoMansion_Stairs, DecoMansion_Road, DecoMansion_Pond, DecoMansion_Trees,
     DecoMansion_Statue, DecoMansion_BushDoor, DecoMansion_Bridge, DecoMansion_BirdgeDeco, DecoMansion_Gazebo,
     DecoMansion_Bench, DecoMansion_GazeboFlowers, DecoMansion_Parasol, DecoMansion_PoolBase,
     DecoMansion_PoolDeco, DecoMansion_Lantern, DecoMansion_PoolFlowers, DecoMansion_FrontTrees,
     DecoMansion_FrontPumpkins, DecoMansion_Fence, DecoMansion_Table, DecoMansion_TableFlowers,
     DecoMansion_Lamps, DecoMansion_LeftFlowers, DecoMansion_TotalFlowers, DecoMansion_Roof,
     DecoMansion_Mansion, DecoMansion_RoofDeco, DecoMansion_MrPumpkin, DecoMansion_Witch,
     DecoMansion_TotalFlowersDeco, DecoMansion_RoofDeco2, DecoMansion_MansionDeco, DecoMansion_ParasolDeco,
     DecoMansion_RoofDeco3,
     DecoFrontGate_Main = 100, DecoFrontGate_Road, DecoFrontGate_Wall, DecoFrontGate_CustomDefault,
     DecoFrontGate_CustomDeco, DecoFrontGate_CustomDeco1, DecoFrontGate_CustomDeco2,
     DecoFrontGate_CustomDeco3, DecoFrontGate_CustomDeco4, DecoFrontGate_CustomDeco5,
     DecoFrontGate_CustomDeco6, DecoFrontGate_CustomDeco7, DecoFrontGate_CustomDeco8,
     DecoCentralRoad_Base = 200, DecoCentralRoad_Road,
     DecoFountain_Gate = 300, DecoFountain_OuterFlowers, DecoFountain_OuterFlowersDeco, DecoFountain_Fountain,
     DecoFountain_FountainDeco, DecoFountain_FountainDeco2, DecoFountain_Bush, DecoFountain_Flowers1,
     DecoFountain_Flowers2, DecoFountain_Bench, DecoFountain_Trees, DecoFountain_TreesDeco,
     DecoPool_Lamps = 400, DecoPool_Gate, DecoPool_Bush, DecoPool_OuterFlowers, DecoPool_OuterFlowersDeco,
     DecoPool_Flowers, DecoPool_Tree, DecoPool_Tile, DecoPool_Pool, DecoPool_PoolDeco, DecoPool_PoolTile,
     DecoPool_Parasol, DecoPool_ParasolDeco, DecoPool_TileDeco,
     DecoTerrarium_Outside = 500, DecoTerrarium_OutsideDeco, DecoTerrarium_Pond, DecoTerrarium_Flowers,
     DecoTerrarium_Statue, DecoTerrarium_Trees, DecoTerrarium_TreesDeco, DecoTerrarium_Stairs,
     DecoTerrarium_OutsideDeco2, DecoTerrarium_PondDeco, DecoTerrarium_FlowersDeco,
     DecoFlowerGardenEvent_Base = 600, DecoFlowerGardenEvent_Stairs, DecoFlowerGardenEvent_FlowerPot,
     DecoFlowerGardenEvent_Gate, DecoFlowerGardenEvent_GateDeco, DecoFlowerGardenEvent_FlowerStand,
     DecoFlowerGardenEvent_Wall, DecoFlowerGardenEvent_Flowers, DecoFlowerGardenEvent_FlowersDeco,
     DecoFlowerGardenEvent_BaseDeco, DecoFlowerGardenEvent_BaseDeco2,
     DecoFlowerGardenCustom_SmallFountain = 700, DecoFlowerGardenCustom_SideTree, DecoFlowerGardenCustom_Dais,
     DecoFlowerGardenCustom_DaisDeco, DecoFlowerGardenCustom_Base, DecoFlowerGardenCustom_Tile,
     DecoFlowerGardenCustom_Fence, DecoFlowerGardenCustom_FenceDeco, DecoFlowerGardenCustom_Trees,
     DecoFlowerGardenCustom_Gazebo, DecoFlowerGardenCustom_Bench, DecoFlowerGardenCustom_FrozenPond,
     DecoFlowerGardenCustom_HeartFlower, DecoFlowerGardenCustom_FlowerBase,
     DecoFlowerGardenCustom_ParasolBench, DecoFlowerGardenCustom_FishFountainBase,
     DecoFlowerGardenCustom_FishFountain, DecoFlowerGardenCustom_FishFountainDeco,
     DecoFlowerGardenCustom_Plants, DecoFlowerGardenCustom_Flowers, DecoFlowerGardenCustom_CenterDeco,
     DecoFlowerGardenCustom_CenterTree, DecoFlowerGardenCustom_GazeboDeco, DecoFlowerGardenCustom_FlowerFence,
     DecoFlowerGardenCustom_HeartFlowerDeco,
     BotanicalGarden_Flowers_0 = 800, BotanicalGarden_Flowers_1, BotanicalGarden_Flowers_2,
     BotanicalGarden_Flowers_3, BotanicalGarden_Flowers_4, BotanicalGarden_Flowers_5,
     BotanicalGarden_Flowers_6, BotanicalGarden_Plant_0);

// clang-format on

}  // namespace Vestra
