#pragma once

#include <map>
#include <vector>

#include "city/net/requests/wire_values.h"
#include "city/profile/award_controller.h"
#include "city/social/socials.h"
#include "core/constants/city_game.h"
#include "core/results/request_result.h"

namespace Ostrel {

class NetworkController;
class RequestMethod;
enum class DisasterType;
enum class TrackCode;

// One operation for every simple call to the city's server. Each returns at once. The callback hears the
// answer, which it may leave out, and nothing when the server refuses.
class NetworkRequest final : public platform::Counted {
 public:
  using Answered = Vestra::Callback<platform::JsonObject>;
  using Result = platform::Ptr<Vestra::RequestResult<platform::JsonObject>>;

  explicit NetworkRequest(NetworkController& netController);

  // --- The map. What a building yields drops beside it.

  void ClickBuilding(int sceneId, platform::JsonValue bonus, Answered callback = {});
  void DeactivateDisaster(DisasterType disasterType, int disasterId, int sceneId, Answered callback = {});
  void DoStartProduction(int idProduction, int entityId, int sceneId, Answered callback = {});
  void UnlockBuilding(int entityId, Answered callback = {});
  void SaveEntity(const EntityOnMap& entity);
  void StartEvent(int partyId, Answered callback = {});
  void FinishEvent(int partyId, int sceneId, Answered callback = {});
  void HireBotEvent(int eventId);
  void BuyExpansion(int expansion_id, std::string_view currency, bool extra, Answered action = {});
  void UnlockExpansionLevel(int cost_cash, int expansion_id, int unlock_level, Answered action = {});

  // --- Bingo, and what the quests need

  void GetBingo(Answered callback);
  void GetBingoTable(bool speedUp, const platform::JsonObject& table, Answered callback);
  // The quest's id is the number of its place on the card.
  void GetBingoQuest(int quest_id, std::optional<int> speedUpCost, Answered callback);
  void BingoCollectExcercise(int quest_id, int exercise_id, int collect, int total, Answered callback = {});
  void BingoQuestSkip(int questId, int skipCost, std::optional<int> boosterId, Answered callback);
  void BingoQuestComplete(int id, Answered callback);
  void CompleteBingo(Answered callback);
  void BingoDropTableTimer(int cost);
  void SaveNeedItems(const std::vector<platform::Ptr<ItemResource>>& items);

  // --- Friends

  void GetFriendsShortInfo(const std::vector<int>& gameids, Answered callback);
  void GetFriends(const std::vector<std::string>& socialids, Socials networkId, Answered callback);
  void GetFriends(Answered callback);
  void GetRecommendedFriends(Answered callback);
  void RemoveFriend(int playerId);
  void DeclineFriendRequest(int playerId);  // one that was received, or one that was sent
  Result GetFriendsCityData(int friendId);
  void GetRequests(Answered callback);
  Result GetRequests();
  void GetWakeUpState(Answered callback);
  void HelpFriend(int sceneId, int awardId, int friendId, bool isBot, bool friendHelpAward, int entityId,
                  Answered callback = {});
  // By scene id, the keys of the helps.
  void DeclineFriendHelp(const std::map<int, std::vector<std::string>>& sceneIds, Answered callback = {});
  void GetAssistence(Answered callback);

  // --- Accounts of social networks

  void SendSocialData(std::string_view birthday, std::string_view locale, std::string_view thumb_url,
                      std::string_view name, std::string_view sex, std::string_view email,
                      Answered callback = {});
  void CheckSocialLink(Socials social, std::string_view socialId, Answered callback);
  void AttachProfile(Socials social, std::string_view socialId, bool bindRemote,
                     const std::optional<platform::JsonArray>& networks, Answered callback);
  void DetachProfile(Socials social, std::string_view socialId, Answered callback = {});
  void GetFbFanAward(Answered callback);

  // --- Balances, items and awards

  void DoMerge(CheatType cheatType, int count, int itemId = -1);  // a signed change made by the merge game
  void DoCheat(CheatType cheatType, int count, int itemId = -1);
  void BuyItem(int itemId, int count, Answered callback = {});
  void BuyItem(const std::vector<int>& itemIds, Answered callback = {});
  void BuyItem(const std::vector<platform::Ptr<ItemResource>>& itemResources, Answered callback = {});
  void BuyAndUse(int itemId, Answered callback = {});
  // As much of a drink as fits into the pool, for its share of the price.
  void BuyEnergy(int itemId, int points);
  void UseItem(int itemId, Answered callback = {}, const platform::JsonArray& burning = {},  // scene ids
               const platform::JsonObject& bonuses = {});  // percents of rent by scene id
  void UseItem(int itemId, const EntityOnMap& placed, Answered callback = {});
  void BuyResource(AwardType resource, int quantity, Answered callback = {});
  void BuyResourcePack(std::string_view resource, int package_id, Answered callback = {});
  void GetDailyBonusChoose(bool isCash, bool isShowAd, Answered callback);
  void GetDailyBonusChoose(bool isShowAd, Answered callback);
  void GetLastChipAndBuilding(int awardId, Answered callback);  // both or neither
  using ManualDrop = AwardController::ManualDrop;
  void GetAward(int id, std::optional<int> promotionId, bool stop, ShowAwardType showWindow,
                Answered callBack = {}, ManualDrop onManualDrop = {});
  void GetAwardList(const std::vector<int>& ids, std::optional<int> promotionId, bool stop,
                    ShowAwardType showWindow, Answered callBack = {}, ManualDrop onManualDrop = {});
  void GetPurchaseHistoryAward(std::string_view appsFlyerId, Answered callback = {});
  void GetProtectEnergyInfo(Answered callback);

  // --- The player and the session

  void Ping(Answered callback = {});
  void SaveSettigns(bool sound, bool music, int quality, bool superBucksConfirmation);
  void SetVar(std::string_view name, platform::JsonValue val);
  void ClearVar(std::string_view name) { SetVar(name, {}); }
  void FinishTutorial();
  void Track(TrackCode key);
  void Track(MainTrackType key, std::string_view code, int id);
  void SetCityName(std::string_view cityName);
  void SetGreetingMessage(std::string_view greeting);
  void SetPushToken(std::string_view deviceId, Platform platform, std::string_view token);
  void RateApplication(int rateId, Answered callback);
  void SendLog(std::string_view log);
  void SendVolume();

 private:
  enum class When { Batched, Now };
  void DoAction(const RequestMethod& method, const platform::JsonObject& paramsObjs, Answered callback = {},
                When when = When::Batched);
  // The awards of the answer drop at the building before the callback hears of it.
  Answered GivingAwardsAt(int sceneId, Answered callback);
  Result Pending(const RequestMethod& method, const platform::JsonObject& paramsObjs, When when);
  void TakeHelpAwards(const platform::JsonObject& answer, int sceneId, bool friendHelpAward);

  platform::Ref<NetworkController> netController;
};

NetworkRequest& CityServer();  // the one of the running game

}  // namespace Ostrel
