/*
 * Checks awards, stickers, skins, gifts and visits, mostly by calling the controllers and only
 * here and there by taps. Awards are entered on the local server and handed to the client as well,
 * so that both sides agree on the sum while the client decides when it is shown and counted.
 * Server answers are waited for before their contents are added to the profile. Controllers and
 * entities that are needed after Restarts are looked up again through small lambdas instead of
 * being held.
 */
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/map.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/full_screen_awards.h"
#include "city/profile/features/chests_manager.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/player.h"
#include "local/city/city.h"
#include "local/local_servers.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

struct Mayor : Player {
  // Being static, it can be called in lambdas that capture nothing, as the waits below do.
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }

  // Granted by the server, and not yet shown.
  Resources Earns(std::string_view type, int count) {
    // The same list is entered on the server and parsed for the client, so Earns("cash", 5) leaves
    // five diamonds to the city there and returns five that the caller still has to show.
    const JsonArray awards = JsonArray::Of(JsonObject{{"type", type}, {"count", count}});
    servers->city->AddAwards(awards);
    servers->city->HasChanged();
    return Resource::DeserializeFromJsonArray(awards);
  }
  template <class T>
  T Gets(const Ptr<Vestra::RequestResult<T>>& answer) {
    // The result may be read only when the answer is done. It is returned by value, so it does not
    // depend on the answer living on.
    WaitsUntil("the server answers", [&] { return answer->Done; });
    return answer->Result;
  }
  void ClosesAllWindows() {
    // The condition does the work itself: whenever it is asked, it closes the window on top and
    // then looks whether others are open or queued. A window that appears only when another closes
    // is thus met the next time.
    WaitsUntil("no window is left", [] {
      if (const auto window = TheWindows().CurrentWindow()) window->Close();
      return !TheWindows().IsAnyWindowInQueueOrOpen();
    });
    Waits(0.5f);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Mayor, "awards: count on arrival, at once under a new window, and wait for an open one") {
  Begins({.diamonds = 0});
  AwardController::GiveAwards(Earns("cash", 5), ShowAwardType::drop);
  Waits(0.3f);
  Looks("flying");
  // The diamonds are still on their way and must not count before they arrive.
  CHECK(Has(AwardType::cash) == 0);
  WaitsUntil("the diamonds have arrived", [] { return Has(AwardType::cash) == 5; });

  AwardController::GiveAwards(Earns("cash", 23), ShowAwardType::drop);
  // The new window must not leave the flying 23 uncounted, so the very next line finds 5 + 23 = 28
  // without any wait.
  MessageWindow::MakeOkMessage("Hello");
  CHECK(Has(AwardType::cash) == 28);

  // The message is still open, so both of these have to wait, whichever way they are shown. Four
  // seconds later it is still 28, and only without windows does it become 28 + 2 + 10 = 40.
  AwardController::GiveAwards(Earns("cash", 2), ShowAwardType::drop);
  AwardController::GiveAwards(Earns("cash", 10), ShowAwardType::window);
  Waits(4);
  CHECK(Has(AwardType::cash) == 28);
  ClosesAllWindows();
  WaitsUntil("those that waited have arrived", [] { return Has(AwardType::cash) == 40; });
}

TEST_CASE_FIXTURE(Mayor, "stickers: shown large, pasted, and worth a stage") {
  Begins({.level = 4});
  TheStickerbook().Unlock();
  for (const int id : {1, 2}) {
    // The server learns of the sticker by a request, and the large picture is queued separately;
    // both are needed for the sticker to be earned and shown.
    NetworkController::Instance->SendRequest(NetworkRequests::AchieveStickerRequest(id));
    AwardController::Instance->FullScreenAwardController->AddAward(New<FullScreenStickerAward>(id));
  }
  Waits(1);
  Looks("sticker");
  const auto book = [] { return TheProfile().StickerbookController; };
  WaitsUntil(
      "both are in the book", [&] { return book()->GetStickerState(2) == StickerState::Achieved; }, 20);
  // The order matters: stickers 1 and 2 are pasted, and then the second is tried again and must be
  // refused. The inner parentheses are there because doctest cannot take an && apart.
  CHECK((book()->TryPasteSticker(1, 1) && book()->TryPasteSticker(1, 2) && !book()->TryPasteSticker(1, 2)));
  Waits(0.5f);

  Restarts();
  CHECK((book()->GetStickerState(1) == StickerState::Pasted && book()->CanGetStageAward()));
  // The answer carries the gift of the first stage, which has to be added by hand. After it the
  // second stage begins with a score of zero and nothing to collect.
  TheProfile().AddResources(Gets(book()->GetCurrentStageAward()));
  CHECK((book()->CurrentStage->Id == 2 && book()->CollectionScore() == 0 && !book()->CanGetStageAward()));
}

TEST_CASE_FIXTURE(Mayor, "stickers: the mark on the book goes when all of its pages have been seen") {
  Begins({.level = 12});
  // Also while a newer mark outshines it.
  const auto isMarked = [] { return OwnHud()->StickerbookButton->Object().FindChild("Mark")->IsActive(); };
  for (const char* category : {"Main Street", "Pride of the town", "Legends"}) {
    // Asked before each page, so the mark must outlast the first and the second of the three and
    // go only with the last.
    CHECK(isMarked());
    Taps(Named("Profile/StickerBook"));
    Taps(category);
    Waits(1);
    PressesBack();
    Waits(1);
  }
  CHECK_FALSE(isMarked());
}

