/*
 * Describes the merge game's save, mends it after reading and ties it to the city, whose purse,
 * level and settings it shares. Reading ends in OnDeserialized, which fills gaps and rebuilds
 * boards; this also happens to saves that are read just to be compared, so it must do without a
 * city. Init then makes one save the live one, takes over its language, listens to the city's
 * currencies and publishes that the save is there. Getters read the city's counts, while the Add
 * methods go through the purse in RewardHistory.
 */
#include "savedata/document/user_data.h"

#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/time/steady_clock.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "merge/economy/energy_buff_local.h"
#include "merge/economy/invalidate.h"
#include "platform/content/terms.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/visits_local.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/periodical_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/quest_pass_rate_data_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/player/notification_local.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/player/save_repairs.h"
#include "savedata/player/settings_local.h"
#include "savedata/player/tollwick_data_local.h"
#include "savedata/shop/piggy_bank_data_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/shop/time_skip_reward_ad_local.h"
#include "savedata/social/friends_data_local.h"
#include "savedata/social/guild_local.h"
#include "savedata/social/mail_data_local.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;
using Ostrel::AwardType;

// A field's name is its key in the saved text, and PlayersDeeds picks its records by these names
// as well. A renamed member would no longer be found in older saves, unless Named keeps the former
// key.
DESCRIBE(UserData) {
  FIELDS(AdditionalItemReward, GameVersion, DataVersion, Level, Exp, UDID, LastEnergyChargeTime, Inventory);
  FIELDS(InventoryAmount, InventoryAmountStarterPack, InventoryAmountPeriodicalEvent, Quest,
         MergeQuestCompleted);
  FIELDS(Shop, Tutorial, DateTimeSave, Guild, Settings, Notification, MapData, LastStep, AppEventData,
         InduceRating);
  FIELDS(MailDataLocal, EventDataLocal, EnergyBoosterEndTime, EventCoin, MainBoardForceExpand, FriendsData);
  FIELDS(ProfileData, FirstViewTime, DialogueData, PurchaseData, LobbyObjectData, RewardHistory,
         PiggyBankData);
  FIELDS(PurchaseGroupDataLocal, PostProcessDataLocal, QuestCharactorLocal, TollwickData, CollectionItems);
  FIELDS(CollectionCategories, ChangeableItems, FirstInstallVersion, IsFirstPlay, FirstAccessDate);
  FIELDS(QuestPassRateDataLocal, DictBoardLocals, ItemSold, FlowerGardenLocal, FlowerBoardQuestLocal);
  FIELDS(TimeSkipRewardAdLocal, LobbyEventLocal, SeasonPass, PeriodicalEventLocal, EnergyBuff, ProductBuff);
  FIELDS(RegAppVersion);
  FIELD(HelpshiftCount).Named("HSC");
  FIELD(DeepLinkReward).Named("DLR");
  FIELDS(Visits);
  BEFORE_WRITING(OnSerializing);
  AFTER_READING(OnDeserialized);
}

UserData::UserData() = default;

void UserData::OnSerializing() {
  // Of two copies the later one counts, also when the device's clock has gone back in between.
  const DateTime now = DateTime::Now();
  // A save dated 12:00 that is written at 11:00 gets 12:00 and TimeSpan(1), so it still counts as
  // later than its former copy.
  DateTimeSave = now >= DateTimeSave ? now : DateTimeSave + TimeSpan(1);
  DataVersion = CompatibleDataVersion;
  GameVersion = GlobalVars::VersionNumber();
}

void UserData::OnDeserialized() {
  DropEmpty(Inventory);
  RepairBoards();
  // Zero or empty means that the save did not tell. GameVersion has to be filled before it is
  // compared below: where both versions were missing they become equal, and IsFirstPlay stays 0.
  if (GameVersion == 0) GameVersion = GlobalVars::VersionNumber();
  if (DataVersion == 0) DataVersion = CompatibleDataVersion;
  if (DateTimeSave == DateTime()) DateTimeSave = DateTime::Now();
  if (FirstInstallVersion == 0) FirstInstallVersion = GlobalVars::VersionNumber();
  // The device's clock may have been ahead at the first start.
  const DateTime now = AppUtils::GetGameTime();
  // A first date in the future is pulled back only if the present time is itself believable. With
  // a clock set far back, a right date would otherwise be lost.
  if (FirstAccessDate == DateTime() || (FirstAccessDate > now && now >= FirstTrueTime()))
    FirstAccessDate = now;
  // GameVersion is still that of the program which wrote the save. The first load after an update
  // therefore sees no difference; one after the next write does.
  if (FirstInstallVersion != GameVersion && IsFirstPlay == 0) IsFirstPlay = 1;
  if (RegAppVersion.empty()) RegAppVersion = GlobalVars::Version();
  ShareLevel();
}

// A board without cells is as good as none: whoever needs it lays it out anew.
void UserData::RepairBoards() {
  // Gathered here and removed after the loop, as removing a board would disturb the walk over the
  // map.
  std::vector<MergeBoardIdent> broken;
  for (const auto& [ident, board] : DictBoardLocals) {
    if (!board->BoardItems.empty()) continue;
    // Its cells begin anew; what waits on its stack is still the player's.
    const auto fresh = ident == MergeBoardIdent::Main ? MergeBoardLocal::DefaultBoard()
                                                      : MergeBoardLocal::CreateBoard(ident);
    if (!fresh) {
      broken.push_back(ident);
      continue;
    }
    // The key under which the board lies is the one that counts, whatever the record itself said.
    board->BoardIdent = ident;
    board->BoardItems = fresh->BoardItems;
  }
  for (const MergeBoardIdent ident : broken) DictBoardLocals.Remove(ident);
  // Main is the one board that has to be there, so it is made even where the save had none.
  if (DictBoardLocals.Contains(MergeBoardIdent::Main)) return;
  const auto board = MergeBoardLocal::DefaultBoard();
  DictBoardLocals.Set(board->BoardIdent, Record(board));
}

