#include "city/net/requests/network_request.h"

#include <algorithm>

#include "city/economy/client_settings.h"
#include "city/net/network_controller.h"
#include "city/profile/awards/full_screen_awards.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "telemetry/logger.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using NetworkRequests::AwardsOf;
using NetworkRequests::ForPromotion;
using NetworkRequests::With;

namespace {

using Simple = NetworkRequetsSimple;
using Building = NetworkRequestBuilding;
using Event = NetworkRequestEvent;
using Bingo = NetworkRequestBingo;
using Friends = NetworkRequestFriend;
using GameRequest = NetworkRequestRequest;
using Assistance = NetworkRequestAssistance;
using Bank = NetworkRequestBank;
using Statistics = NetworkRequestStatistics;

// Empty when the list has none.
template <class Test>
Ptr<Resource> TakeOut(Resources& awards, Test test) {
  const auto found = std::ranges::find_if(awards, test);
  if (found == awards.end()) return {};
  const Ptr<Resource> award = *found;
  awards.erase(found);
  return award;
}

void ShowLarge(Ptr<Resource> award, OnFullScreenAwardCompleteHandler onComplete = {}) {
  AwardController::Instance->FullScreenAwardController->AddAward(
      New<FullScreenResourceAward>(std::move(award), std::move(onComplete)));
}

bool IsCoupon(const Ptr<Resource>& award) {
  const auto* item = dynamic_cast<const ItemResource*>(award.Get());
  return item && item->ItemId == ItemID::COUPON_ID;
}

}  // namespace

NetworkRequest::NetworkRequest(NetworkController& netController) : netController(netController) {}

void NetworkRequest::DoAction(const RequestMethod& method, const JsonObject& paramsObjs, Answered callback,
                              When when) {
  netController->SendRequest(NetworkRequests::Ask(method, paramsObjs, callback), true, when == When::Now);
}

NetworkRequest::Result NetworkRequest::Pending(const RequestMethod& method, const JsonObject& paramsObjs,
                                               When when) {
  const auto result = New<Vestra::RequestResult<JsonObject>>();
  DoAction(method, paramsObjs, {result, [result](const JsonObject& answer) { result->OnResult(answer); }},
           when);
  return result;
}

NetworkRequest::Answered NetworkRequest::GivingAwardsAt(int sceneId, Answered callback) {
  return {this, [=](const JsonObject& answer) {
            GiveBuildingAwards(AwardsOf(answer), sceneId, false);
            callback(answer);
          }};
}

// --- The map

void NetworkRequest::ClickBuilding(int sceneId, JsonValue bonus, Answered callback) {
  DoAction(Building::ClickBuilding, {{"sceneId", sceneId}, {"bonus", bonus}},
           GivingAwardsAt(sceneId, callback));
}

void NetworkRequest::DeactivateDisaster(DisasterType disasterType, int disasterId, int sceneId,
                                        Answered callback) {
  const auto disaster = JsonArray::Of(static_cast<int>(disasterType), disasterId);
  DoAction(Building::ClickBuilding, {{"sceneId", sceneId}, {"disaster", disaster}},
           GivingAwardsAt(sceneId, callback));
}

void NetworkRequest::DoStartProduction(int idProduction, int entityId, int sceneId, Answered callback) {
  DoAction(Building::StartProduction,
           {{"productionId", idProduction}, {"entityId", entityId}, {"buildingSceneId", sceneId}}, callback);
}

void NetworkRequest::UnlockBuilding(int entityId, Answered callback) {
  DoAction(Building::UnlockBuilding, {{"id", entityId}}, callback);
}

void NetworkRequest::SaveEntity(const EntityOnMap& entity) {
  DoAction(NetworkRequestEntity::SaveEntity, {{"x", entity.x},
                                              {"y", entity.y},
                                              {"stored", entity.Stored},
                                              {"dir", Consts::GetDirection(entity.Facing)},
                                              {"entityId", entity.EntityId},
                                              {"location", entity.Location},
                                              {"sceneId", entity.SceneId}});
}

