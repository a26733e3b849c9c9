#pragma once

#include <string>

// Change the merge game's orders and its save without any checks.
namespace Vestra::StoryCheats {

// --- Orders. With isNew only those of the newest area count.
void Test_LoadNextQuest(bool isNew);
void Test_RollbackQuest(bool isNew);
void Test_PassAllQuset(int quest, bool include);  // all that lead to it, the farthest first
void Test_OpenQuestForce(int id);
void Test_CompleteQuestForce(int id);
void ForceClearQuestByAreaGroup(std::string_view areaKey);
std::string Test_GetTotalQuest();  // all that follow from the first one

// --- The save
void Test_SetAllFakeUnFriends();
void Test_EnergyBoosterPurchaseCnt();
void Test_AddRewardAdsShownCount();
void Test_Restore(std::string productId);
void Test_StackItem();  // an empty seed bag

}  // namespace Vestra::StoryCheats
