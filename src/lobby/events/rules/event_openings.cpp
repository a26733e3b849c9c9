#include <algorithm>

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/story_waits.h"
#include "merge/guide/guide_controller.h"
#include "merge/shop/packs/event_packs.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;

namespace {

// Packs of the store that go on sale once so many decorations of a group were bought.
std::vector<BaseShopData> PackagesOpenedByPurchases() {
  std::vector<BaseShopData> packages;
  for (const GDEShop_InAppData& row : DataShop::GetShopInAppDatas()) {
    if (row.LobbyEventShopOpened.empty()) continue;
    if (const auto package = DataShop::GetData(row.Key)) packages.push_back(*package);
  }
  return packages;
}

}  // namespace

void LobbyEventController::WatchOpenings() {
  Occasions().DelayFrames(1).Subscribe(_disposable, [this] {
    if (CanUseEventPoint(LobbyEvent::Christmas_0) && GuideController::Instance->HasMetAlice())
      AnnounceGroupsInTurn(LobbyEvent::Christmas_0).OwnedBy(_disposable);
  });
  for (const BaseShopData& package : PackagesOpenedByPurchases()) TryOpenShopPackage(package, true);
  Receive<PurchaseLobbyObjectMsg>().Subscribe(
      _disposable, [this](const PurchaseLobbyObjectMsg& purchase) { TryOpenShopPackage(purchase, false); });
}

// --- Groups

bool LobbyEventController::IsUnannounced(Key key, Group group) const {
  return GetProgressType(key, group) == ProgressType::Progress &&
         Saved().GetShopGroupData(key, group)->OpenType < GroupAnnounced;
}

Task<> LobbyEventController::Announce(LobbyEvent event, std::string group) {
  Saved().SetShopGroupOpened(LobbyEventKey(event), group, GroupAnnounced);
  return StartDialogue(GetShopGroupData(event, group)->GroupOpenDialogue);
}

Task<> LobbyEventController::AnnounceGroupsInTurn(LobbyEvent event) {
  co_await Attention::Turn();  // what greets the player comes first
  co_await TryShowShopGroupOpenFX(event);
}

Task<> LobbyEventController::TryShowShopGroupOpenFX(LobbyEvent event) {
  co_await WaitForLobby();
  co_await WaitForQuestOnMap();
  const bool isOnlyDialogue =
      _uiViewManager->GetStackCount() == 1 && UIViewController::CheckView(DialogueController::ViewName);
  if (!isOnlyDialogue) co_await WaitForPopups();
  co_await NextFrame();
  co_await FirstViewController::Instance->TellOpening(GetEventData(event));
  for (const std::string& group : Saved().GetShopGroupKeys(NameOf(event))) {
    if (IsUnannounced(event, group)) co_await Announce(event, group);
  }
  co_await WaitForDialogue();
}

void LobbyEventController::TryShowNextShopGroupOpenFX(LobbyEvent event, Group currentGroup) {
  const auto next = Saved().GetNextShopGroupKey(NameOf(event), currentGroup);
  if (next && IsUnannounced(event, *next))
    StartShowShopGroupOpenFXAsync(event, *next, true).OwnedBy(_disposable);
}

Task<> LobbyEventController::StartShowShopGroupOpenFXAsync(LobbyEvent event, std::string group,
                                                           bool showPopup) {
  co_await WaitForLobby();
  if (!CanUseEventPoint(event)) co_return;  // the event has ended meanwhile
  co_await Announce(event, group);
  co_await WaitForDialogue();
  if (showPopup && event == LobbyEvent::Christmas_0) UIViewController::ShowView("ChristmasCalendar");
}

// --- Packages

std::string LobbyEventController::GroupOf(const BaseShopData& package) const {
  const std::string& group = package.LobbyEventShopOpenedShopKey;
  return group == "First" ? GetFirstGroupKey(package.LobbyEventShopOpenedEventKey).value_or(group) : group;
}

bool LobbyEventController::IsLobbyEventShopOpened(const BaseShopData& package) const {
  return GetShopPurchaseCount(package.LobbyEventShopOpenedEventKey, GroupOf(package)) >=
         package.LobbyEventShopOpenedPurchasedCount;
}

bool LobbyEventController::IsLobbyEventShopOpened(std::string_view shopKey) const {
  const auto package = DataShop::GetData(shopKey);
  return package && !package->LobbyEventShopOpened.empty() && IsLobbyEventShopOpened(*package);
}

void LobbyEventController::TryOpenShopPackage(const PurchaseLobbyObjectMsg& purchase, bool isImmediate) {
  const std::string group = GDEDataManager::Get<ShopRow>(purchase.ObjectKey)->GroupKey;
  for (const BaseShopData& package : PackagesOpenedByPurchases()) {
    if (package.LobbyEventShopOpenedEventKey == purchase.EventKey && GroupOf(package) == group)
      TryOpenShopPackage(package, isImmediate);
  }
}

void LobbyEventController::TryOpenShopPackage(const BaseShopData& package, bool isImmediate) {
  ShopLocal& shop = *_userData->Shop;
  if (!IsLobbyEventShopOpened(package) || shop.GetEndTime(package.Key) != DateTime()) return;
  const auto event = GetEventData(package.LobbyEventShopOpenedEventKey);
  const DateTime now = AppUtils::GetGameTime();
  if (!event || now > event->GetShopEndDate()) return;
  // The points in it serve nobody after the event.
  const DateTime end = now + TimeSpan::Hours(package.ChangeToTargetEndTime);
  shop.SetEndTime(package.Key, std::min(end, event->GetShopEndDate()));
  if (package.Has(SaleType::MultiplePack)) OfferPackage(package.Key, isImmediate).OwnedBy(_disposable);
}

Task<> LobbyEventController::OfferPackage(std::string shopKey, bool isImmediate) {
  if (!isImmediate) co_await Seconds(2);
  co_await Attention::Turn();
  ShowChristmasPack(DataShop::EntryOf(shopKey));
}

}  // namespace Vestra
