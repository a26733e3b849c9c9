#include <climits>

#include "city/tutorials/testing.h"
#include "journeys/kit/garden.h"
#include "journeys/player.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/static_tables.h"

// What is stored before a journey's first start.
namespace Journeys {

using namespace platform;
using namespace Vestra;

namespace {

constexpr int longAgo = 20000101;

void FinishGuide(GuideLocal& guide) {
  for (const auto& step : NamesOf<TutorialStep>().Entries()) {
    guide.GetStep(static_cast<TutorialStep>(step.value)).Set(true);
  }
  guide.FixedGardenToolbox.Clear();
}

// As if all of them had come and gone.
void PassUpOffers(UserData& save) {
  const DateTime past = DateTime::Now().AddDays(-30), never = DateTime::Now().AddDays(3650);
  for (const GDEShop_AdvancedData& offer : GDEDataManager::GetAllItems<GDEShop_AdvancedData>()) {
    save.Shop->SetAdvancedExpiredDate(offer.ShopKey, past, 0);
    save.Shop->ShopAdvancedOpen[offer.ShopKey]->AppearedCount = offer.MaxAppearCount;
  }
  save.Shop->SetEndTime("StarterPack_0", past);
  save.Shop->IsFirstOpenExpandBoard = true;
  for (const char* view : {"ExpandBoardPopup", "BoosterPack", "MysteryIslandPurchase"})
    save.FirstViewTime.Set(view, never);
}

void CompleteOrders(QuestLocal& orders, int last) {
  constexpr int letterToIsland = 0;  // comes late, whatever its number
  std::set<std::string> paid, unpaid;
  for (const GDEQuestData& order : GDEDataManager::GetAllItems<GDEQuestData>()) {
    if (!order.CompleteAreaKey.empty()) (order.Id > last ? unpaid : paid).insert(order.AreaGroupKey);
    if (order.Id > last || order.Id == letterToIsland) continue;
    orders.Completed.Add(order.Id);
    for (const int next : order.CompleteOpenQuest) {
      const bool mustWait = std::ranges::any_of(QuestData::GetData(next)->NeedCompleteQuestToOpen,
                                                [last](int needed) { return needed > last; });
      if (next > last && !mustWait && !orders.Opened.Contains(next)) orders.Opened.Add(next);
    }
  }
  std::erase_if(paid, [&](const std::string& area) { return unpaid.contains(area); });
  orders.PaidAreas = std::move(paid);
}

// The content has this in place of what ships with the game.
template <class Change>
void Replace(std::optional<GivenContent>& given, const std::string& path, Change change) {
  const JsonObject shipped = JsonObject::Parse(ReadContent(path).value());
  change(shipped);
  given.emplace(path, shipped.ToJson());
}

void FillCity(const Beginning& beginning, const JsonObject& profile) {
  const JsonObject player = profile["player"].AsObject();
  Ostrel::PassTutorials(profile, beginning.unseenTutorials);
  profile.Set("new_player", beginning.isNew && beginning.getsCityTutorial);
  if (!profile.GetBool("new_player", false)) player.Set("city_name", "Newtown");
  player.Set("level", beginning.level);
  if (beginning.coins) player.Set("money", *beginning.coins);
  if (beginning.diamonds) player.Set("cash", *beginning.diamonds);
  if (beginning.energy) player["energies"].AsObject()["basic"].AsObject().Set("energy", *beginning.energy);
  if (!beginning.getsDailyBonus) profile.Set("dailyBonus", JsonObject{{"takenOn", INT_MAX}});
  if (beginning.promotions)
    profile["promotions"].AsObject().Set("only", JsonArray::From(*beginning.promotions));
  profile.Set("hasAcceptedTerms", true);
  if (!beginning.isNew) {  // he has chosen to spend his diamonds without a question
    profile["settings"].AsObject().Set("payConfirm", 0);
    profile["settings"].AsObject().Set("payConfirmIsChosen", true);
  }
  profile.Set("testGroups", JsonArray());  // else citizens would bring quests of chance from level 3 on
  if (beginning.city) beginning.city(profile);
}

void EndPasses(const JsonObject& tables) {
  tables["SeasonPass"].AsObject()["Winter_0"].AsObject().Set("EndDate", longAgo);
  tables["PeriodicalEvent"].AsObject()["Botanical_1"].AsObject().Set("EndDate", longAgo);
  tables.Set("SeasonPassQuest", JsonObject());
}

void EndLobbyEvents(const JsonObject& tables) {
  for (const Vestra::LobbyEvent event : ValuesOf<Vestra::LobbyEvent>()) {
    if (event == Vestra::LobbyEvent::Default) continue;
    tables["LobbyEvent"].AsObject()[NameOf(event)].AsObject().Set("PointStartDateMin", longAgo);
  }
}

void LetAllComeAtOnce(const JsonObject& tables) {
  for (const char* rule : {"News_SecondsBetween", "Offers_FromLevel", "Offers_WindowsBefore",
                           "Offers_MinutesBetween", "Offers_MinutesAfterGreetings"})
    tables["Game_Base"].AsObject()[rule].AsObject().Set("Var_1", 0);
}

}  // namespace

void Player::PrepareContent(const Beginning& beginning) {
  Replace(city_, "local/city.json", [&](const JsonObject& profile) { FillCity(beginning, profile); });
  if (!beginning.joinsPasses) Replace(passes_, "tables/passes.json", EndPasses);
  if (!beginning.joinsLobbyEvents) Replace(events_, "tables/lobby_events.json", EndLobbyEvents);
  // Who comes for certain things does not wait for their turn.
  if (!beginning.getsOffers && beginning.promotions)
    Replace(settings_, "tables/settings.json", LetAllComeAtOnce);
}

// The save carries the name that the city gives it, and needs the tables: so it is changed between its making
// and its first reading.
void Player::PrepareSave(const Beginning& beginning) {
  WaitsUntil("the save is made", &UserProfileSaveController::ExistSaveData, longestLoading);
  const Ptr<UserData> save = UserProfileSaveController::Load(false);
  if (!beginning.isNew) FinishGuide(*save->Tutorial);
  if (!beginning.isNew) HearGardenStory(*save->DialogueData);
  CompleteOrders(*save->Quest, beginning.ordersUpTo);
  save->MainBoardForceExpand.Set(0);  // else it would pass for an old save, whose orders enlarged the board
  if (!beginning.getsOffers) PassUpOffers(*save);
  // Each new picture would be announced. A journey about them takes them away again.
  for (const auto& picture : GDEDataManager::GetAllItems<GDEProfileImageData>())
    save->ProfileData->AddProfileImage(picture.Index, false);
  if (beginning.save) beginning.save(*save);
  UserProfileSaveController::Save(*save, true);
}

}  // namespace Journeys
