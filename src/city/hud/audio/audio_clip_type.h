#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// The kinds of sounds. Audio/sound_data knows them by these names.
ENUM(AudioClipType, None = -1, BuidStep, BuildingMenuOpen, BuildingMenuClose, BuildingRotate, BuildingSetup,
     BuildingToWarehouse, BuildingLoad, SpendSuperbucks, LootXP, LootMoney, LootItem, LootEnergy,
     NewLevelOpen, NewLevelClose, PopupAwards, QuestComplete, ShopOpen, ShopClose, ShopItemOpen,
     ShopItemClose, ShopItemSwitch, ShopTransition, WindowOpen, WindowClose, Demolishing, SpendMoney,
     ClickTree, PopUpHelpOpen, PopUpHelpClose, PopUpSmallOpen, PopUpSmallClose, QuestNew, QuestListOpen,
     QuestListClose, QuestListSwitchQuest, SettingsCheck, SettingsUncheck, TextErase, TextType, GenericClick,
     GenericClickUnavailable, GenericClickBack, GenericTabSwitch, GenericAwardLoot, GenericResourceLoot,
     BuildingFinished, BuildingSpeedUpOpen, BuildingLongTapBar, RoadSetup, SpendEnergy, LootLoveHeart,
     LootPopularity, ClubPartyStart, LoveShowStart, GodzillaFootstep, GodzillaRoar, LochnessRoar, UfoIdleLoop,
     UfoMove, BankOpen, CandyFactoryOpen, ClubOpen, DiaryFarmOpen, ElectronicsPlantOpen,
     FactoryConstructionOpen, FactoryTextileOpen, FloristOpen, FruitFarmOpen, MetroOpen, PortOpen,
     StadiumOpen, TennisPlaygroundOpen, CollegeOpen, ConcertHallOpen, FilmSetOpen, LoveShowOpen,
     SwimmingPoolOpen, UniversityOpen, VolleyballCourtOpen, WaterParkOpen, WeddingPalaceOpen,
     BuildingFromWarehouse, EditModeEnter, EditModeExit, DecorationSetup, Traveling, TapGrass, TapRocks,
     TapSnow, TapWater, TapSand, TapBush, TapFlowerbed, Airport, JetSkiLoop, Seaport, SkiElevator,
     BingoChoose, BingoBallAppear, BingoBallDisappear, UseButton, BuildingTap, AwardButtonClick, PageTurnLeft,
     PageTurnRight, StickerbookButton, StickerbookCollectionAward, StickerbookPaste, StickerbookAward);

}  // namespace Ostrel