void NetworkRequest::StartEvent(int partyId, Answered callback) {
  DoAction(Event::StartEvent, {{"partyId", partyId}, {"paymentType", 0}}, callback);
}

void NetworkRequest::FinishEvent(int partyId, int sceneId, Answered callback) {
  DoAction(Event::FinishEvent, {{"partyId", partyId}}, GivingAwardsAt(sceneId, callback));
}

void NetworkRequest::HireBotEvent(int eventId) {
  DoAction(Simple::HireBot, {{"eventId", eventId}, {"type", "event"}},
           {this, [](const JsonObject& answer) { Logger::Log("hireBot = " + answer.ToJson()); }});
}

void NetworkRequest::BuyExpansion(int expansion_id, std::string_view currency, bool extra, Answered action) {
  DoAction(Simple::BuyExpansion, {{"expansion_id", expansion_id}, {"extra", extra}, {"currency", currency}},
           action, When::Now);
}

void NetworkRequest::UnlockExpansionLevel(int cost_cash, int expansion_id, int unlock_level,
                                          Answered action) {
  DoAction(Simple::UnlockExpansionLevel,
           {{"cost_cash", cost_cash}, {"expansion_id", expansion_id}, {"unlock_level", unlock_level}}, action,
           When::Now);
}

// --- Bingo

void NetworkRequest::GetBingo(Answered callback) { DoAction(Bingo::GetBingo, {}, callback, When::Now); }

void NetworkRequest::GetBingoTable(bool speedUp, const JsonObject& table, Answered callback) {
  DoAction(Bingo::GiveCard, {{"speed_up", speedUp}, {"card", table}}, callback);
}

void NetworkRequest::GetBingoQuest(int quest_id, std::optional<int> speedUpCost, Answered callback) {
  DoAction(Bingo::GiveQuest,
           With({{"quest_id", quest_id}, {"speed_up", speedUpCost.has_value()}}, "cash", speedUpCost),
           callback);
}

void NetworkRequest::BingoCollectExcercise(int quest_id, int exercise_id, int collect, int total,
                                           Answered callback) {
  DoAction(Bingo::CollectExercise,
           {{"quest_id", quest_id}, {"exercise_id", exercise_id}, {"collect", collect}, {"total", total}},
           callback);
}

void NetworkRequest::BingoQuestSkip(int questId, int skipCost, std::optional<int> boosterId,
                                    Answered callback) {
  DoAction(Bingo::SkipQuest,
           With({{"quest_id", questId}, {"skip_cash", skipCost}}, "skip_booster_id", boosterId), callback,
           When::Now);
}

void NetworkRequest::BingoQuestComplete(int id, Answered callback) {
  DoAction(Bingo::CompleteQuest, {{"quest_id", id}}, callback, When::Now);
}

void NetworkRequest::CompleteBingo(Answered callback) { DoAction(Bingo::CompleteCard, {}, callback); }
void NetworkRequest::BingoDropTableTimer(int cost) { DoAction(Bingo::SpeedUpCard, {{"cash", cost}}); }

void NetworkRequest::SaveNeedItems(const std::vector<Ptr<ItemResource>>& items) {
  const JsonObject counts;
  for (const Ptr<ItemResource>& item : items) counts.Add(std::to_string(item->ItemId), item->Count());
  DoAction(Simple::SaveNeedItems, {{"items", counts}});
}

// --- Friends

void NetworkRequest::GetFriendsShortInfo(const std::vector<int>& gameids, Answered callback) {
  DoAction(Friends::GetFriendsShortInfo, {{"friends", JsonArray::From(gameids)}}, callback, When::Now);
}

void NetworkRequest::GetFriends(const std::vector<std::string>& socialids, Socials networkId,
                                Answered callback) {
  DoAction(Friends::GetFriends,
           {{"friends", JsonArray::From(socialids)}, {"network_id", static_cast<int>(networkId)}}, callback,
           When::Now);
}

