#include "core/constants/environment.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/shop/shop_local.h"
#include "scene/game_time.h"

// What older programs wrote, brought up to date.
namespace Vestra {

using namespace platform;

void UserData::OnDeserializedAdditional() {
  ExpandBoardOfOldSave();
  StampMapObjects();
  KeepLemonHistory();
  SeparateStarterPack();
}

// Once a quest enlarged the main board, now the shop does.
void UserData::ExpandBoardOfOldSave() {
  constexpr int enlargingQuest = 1000;
  if (MainBoardForceExpand.Get()) return;
  const bool isLarge = Quest->Completed.Contains(enlargingQuest);
  MainBoardForceExpand.Set(isLarge);
  if (isLarge) Shop->AddPurchaseCount("BoardExpand_0");
}

// Looks that were chosen before they had a time begin now.
void UserData::StampMapObjects() {
  constexpr int lastProgramWithoutTimes = 1036;
  const int program = GlobalVars::VersionNumber();
  if (GameVersion >= program || program > lastProgramWithoutTimes) return;
  for (const auto& [key, area] : MapData->MapSaveDatas) {
    for (const auto& [index, look] : area->ChangeableObjDatas) look->SaveTime = AppUtils::GetGameTime();
  }
}

void UserData::KeepLemonHistory() {
  const int runs = EventDataLocal->PastCompleteCount;
  if (runs > 0 && !EventDataLocal->DetailLocals.contains("Lemon")) {
    EventDataLocal->DetailLocals["Lemon"].PastCompleteCount = runs;
  }
}

// The slots of the starter pack once counted among the others.
void UserData::SeparateStarterPack() {
  if (InventoryAmountStarterPack.Get() != 0 || !Shop->HasBought("StarterPack_0")) return;
  InventoryAmountStarterPack.Set(StarterPackSlots);
  InventoryAmount.Set(InventoryAmount.Get() - StarterPackSlots);
}

}  // namespace Vestra
