#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "core/reactive/obscured_property.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Ostrel {
enum class AwardType;
}

namespace Vestra {

class AppEventDataLocal;
class DialogueDataLocal;
class EnergyBuffLocal;
class EventDataLocal;
class FlowerBoardQuestLocal;
class FlowerGardenLocal;
class FriendsDataLocal;
class GuideLocal;
class GuildLocal;
class LobbyEventLocal;
class LobbyObjectDataLocal;
class MailDataLocal;
class MapDataLocal;
class MergeBoardLocal;
class MergeItemLocal;
class NotificaltionLocal;
class PeriodicalEventLocal;
class PiggyBankDataLocal;
class PostProcessDataLocal;
class ProductBuffLocal;
class ProfileDataLocal;
class PurchaseDataLocal;
class PurchaseGroupDataLocal;
class QuestLocal;
class QuestPassRateDataLocal;
class RewardHistoryLocal;
class SeasonPassLocal;
class SettingsLocal;
class ShopLocal;
class TimeSkipRewardAdLocal;
class TollwickDataLocal;
class VisitsLocal;

// The whole save of the merge game. Its managers change it in place; whoever works with one record includes
// the header of that record.
class UserData final : public platform::Counted {
 public:
  static void Describe(platform::Description<UserData>);
  UserData();

  // The highest version that this program reads. A newer program wrote what is above it.
  static constexpr int CompatibleDataVersion = 25;
  static constexpr int StarterPackSlots = 5;  // that the pack adds to the bag

  int AdditionalItemReward = 0;  // the last row of the additional rewards that was reached
  int GameVersion = 0;           // of the program that wrote the save
  int DataVersion = 0;
  ObscuredIntReactiveProperty Level;  // both are the city's own
  ObscuredIntReactiveProperty Exp;
  std::optional<std::string> UDID;  // the account of the city to which the save belongs
  platform::Property<platform::DateTime> LastEnergyChargeTime;
  platform::ReactiveList<platform::Ptr<MergeItemLocal>> Inventory;  // the bag
  ObscuredIntReactiveProperty InventoryAmount{Define::BagDefaultAmount};
  ObscuredIntReactiveProperty InventoryAmountStarterPack;
  ObscuredIntReactiveProperty InventoryAmountPeriodicalEvent;
  Record<QuestLocal> Quest;
  platform::ReactiveList<int> MergeQuestCompleted;
  Record<ShopLocal> Shop;
  Record<GuideLocal> Tutorial;
  platform::DateTime DateTimeSave;
  Record<GuildLocal> Guild;
  Record<SettingsLocal> Settings;
  Record<NotificaltionLocal> Notification;
  Record<MapDataLocal> MapData;
  ObscuredIntReactiveProperty LastStep{-1};  // of the guide
  Record<AppEventDataLocal> AppEventData;
  ObscuredIntReactiveProperty InduceRating{-1};  // -1: the player has not rated yet
  Record<MailDataLocal> MailDataLocal;
  Record<EventDataLocal> EventDataLocal;
  platform::Property<platform::DateTime> EnergyBoosterEndTime;
  ObscuredIntReactiveProperty EventCoin;
  platform::Property<std::optional<int>>
      MainBoardForceExpand;  // 1: the board is large without being bought so
  Record<FriendsDataLocal> FriendsData;
  Record<ProfileDataLocal> ProfileData;
  platform::ReactiveMap<std::string, platform::DateTime> FirstViewTime;  // of views and offers
  Record<DialogueDataLocal> DialogueData;
  Record<PurchaseDataLocal> PurchaseData;
  Record<LobbyObjectDataLocal> LobbyObjectData;
  Record<RewardHistoryLocal> RewardHistory;
  Record<PiggyBankDataLocal> PiggyBankData;
  Record<PurchaseGroupDataLocal> PurchaseGroupDataLocal;
  Record<PostProcessDataLocal> PostProcessDataLocal;
  platform::ReactiveMap<int, std::string> QuestCharactorLocal;  // who stands beside a quest
  Record<TollwickDataLocal> TollwickData;
  platform::OrderedMap<ItemType, int> CollectionItems;  // states of the collection book
  std::vector<ItemCategory> CollectionCategories;
  platform::OrderedMap<ItemType, int> ChangeableItems;
  int FirstInstallVersion = 0;
  int IsFirstPlay = 0;  // 1 once the first play was counted
  platform::DateTime FirstAccessDate;
  Record<QuestPassRateDataLocal> QuestPassRateDataLocal;
  platform::ReactiveMap<MergeBoardIdent, Record<MergeBoardLocal>> DictBoardLocals;
  std::vector<ItemType> ItemSold;
  Record<FlowerGardenLocal> FlowerGardenLocal;
  Record<FlowerBoardQuestLocal> FlowerBoardQuestLocal;
  Record<TimeSkipRewardAdLocal> TimeSkipRewardAdLocal;
  Record<LobbyEventLocal> LobbyEventLocal;
  Record<SeasonPassLocal> SeasonPass;
  Record<PeriodicalEventLocal> PeriodicalEventLocal;
  Record<EnergyBuffLocal> EnergyBuff;
  Record<ProductBuffLocal> ProductBuff;
  std::string RegAppVersion;
  int HelpshiftCount = 0;                              // conversations with the customer support
  platform::ReactiveList<std::string> DeepLinkReward;  // that were claimed
  Record<VisitsLocal> Visits;

  // --- The live save. It stays until another one takes its place.
  static inline platform::Ref<UserData> Instance;
  void Init();
  static platform::Task<> WaitUntilInstance();

  // --- The currencies are the city's, and its server hears of every change. Nobody checks the balance here.
  int GetGold() const;
  int GetJewel() const;
  int GetEnergy() const;
  void AddGold(int delta);
  void AddJewel(int delta);
  void AddEnergy(int delta);
  void AddExp(int delta);

  int GetConnectedDays() const;  // whole days since the save was first used

  // --- What older programs left, and what was bought but is not in the save
  void OnDeserializedAdditional();
  void StartRestorePurchase();
  platform::Task<> Restore(std::string productID, platform::DateTime utc);

 private:
  void OnSerializing();
  void OnDeserialized();
  void RepairBoards();
  void ShareLevel();
  void OnCurrencyCountChanged(Ostrel::AwardType currencyType, int count, int diff);

  void ExpandBoardOfOldSave();
  void StampMapObjects();
  void KeepLemonHistory();
  void SeparateStarterPack();
  platform::Task<> RestorePurchases();
  platform::Task<> CompletePurchaseOnce(std::string shopKey);
};

UserData& TheSave();

}  // namespace Vestra