void NetworkRequest::GetFriends(Answered callback) { DoAction(Friends::GetFriends, {}, callback); }
void NetworkRequest::GetRecommendedFriends(Answered callback) {
  DoAction(Friends::GetRecommendedFriends, {}, callback);
}
void NetworkRequest::RemoveFriend(int playerId) {
  DoAction(Friends::RemoveFriend, {{"game_friend_id", playerId}});
}
void NetworkRequest::DeclineFriendRequest(int playerId) {
  DoAction(Friends::DeclineFriendRequest, {{"game_friend_id", playerId}});
}
NetworkRequest::Result NetworkRequest::GetFriendsCityData(int friendId) {
  return Pending(Friends::GetFriendInfo, {{"game_friend_id", friendId}}, When::Now);
}

void NetworkRequest::GetRequests(Answered callback) { DoAction(GameRequest::GetRequests, {}, callback); }
NetworkRequest::Result NetworkRequest::GetRequests() {
  return Pending(GameRequest::GetRequests, {}, When::Batched);
}
void NetworkRequest::GetWakeUpState(Answered callback) {
  DoAction(GameRequest::GetWakeUpState, {}, callback);
}

void NetworkRequest::HelpFriend(int sceneId, int awardId, int friendId, bool isBot, bool friendHelpAward,
                                int entityId, Answered callback) {
  DoAction(
      isBot ? Assistance::AssistBot : Assistance::AssistFriend,
      {{"sceneId", sceneId}, {"awardId", awardId}, {"game_friend_id", friendId}, {"entity_id", entityId}},
      {this, [=, this](const JsonObject& answer) {
         TakeHelpAwards(answer, sceneId, friendHelpAward);
         callback(answer);
       }});
}

// A coupon and one energy are shown large, the rest drops at the friend's building.
void NetworkRequest::TakeHelpAwards(const JsonObject& answer, int sceneId, bool friendHelpAward) {
  Resources awards = AwardsOf(answer);
  if (const auto coupon = TakeOut(awards, IsCoupon)) ShowLarge(coupon);
  const auto isEnergy = [](const Ptr<Resource>& award) { return award->Type == AwardType::energy; };
  if (const auto energy = friendHelpAward ? TakeOut(awards, isEnergy) : nullptr) {
    if (energy->Count() > 1) awards.push_back(New<Resource>(AwardType::energy, energy->Count() - 1));
    ShowLarge(New<Resource>(AwardType::energy, 1),
              {this, [](bool interrupted) {
                 if (!interrupted) FriendProfileController::Instance->TryStartNextFriendTutorial();
               }});
  }
  GiveBuildingAwards(awards, sceneId, true);
}

void NetworkRequest::DeclineFriendHelp(const std::map<int, std::vector<std::string>>& sceneIds,
                                       Answered callback) {
  const JsonObject scenes;
  for (const auto& [sceneId, keys] : sceneIds) scenes.Add(std::to_string(sceneId), JsonArray::From(keys));
  DoAction(Assistance::DeclineAssistance, {{"scenes", scenes}}, callback);
}

void NetworkRequest::GetAssistence(Answered callback) { DoAction(Assistance::GetAssistance, {}, callback); }

// --- Accounts of social networks

void NetworkRequest::SendSocialData(std::string_view birthday, std::string_view locale,
                                    std::string_view thumb_url, std::string_view name, std::string_view sex,
                                    std::string_view email, Answered callback) {
  DoAction(Simple::UpdateSocialData,
           {{"birthday", birthday},
            {"locale", locale},
            {"thumb_url", thumb_url},
            {"first_name", name},
            {"sex", sex},
            {"email", email}},
           callback, When::Now);
}

void NetworkRequest::CheckSocialLink(Socials social, std::string_view socialId, Answered callback) {
  DoAction(Simple::CheckSocialLink, {{"networkId", static_cast<int>(social)}, {"socialId", socialId}},
           callback);
}

void NetworkRequest::AttachProfile(Socials social, std::string_view socialId, bool bindRemote,
                                   const std::optional<JsonArray>& networks, Answered callback) {
  DoAction(Simple::AttachProfile,
           {{"bindRemote", bindRemote},
            {"networkId", static_cast<int>(social)},
            {"socialId", socialId},
            {"networks", networks}},
           callback);
}

