#pragma once

#include "platform/object/enum.h"

// What the city's server can be asked, family by family. It knows the names, with the word of their family
// before them: "Entity\BuyEntity".
#define REQUEST_FAMILY(Family, word, ...) \
  ENUM(Family, __VA_ARGS__);              \
  constexpr std::string_view WordOf(Family) { return word; }

namespace Ostrel {

REQUEST_FAMILY(NetworkRequetsSimple, "", Initialize, CheckSocialLink, SaveSettings, SaveNeedItems, UseItem,
               SetClientVar, FlushTimer, GetAward, GetPurchaseHistoryAward, GetAdAward, UpdateTutorialStep,
               BuyExpansion, UnlockExpansionLevel, ChoiceDailyBonus, Cheat, UpdateSocialData, AttachProfile,
               SetCityName, BuyItemAndUse, BuyItems, HireBot, Ping, RateApplication, GetFbFanAward,
               SetNotificationToken, Log, DetachProfile, SetGreetingMessage, ShowAd, SetUserAvatar,
               SetUserName, GetProtectEnergyInfo, GetAwardList, Merge)
REQUEST_FAMILY(NetworkRequestLocation, "", OpenLocation)
REQUEST_FAMILY(NetworkRequestBuilding, "Building", ClickBuilding, StartProduction, BuildBuilding,
               FinishBuilding, UpgradeBuilding, UnlockBuilding, BuyProductionSlot)
REQUEST_FAMILY(NetworkRequestEntity, "Entity", SaveEntity, BuyEntity, SellEntity, DamageEntity)
REQUEST_FAMILY(NetworkRequestCraft, "Craft", CraftItem, CraftAward)
REQUEST_FAMILY(NetworkRequestEvent, "Event", StartEvent, FinishEvent)
REQUEST_FAMILY(NetworkRequestAssistance, "Assistance", AssistFriend, AssistBot, UseAssistance,
               DeclineAssistance, GetAssistance)
REQUEST_FAMILY(NetworkRequestFriend, "Friend", GetFriendInfo, GetFriends, GetRecommendedFriends,
               SendFriendRequest, DeclineFriendRequest, RemoveFriend, GetFriendsShortInfo, GetUserByHash,
               GetUserHash)
REQUEST_FAMILY(NetworkRequestRequest, "Request", SendRequest, ResolveRequest, WakeUpRequest, GetRequests,
               GetWakeUpAward, WakeUp, GetWakeUpState)
REQUEST_FAMILY(NetworkRequestPayment, "Payment", ProcessPayment)
REQUEST_FAMILY(NetworkRequestBank, "Bank", BuyResource)
REQUEST_FAMILY(NetworkRequestBingo, "Bingo", CompleteCard, GetBingo, GiveQuest, SkipQuest, CompleteQuest,
               GiveCard, RemoveQuest, CollectExercise, SpeedUpCard, UnitCostExercise)
REQUEST_FAMILY(NetworkRequestStatistics, "Statistics", LogEvent, MobileSession, VolumeState,
               LogProcessPayment, SuperBucksConfirmation, ClientEvent, QuestCashSpend, BankWindowClick,
               RateApp, ZoneUnlocked)
REQUEST_FAMILY(NetworkRequestPromotion, "Promotion", SetPromotionVar, GetPromotionVar, PromotionState,
               GiveQuest, CompleteQuest, RemoveQuest, SpeedUpQuest, CollectExercise, SkipExercise,
               UnitCostExercise, RestartPromotion, ProlongPromotion, PlaceEntities, GiveStartGifts,
               GetPromotions, GetPaymentSumByTime, BuyLotteryStamps, ExchangeItems, RemoveItemsAtShowed)
REQUEST_FAMILY(NetworkRequestSeaJourneys, "SeaJourneys", GetState, GiveQuest, CompleteQuest, RemoveQuest,
               SpeedUpQuest)
REQUEST_FAMILY(NetworkRequestRegularQuest, "Regular", GiveQuest, CompleteQuest, SkipExercise, CollectExercise,
               FailQuest, UnitCostExercise)
REQUEST_FAMILY(NetworkRequestExpedition, "Expedition", GetState, GetDailyEnergy)
REQUEST_FAMILY(NetworkRequestSkins, "Skins", ChangeForSceneObject, RemoveFlagNew)
REQUEST_FAMILY(NetworkRequestQuest, "Quest", GiveQuest, CompleteQuest, SkipExercise, SkipQuest,
               CollectExercise, FailQuest, SetQuestState, UnitCostExercise)
REQUEST_FAMILY(NetworkRequestFortuneWheel, "LuckyWheel", GetWheel, SpinWheel)
REQUEST_FAMILY(NetworkRequestEncouragement, "Encouragement", GetEncouragements, ResolveEncouragements,
               UseCode)
REQUEST_FAMILY(NetworkRequestPrivacy, "Privacy", Accept)
REQUEST_FAMILY(NetworkRequestChests, "Chests", BuyChest)
REQUEST_FAMILY(NetworkRequestNews, "News", MarkRead, GetAward)
REQUEST_FAMILY(NetworkRequestStickerbook, "Stickerbook", UnlockStickerbook, LearnSticker, AchieveSticker,
               SeeSticker, PasteSticker, FinishStage, FinishCollection)
REQUEST_FAMILY(NetworkRequestLeaderboards, "Leaderboards", GetGroupScores, GetGroupInfo, GetAward)
REQUEST_FAMILY(NetworkRequestScratchCards, "ScratchCards", BuyScratchCard, ScratchSlot, GetCardAwards)

// The name of one call as the server knows it.
class RequestMethod {
 public:
  static constexpr char SPLIT = '\\';

  template <platform::NamedEnum Member>
  RequestMethod(Member member) : serverMethodName(WordOf(member)) {
    if (!serverMethodName.empty()) serverMethodName += SPLIT;
    serverMethodName += platform::NameOf(member);
  }
  explicit RequestMethod(std::string name) : serverMethodName(std::move(name)) {}

  const std::string& ServerMethodName() const { return serverMethodName; }
  const std::string& ToString() const { return serverMethodName; }

 private:
  std::string serverMethodName;
};

}  // namespace Ostrel
