/*
 * Decides when the lobby's pack buttons are there and what a press opens. Each button subscribes
 * in Construct to the messages that can change its state and then calls TrySetObject, directly or
 * through Refresh; CantEnable holds the condition. Buttons of one key share KeyedPackButton, which
 * finds the entry and leaves the rest to IsOffered. The starter button also begins its own offer,
 * by writing an end time to the save after a quest. Season buttons choose a package size in
 * CantEnable and use it again when pressed.
 */
#include "merge/shop/packs/pack_buttons.h"

#include "core/time/time_util.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/packs/multiple_packs.h"
#include "merge/shop/packs/pack_rules.h"
#include "merge/shop/shop_views.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/shop_local.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "scene/wrong_clock.h"
#include "ui/game_messages.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;

// --- For beginners

DESCRIBE(StarterPackButton) { BASE(LobbyColumnButton); }

static int StarterSetting(std::string_view name) {
  return GDEDataManager::Get<GDEShop_BaseData>(name)->Var_3;
}

// The end of an offer that would begin now. It serves as the new end and also as the limit for one
// already saved.
static DateTime LastStarterTime() {
  return AppUtils::GetGameTime().AddDays(StarterSetting("StarterPack_Period"));
}

// A saved end beyond a fresh start is cut back: with a period of 3 days, an end 10 days away
// becomes 3 days from now. While the clock is dead nothing is cut, as the limit itself comes from
// the game's time.
void StarterPackButton::Construct() {
  Receive<PurchasedMsg>().DelayFrames(1).Subscribe(this, [this] { TrySetObject(); });
  // It opened while the device's clock was ahead.
  if (GetEndTime() > LastStarterTime() && !AppUtils::IsClockDead())
    userData_->Shop->SetEndTime(StarterPackPopup::ShopKey, LastStarterTime());
  // An end that is set means that the days have begun. They must not begin twice, so then nothing
  // waits for the quest.
  if (userData_->Shop->HasBought(StarterPackPopup::ShopKey) || GetEndTime() != DateTime()) return;
  const int order = StarterSetting("StarterPack_AppearQuest");
  // Read before subscribing, because the quest may be clear already. In that case the offer still
  // begins, but its popup doesn't open by itself.
  const bool isNews = !quests_->IsQuestClear(order);
  quests_->ObservableQuestClear(order).First(std::identity()).Subscribe(this, [this, isNews] {
    CheckOpenStarterPack(isNews).OwnedBy(this);
  });
}

Task<> StarterPackButton::CheckOpenStarterPack(bool openPopup) {
  co_await Seconds(1);
  co_await Until(
      [] { return !AppUtils::IsClockDead() && (!SceneGame::Exist() || !SceneGame::Instance()->DoingQuest); });
  // Worked out after the waits above, so that they take nothing from the player's days.
  userData_->Shop->SetEndTime(StarterPackPopup::ShopKey, LastStarterTime());
  SaveEverywhere();
  TrySetObject();
  if (!openPopup) co_return;
  co_await Attention::OffersTurn();
  // The turn may come late. Meanwhile the pack may have been bought or its time may have run out,
  // so the condition is asked again before the turn is taken.
  if (CantEnable()) co_return;
  Attention::TakeOffersTurn();
  UIViewController::ShowView(StarterPackPopup::ViewName);
}

DateTime StarterPackButton::GetEndTime() { return userData_->Shop->GetEndTime(StarterPackPopup::ShopKey); }

bool StarterPackButton::CantEnable() {
  return userData_->Shop->HasBought(StarterPackPopup::ShopKey) || AppUtils::IsClockDead() ||
         GetEndTime() < AppUtils::GetGameTime();
}

void StarterPackButton::OnButtonClicked() {
  PlayClick();
  UIViewController::ShowView(StarterPackPopup::ViewName);
}

// --- Of one key

DESCRIBE(KeyedPackButton) {
  BASE(LobbyColumnButton);
  FIELDS(_shopKey);
}

// The event's shop opens its packs a moment after a purchase.
void KeyedPackButton::Construct() {
  // Refresh is virtual, so a subclass with more to update overrides it and needs no second
  // subscription to these messages.
  Merge(Receive<PurchaseLobbyObjectMsg>().Signal(), Receive<PurchasedMsg>().Signal())
      .DelayFrames(5)
      .Subscribe(this, [this] { Refresh(); });
}

bool KeyedPackButton::CantEnable() {
  const auto pack = DataShop::GetData(_shopKey);
  return !pack || !IsOffered(*pack);
}

DateTime KeyedPackButton::GetEndTime() { return TheSave().Shop->GetEndTime(_shopKey); }

// The end itself still counts: the button goes only once the game's time is past it.
bool KeyedPackButton::HasTimeLeft() { return GetEndTime() >= AppUtils::GetGameTime(); }