void NetworkRequest::DetachProfile(Socials social, std::string_view socialId, Answered callback) {
  DoAction(Simple::DetachProfile, {{"networkId", static_cast<int>(social)}, {"socialId", socialId}},
           callback);
}

void NetworkRequest::GetFbFanAward(Answered callback) {
  DoAction(Simple::GetFbFanAward, {}, callback, When::Now);
}

// --- Balances, items and awards

namespace {

JsonObject ChangeOf(CheatType type, int count, int itemId) {
  const auto id = type == CheatType::item ? std::optional(itemId) : std::nullopt;
  return With({{"type", NameOf(type)}, {"count", count}}, "itemId", id);
}

}  // namespace

void NetworkRequest::DoMerge(CheatType cheatType, int count, int itemId) {
  DoAction(Simple::Merge, ChangeOf(cheatType, count, itemId));
}
void NetworkRequest::DoCheat(CheatType cheatType, int count, int itemId) {
  DoAction(Simple::Cheat, ChangeOf(cheatType, count, itemId));
}

void NetworkRequest::BuyItem(int itemId, int count, Answered callback) {
  BuyItem(std::vector<int>(static_cast<std::size_t>(std::max(0, count)), itemId), callback);
}
void NetworkRequest::BuyItem(const std::vector<Ptr<ItemResource>>& itemResources, Answered callback) {
  std::vector<int> ids;
  for (const auto& item : itemResources)
    ids.insert(ids.end(), static_cast<std::size_t>(std::max(0, item->Count())), item->ItemId);
  BuyItem(ids, callback);
}
void NetworkRequest::BuyItem(const std::vector<int>& itemIds, Answered callback) {
  DoAction(Simple::BuyItems, {{"itemIds", JsonArray::From(itemIds)}}, callback, When::Now);
}

void NetworkRequest::BuyAndUse(int itemId, Answered callback) {
  DoAction(Simple::BuyItemAndUse, {{"itemId", itemId}}, callback, When::Now);
}

void NetworkRequest::BuyEnergy(int itemId, int points) {
  DoAction(Simple::BuyItemAndUse, {{"itemId", itemId}, {"count", points}}, {}, When::Now);
}

void NetworkRequest::UseItem(int itemId, Answered callback, const JsonArray& burning,
                             const JsonObject& bonuses) {
  const JsonObject question{{"itemId", itemId}};
  if (!burning.IsEmpty()) question.Set("burning", burning);
  if (!bonuses.IsEmpty()) question.Set("bonuses", bonuses);
  DoAction(Simple::UseItem, question, callback, When::Now);
}

void NetworkRequest::UseItem(int itemId, const EntityOnMap& placed, Answered callback) {
  DoAction(Simple::UseItem,
           {{"x", placed.x},
            {"y", placed.y},
            {"itemId", itemId},
            {"sceneId", placed.SceneId},
            {"entityId", placed.EntityId},
            {"location", placed.Location},
            {"dir", Consts::GetDirection(placed.Facing)}},
           callback, When::Now);
}

void NetworkRequest::BuyResource(AwardType resource, int quantity, Answered callback) {
  DoAction(Bank::BuyResource, {{"resource", NameOf(resource)}, {"quantity", quantity}}, callback);
}
void NetworkRequest::BuyResourcePack(std::string_view resource, int package_id, Answered callback) {
  DoAction(Bank::BuyResource, {{"resource", resource}, {"package_id", package_id}}, callback);
}

void NetworkRequest::GetDailyBonusChoose(bool isCash, bool isShowAd, Answered callback) {
  DoAction(Simple::ChoiceDailyBonus, {{"type", isCash ? "cash" : "item"}, {"show_ad", isShowAd}}, callback,
           When::Now);
}
void NetworkRequest::GetDailyBonusChoose(bool isShowAd, Answered callback) {
  DoAction(Simple::ChoiceDailyBonus, {{"show_ad", isShowAd}}, callback, When::Now);
}