// Empty until the city knows its player: saves are also read just to be compared.
static Ref<Ostrel::ProfileController> CityPlayer() {
  // Both are asked for, since the callers use the CurrencyManager without a further look.
  const auto player = Ostrel::ProfileController::Instance;
  return player && player->CurrencyManager ? player : nullptr;
}

void UserData::ShareLevel() {
  int& rewarded = RewardHistory->RewardedLevel;
  if (rewarded == 0) rewarded = Level.Get();  // an older program gave them as it wrote the level
  const auto city = CityPlayer();
  if (!city) return;
  // Runs before Level is replaced, or the saved level would be gone. With a saved level of 12,
  // nothing in RewardedLevel and a city at 15, rewarded becomes 12; the city's 15 would count only
  // if the save had no level either.
  if (rewarded == 0) rewarded = city->Level->Value.Get();
  Level = city->Level->Value.Share();
  Exp = city->Level->Exp.Share();
}

namespace {

struct LiveSave final : Counted {
  Ptr<UserData> data;
};

// Scenes come and go; code without a scene asks for the save too.
void KeepLive(UserData& data) {
  // One LiveSave is kept with the program, and each Init puts its own data there in place of the
  // former.
  static Ref<LiveSave> live;
  if (!live) {
    const auto made = New<LiveSave>();
    KeepWith(Program(), made);
    live = made;
  }
  live->data = data;
}

// Whichever game's settings have changed it. Without the merge game nobody writes the save.
void KeepLanguage(UserData& data) {
  data.Settings->SelectedLanguage = Terms::Language();
  if (UserProfileSaveController::Instance) StoreEverywhere();
}

}  // namespace

void UserData::Init() {
  Instance = *this;
  KeepLive(*this);
  if (!Settings->SelectedLanguage.empty()) Terms::SetLanguage(Settings->SelectedLanguage);
  Ostrel::Localization::SyncMergeLanguage();
  // Added after the saved language has been set and synced, so that taking it over does not write
  // the save again.
  Terms::LanguageChanged().Add(this, [this] { KeepLanguage(*this); });
  PurchaseData->CalcVip();
  if (const auto city = CityPlayer()) {
    city->CurrencyManager->OnCurrencyCountChanged.Add(this, &UserData::OnCurrencyCountChanged);
    Settings->ShareWith(*city->ClientSettings);
  }
  // Comes last: who waits for it finds Instance set and the city already connected.
  Publish(UserDataInitialized());
}

Task<> UserData::WaitUntilInstance() {
  // Returns at once when there is a save, as the message is not published again for those who come
  // late.
  if (!Instance) co_await NextOf(Receive<UserDataInitialized>());
}

int UserData::GetConnectedDays() const {
  return static_cast<int>(AppUtils::GetFlooredDiffDays(FirstAccessDate));
}

namespace {

// Without a city the count is 0, which then does not mean an empty purse.
int CityCount(AwardType type) {
  const auto city = CityPlayer();
  return city ? city->CurrencyManager->GetCurrencyCount(type) : 0;
}

}  // namespace

int UserData::GetGold() const { return CityCount(AwardType::money); }
int UserData::GetJewel() const { return CityCount(AwardType::cash); }
int UserData::GetEnergy() const { return CityCount(AwardType::energy); }

// What he buys lies in this save, and the city's purse has paid for it: that he does so is a deed.
void UserData::AddGold(int delta) {
  // Only spending is a deed: -50 notes one, 50 does not, and 0 leaves the purse alone.
  if (delta < 0) Visits->NoteDeed();
  if (delta != 0) RewardHistory->Purse->Change(AwardType::money, delta);
}
void UserData::AddJewel(int delta) {
  if (delta < 0) Visits->NoteDeed();
  if (delta != 0) RewardHistory->Purse->Change(AwardType::cash, delta);
}
void UserData::AddEnergy(int delta) {
  // Energy that is spent notes no deed here, unlike gold and jewels.
  if (delta != 0) RewardHistory->Purse->Change(AwardType::energy, delta);
}
void UserData::AddExp(int delta) { RewardHistory->Purse->Change(AwardType::experience, delta); }

// Turns the city's currency into the merge game's own target. The amounts are not passed on, and
// other currencies are ignored.
void UserData::OnCurrencyCountChanged(AwardType currencyType, int, int) {
  switch (currencyType) {
    case AwardType::money:
      return Invalidate::Publish(Invalidate::TargetType::Gold);
    case AwardType::experience:
      return Invalidate::Publish(Invalidate::TargetType::Exp);
    case AwardType::cash:
      return Invalidate::Publish(Invalidate::TargetType::Jewel);
    case AwardType::energy:
      return Invalidate::Publish(Invalidate::TargetType::Energy);
    default:
      return;
  }
}

// Needs a live save; code that may run before Init awaits WaitUntilInstance first.
UserData& TheSave() { return *UserData::Instance; }

}  // namespace Vestra