void KeyedPackButton::OnButtonClicked() {
  const auto pack = DataShop::GetData(_shopKey);
  // CantEnable comes first because it is true for a missing entry, which keeps the pointer from
  // being followed when null.
  if (!CantEnable() && PackRules::EventOf(*pack) == LobbyEvent::Christmas_0) ShowChristmasPack(*pack);
}

DESCRIBE(MultiplePackButton) { BASE(KeyedPackButton); }

bool MultiplePackButton::IsOffered(const BaseShopData& pack) {
  return PackRules::HasSomethingLeft(pack) && HasTimeLeft();
}

DESCRIBE(LobbyEventShopPackButton) { BASE(KeyedPackButton); }

bool LobbyEventShopPackButton::IsOffered(const BaseShopData& pack) {
  // A follow-up that can't be bought takes the button away, even if this pack still could be.
  return _shopManager->IsPurchasable(pack) && PackRules::CanBuyFollowUp(pack) && HasTimeLeft();
}

// --- With a bonus

DESCRIBE(TriplePackButton) {
  BASE(KeyedPackButton);
  FIELDS(_goRedDot);
}

void TriplePackButton::Construct() {
  KeyedPackButton::Construct();
  // Finished quests matter here because IsOffered asks for them; the base listens to purchases
  // only.
  _questManager->ObservableQuestOpenComplete().DelayFrames(5).Subscribe(this, [this] { Refresh(); });
  CheckRedDot();
}

// No end time is compared here, unlike in the other keyed buttons, so HasTimeLeft plays no part.
bool TriplePackButton::IsOffered(const BaseShopData& pack) {
  return PackRules::AreQuestsDone(pack) && PackRules::HasSomethingLeft(pack);
}

void TriplePackButton::Refresh() {
  CheckRedDot();
  TrySetObject();
}

// The dot follows the pack as a whole. When only single parts are left to buy, the button can stay
// while the dot is off.
void TriplePackButton::CheckRedDot() { ShopViews::Switch(_goRedDot, _shopManager->IsPurchasable(_shopKey)); }

void TriplePackButton::OnButtonClicked() {
  if (DataShop::GetData(_shopKey)) UIViewController::ShowView(ChristmasTriplePackPopup::ViewName);
}

DESCRIBE(LobbyEventTriplePackButton) {
  BASE(TriplePackButton);
  FIELDS(_lobbyEvent);
}

void LobbyEventTriplePackButton::Construct() {
  TriplePackButton::Construct();
  // The event can begin or stop giving points without a purchase or a quest, so the button is also
  // refreshed from this interval.
  TimeUtil::IntervalDay().Subscribe(this, [this] { Refresh(); });
}

bool LobbyEventTriplePackButton::IsOffered(const BaseShopData& pack) {
  return LobbyEventController::CanEarnEventPoint(_lobbyEvent) && TriplePackButton::IsOffered(pack);
}

// The event's shop sets the end, in place of the one saved under the shop key.
DateTime LobbyEventTriplePackButton::GetEndTime() { return PackRules::ShopEndOf(_lobbyEvent); }

// --- Of a season

DESCRIBE(LobbyEventPackButton) {
  BASE(LobbyColumnButton);
  FIELDS(_lobbyEvent);
}

void LobbyEventPackButton::Construct() {
  // First with identity lets through just the first true value, so the opening of the event
  // triggers one update; days and purchases go on doing so.
  Merge(TimeUtil::IntervalDay(), Receive<PurchasedMsg>().Signal(),
        _lobbyEventManager->ObservableCanUseEventPoint(_lobbyEvent).First(std::identity()).Signal())
      .Subscribe(this, [this] { TrySetObject(); });
}

// Besides answering, this stores the package type that a press will show, so a press relies on the
// answer given before it.
bool LobbyEventPackButton::CantEnable() {
  if (!LobbyEventController::CanUseEventPoint(_lobbyEvent)) return true;
  _packageType = LobbyEventPackPopup::GetPackageType(GetSeason().simple, GetSeason().premium);
  return _packageType == PackageType::None;
}

void LobbyEventPackButton::OnButtonClicked() {
  if (_packageType != PackageType::None) ShowPopup(_packageType);
}

void LobbyEventPackButton::ShowPopup(PackageType packageType) const {
  UIViewController::GetView<LobbyEventPackPopup>(GetSeason().view, false)->SetView(packageType);
}

DESCRIBE(ChristmasPackButton) { BASE(LobbyEventPackButton); }

LobbyEventPackButton::Season ChristmasPackButton::GetSeason() const {
  return {"ChristmasPack", LobbyEventPackPopup::packageSimple_Christmas_0,
          LobbyEventPackPopup::packagePremium_Christmas_0};
}

DESCRIBE(HalloweenPackButton) { BASE(LobbyEventPackButton); }

LobbyEventPackButton::Season HalloweenPackButton::GetSeason() const {
  return {"HalloweenPack", LobbyEventPackPopup::packageSimple_Halloween_0,
          LobbyEventPackPopup::packagePremium_Halloween_0};
}

}  // namespace Vestra