void NetworkRequest::GetLastChipAndBuilding(int awardId, Answered callback) {
  DoAction(Simple::ChoiceDailyBonus, {{"type", "item"}, {"show_ad", false}});
  GetAward(awardId, {}, false, ShowAwardType::hand, callback);
  netController->SendCurrentBatch();
}

void NetworkRequest::GetAward(int id, std::optional<int> promotionId, bool stop, ShowAwardType showWindow,
                              Answered callBack, ManualDrop onManualDrop) {
  DoAction(Simple::GetAward, ForPromotion({{"award_id", id}}, promotionId, stop),
           {this, [=](const JsonObject& answer) {
              AwardController::GiveAwards(AwardsOf(answer), showWindow, onManualDrop);
              callBack(answer);
            }});
}

void NetworkRequest::GetAwardList(const std::vector<int>& ids, std::optional<int> promotionId, bool stop,
                                  ShowAwardType showWindow, Answered callBack, ManualDrop onManualDrop) {
  DoAction(Simple::GetAwardList, ForPromotion({{"award_ids", JsonArray::From(ids)}}, promotionId, stop),
           {this, [=](const JsonObject& answer) {
              AwardController::GiveAwards(Resource::DeserializeAwardListsFromJsonObj(answer), showWindow,
                                          onManualDrop);
              callBack(answer);
            }});
}

void NetworkRequest::GetPurchaseHistoryAward(std::string_view appsFlyerId, Answered callback) {
  DoAction(Simple::GetPurchaseHistoryAward, {{"appsflyer_id", appsFlyerId}}, callback);
}
void NetworkRequest::GetProtectEnergyInfo(Answered callback) {
  DoAction(Simple::GetProtectEnergyInfo, {}, callback, When::Now);
}

// --- The player and the session

void NetworkRequest::Ping(Answered callback) { DoAction(Simple::Ping, {}, callback); }

void NetworkRequest::SaveSettigns(bool sound, bool music, int quality, bool superBucksConfirmation) {
  DoAction(
      Simple::SaveSettings,
      {{"sound", sound}, {"music", music}, {"quality", quality}, {"payConfirm", superBucksConfirmation}});
}

void NetworkRequest::SetVar(std::string_view name, JsonValue val) {
  DoAction(Simple::SetClientVar, {{"name", name}, {"value", val}});
}

void NetworkRequest::FinishTutorial() {
  constexpr int passed = 999;
  Track(static_cast<TrackCode>(passed));
}
void NetworkRequest::Track(TrackCode key) {
  DoAction(Simple::UpdateTutorialStep, {{"step", static_cast<int>(key)}}, {}, When::Now);
}
void NetworkRequest::Track(MainTrackType key, std::string_view code, int id) {
  DoAction(Statistics::LogEvent, {{"type", NameOf(key)}, {"source", code}, {"event", id}});
}

void NetworkRequest::SetCityName(std::string_view cityName) {
  DoAction(Simple::SetCityName, {{"name", cityName}});
}
void NetworkRequest::SetGreetingMessage(std::string_view greeting) {
  DoAction(Simple::SetGreetingMessage, {{"message", greeting}});
}
void NetworkRequest::SetPushToken(std::string_view deviceId, Platform platform, std::string_view token) {
  DoAction(Simple::SetNotificationToken,
           {{"deviceId", deviceId}, {"platform", static_cast<int>(platform)}, {"token", token}});
}
void NetworkRequest::RateApplication(int rateId, Answered callback) {
  DoAction(Simple::RateApplication, {{"rate", rateId}}, callback, When::Now);
}
void NetworkRequest::SendLog(std::string_view log) { DoAction(Simple::Log, {{"message", log}}); }

void NetworkRequest::SendVolume() {
  constexpr float systemVolume = 0;  // this device does not tell
  const ClientSettings& settings = TheClientSettings();
  DoAction(Statistics::VolumeState,
           {{"volume", systemVolume}, {"sound", settings.Sound()}, {"music", settings.Music()}});
}

}  // namespace Ostrel
