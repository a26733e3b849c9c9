/*
 * Numbers the buttons of two screens and gives them the labels that events carry, such as the
 * CATEGORY of a click in the Missiongame.
 */
#pragma once

#include "platform/object/enum.h"

// The buttons whose clicks are counted, with their labels. Saves know the names.
namespace Vestra::AnalyticsController {

// Counting runs on from 1, so Zoom_In is 16, while ETC stands apart at 99. A new button fits
// between these two; placed earlier, it would shift the numbers of those after it.
ENUM(LobbyHUDButtonCategory, Level = 1, Energy, Coin, Jewel, Option, Missiongame, Quest,
     Effect_On XML("Effect On"), Effect_Off XML("Effect Off"), BGM_On XML("BGM On"), BGM_Off XML("BGM Off"),
     Push, Question, Find, Zoom_Out XML("Zoom Out"), Zoom_In XML("Zoom In"), ETC = 99);

// The label of ETC equals the fallback that the button events pass to LabelOf, so the two must
// change together.
ENUM(MissiongameButtonCategory, Inventory XML("Missiongame - Inventory") = 1, Shop XML("Missiongame - Shop"),
     Coin XML("Missiongame - Coin"), Jewel XML("Missiongame - Jewel"), Level XML("Missiongame - Level"),
     Energy XML("Missiongame - Energy"), Quest XML("Missiongame - Quest"), Exit XML("Missiongame - Exit"),
     Information XML("Missiongame - Information"), JewelCollection XML("Missiongame - Jewel Collection"),
     CoinCollection XML("Missiongame - Coin Collection"),
     PopupInformation XML("Missiongame - Popup Information"), Sell XML("Missiongame - Sell"),
     AlertPopupYes XML("Missiongame - Alert Popup-Yes"), AlertPopupNo XML("Missiongame - Alert Popup-No"),
     FlowerInventory XML("Missiongame - FlowerInventory"), Dump XML("Missiongame - Dump"),
     FlowerQuest XML("Missiongame - FlowerQuest"), Bingo XML("Missiongame - Bingo"),
     ETC XML("Missiongame - ETCButton") = 99);

}  // namespace Vestra::AnalyticsController