TEST_CASE_FIXTURE(Mayor, "skins: a marked building is dressed, and stays so") {
  Begins({.city = [](const JsonObject& city) {
    // The house is changed in place into a building of the kind 32 and keeps its sceneId. Its
    // entry under "productions" has that number as its key and is removed, since it belonged to
    // the old kind.
    const JsonObject house = Vestra::FindIn(city["entities"].AsArray(), "entityId", 11).value();
    house.Set("entityId", 32);
    Vestra::SectionOf(city, "productions").Remove(std::to_string(house.GetNonNullInt("sceneId")));
    // One single skin, used nowhere and still new: enough for an offer, and used up by the first
    // building that wears it.
    city.Set("skins", ParseJson(R"([{"id": 2, "count": 1, "used": [], "isNew": true}])"));
  }});
  const auto cafe = [] { return OwnCity().GetEntityByEntityId(32); };
  // Used only before the restart; after it the building itself is asked.
  SkinsController& skins = *TheProfile().SkinsController;
  REQUIRE((cafe()->HaveNewSkinOffer && skins.CanReskin(*cafe())));
  const auto hasItsOwnMark = [&] {
    return static_cast<bool>(TooltipController::Instance->GetTooltip(*cafe()->EntityBehaviour));
  };
  CHECK_FALSE(hasItsOwnMark());  // the offer stands there
  skins.SetSkinViewed(*cafe());
  // Once the skin has been viewed the offer gives way, and the building's own mark can be seen.
  CHECK(hasItsOwnMark());
  skins.SetSkin(*cafe(), skins.GetFirstSkinByEntityId(32));
  // The count was 1, so nothing is left to choose from.
  CHECK(skins.GetAwailableSkinsByEntityId(32).empty());
  Waits(0.5f);
  Restarts();
  CHECK((cafe()->SkinData() && !cafe()->HaveNewSkinOffer));
}

TEST_CASE_FIXTURE(Mayor, "gifts: a letter, a chest and the day's expedition energy are each given once") {
  Begins({.diamonds = 5});
  CHECK(TheNews().GetAllMail().empty());
  // The first start finds no mail; the letters are there from the second one on.
  Restarts();
  ClosesAllWindows();
  const auto news = [] { return TheProfile().NewsController; };
  CHECK((news()->UnreadCount().Value() == 3 && news()->GetNews().front().Id == 2));
  news()->ReadAll();
  TheProfile().AddResources(Gets(news()->GiveAward(news()->GetFirstNewsWithAward(true).value())));
  TheProfile().AddResources(
      Gets(TheProfile().ChestsManager->TryToBuyChest(1, false, PriceAlwaysHolds())).value());
  CHECK(Has(AwardType::cash) == 5);
  // Takes the day's energy. It must still be gone after a plain restart, and be there again when
  // 25 hours, more than a day, have passed.
  TheProfile().DayliExpeditionFreeEnergy->GetFreeEnergy();
  Waits(0.5f);

  Restarts();
  CHECK((news()->UnreadCount().Value() == 0 && news()->UnAwardedMailCount().Value() == 0));
  CHECK(Reads(Named("AwardMail/Mark")) == "1");  // the coins of an article still wait
  CHECK_FALSE(TheProfile().DayliExpeditionFreeEnergy->HaveAwardEnergy);
  Restarts(TimeSpan::Hours(25));
  CHECK(TheProfile().DayliExpeditionFreeEnergy->HaveAwardEnergy);
}

TEST_CASE_FIXTURE(Mayor, "visit: five helps bring energy, and are still given after a restart") {
  Begins({.level = 3, .energy = 100});
  const auto rosa = [] { return TheSocial().GetFriendById(1001); };
  FriendProfileController& visit = *FriendProfileController::Instance;
  visit.LoadFriendCity(rosa());
  // Asked for while the way to Rosa has only begun. This must not change where he goes: it is her
  // city that appears and her buildings that are helped.
  visit.LoadFriendCity(TheSocial().Bot());
  Sees(Named("LocationLoader(Clone)/Tip"));
  Looks("on the way");
  WaitsUntil("her city is shown", [&] { return !visit.IsLoading(); }, 20);
  Sees("Maple Green");
  Waits(1);
  Looks("friend");
  int helps = 0;
  for (const auto& entity : visit.EntityController->EntitiesOnCurLoc()) {
    // Every building is tried, and each help that succeeds adds one. The sum must stop at five
    // however many buildings there are; entities of other kinds are passed over.
    if (auto* building = entity->As<BuildingEntity>()) helps += visit.TryToHelp(*building);
  }
  CHECK(helps == 5);
  // The five helps bring 5 energy in all, on top of the 100 from the start.
  WaitsUntil("the energy has come", [] { return Has(AwardType::energy) == 105; }, 20);
  // Chooses only who comes next. The visit goes on until he leaves, and the friend chosen here is
  // loaded after that.
  visit.SelectNextFriend();
  CHECK(visit.NextFriend->Name() == "Tom");
  Waits(3);
  visit.LeaveFriendCity();
  Waits(0.7f);  // the last steps of his way home
  visit.LoadFriendCity(visit.NextFriend);
  WaitsUntil("the next city is shown", [&] { return !visit.IsLoading(); }, 20);
  // The friend and the map must agree: one without the other would leave him in a city that is
  // treated as the wrong kind. The way home below is checked for both as well.
  CHECK((visit.Friend && visit.Friend->Name() == "Tom" && TheMap().IsFriend));
  Waits(3);
  Taps(Named("HomeButton"));
  WaitsUntil("he is at home", [&] { return !visit.Friend && !TheMap().IsFriend; }, 20);
  Restarts();
  // The helps were spent on her before the restart and must not come back with it.
  CHECK_FALSE(rosa()->CanBeHelped());
}
