#include "city/economy/fortune_wheel_controller.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/fortune_wheel/wheel_companions.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/net/vorsk_messenger.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/consumers_manager.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

JsonObject PartOf(const JsonObject& json, std::string_view key) {
  return json.GetObject(key).value_or(JsonObject());
}

FortuneWheelAwards WheelAwardsIn(const JsonObject& json, std::string_view key) {
  FortuneWheelAwards awards;
  for (const JsonValue& award : json.GetArray(key).value_or(JsonArray())) {
    if (award.Kind() == JsonKind::Object) awards.emplace_back(award.AsObject());
  }
  return awards;
}

Resources AsResources(const FortuneWheelAwards& awards) {
  Resources resources;
  for (const FortuneWheelAward& award : awards) {
    if (award.awardType) resources.push_back(award.ToResource());
  }
  return resources;
}

}  // namespace

FortuneWheelAward::FortuneWheelAward(const JsonObject& json) {
  FortuneWheelAwardType type{};
  if (!FromName(json.GetText("type"), type)) return;
  awardType = type;
  ItemId = json.GetInt("itemId", 0);
  count = json.GetInt("count", 0);
  isNeedItem = json.GetBool("needItem", false);
}

Ptr<Resource> FortuneWheelAward::ToResource() const {
  if (!awardType) return {};
  if (awardType == FortuneWheelAwardType::item) return New<ItemResource>(ItemId, count);
  return New<Resource>(ParseAwardType(NameOf(*awardType)), count);
}

FortuneWheelController::FortuneWheelController(const std::optional<JsonObject>& luckyWheel,
                                               const ShowAdData::Placement& adPlacementData)
    : ads_(New<AdCounter>(adPlacementData)) {
  using Self = FortuneWheelController;
  const JsonObject saved = luckyWheel.value_or(JsonObject()),
                   cost = PartOf(PartOf(saved, "settings"), "cost");
  ticketItemId = cost.GetInt("item");
  cash = cost.GetInt("cash", 0);
  ReadWheel(saved);
  ShowPushedAwards(saved);
  VorskMessenger& pushed = *NetworkController::Instance->VorskMessenger;
  pushed.Subscribe(VorskMessenger::MessageType::imessage, this, &Self::UpdateData);
  pushed.OnUpdateData.Add(this, &Self::UpdateData);
  TheProfile().ConsumersManager->OnNeedsUpdated.Add(this, &Self::CheckNeededItems);
  TheInventory().OnItemCountChanged.Add(this, &Self::CheckNeededItems);
}

// --- The wheel

void FortuneWheelController::ReadWheel(const JsonObject& json) {
  const JsonObject wheel = PartOf(json, "wheel");
  IsFirstWheel = wheel.GetBool("isFirstWheel", false);
  wheelSectors.clear();
  for (const JsonValue& sector : wheel.GetArray("sectors").value_or(JsonArray()))
    wheelSectors.push_back(WheelAwardsIn(sector.AsObject(), "awards"));
}

void FortuneWheelController::ShowPushedAwards(const JsonObject& json) {
  const Resources awards = AsResources(WheelAwardsIn(PartOf(json, "awards"), "imessage"));
  if (awards.empty()) return;
  TheWindows().AddWindowToQueue(FortuneWheelRewardWindow::Data(awards, true, "#COMEBACK_AWARD_HEADER",
                                                               "#MOBILE_FORTUNE_IMESSAGE_REWARD",
                                                               RewardWindow::DropOnMapCallback()));
}

std::optional<FortuneWheelAward> FortuneWheelController::GetSectorAward(int sectorIndex) const {
  if (sectorIndex < 0 || sectorIndex >= GetSectorsCount() || wheelSectors[sectorIndex].empty()) return {};
  return wheelSectors[sectorIndex].front();
}

void FortuneWheelController::UpdateData() {
  if (std::exchange(IsUpdatingData, true)) return;
  const auto take = [this](const JsonObject& reply) {
    IsUpdatingData = false;
    ReadWheel(reply);
    ShowPushedAwards(reply);
    OnRefreshWheelWindow();
  };
  NetworkController::Instance->SendRequest(NetworkRequests::GetWheelRequest({this, take}));
}

// An item that was put on the wheel for a quest goes when the quest no longer needs so many.
void FortuneWheelController::CheckNeededItems() {
  for (int sector = 0; sector < GetSectorsCount(); ++sector) {
    const auto award = GetSectorAward(sector);
    if (award && award->isNeedItem &&
        TheProfile().ConsumersManager->GetNeededItemCount(award->ItemId) < award->count)
      return UpdateData();
  }
}

// --- A spin

int FortuneWheelController::GetTicketItemCount() const {
  return ticketItemId ? TheInventory().GetItemCount(*ticketItemId) : 0;
}

int FortuneWheelController::GetTicketItemLimit() const {
  const Ptr<ItemData> ticket = ticketItemId ? TheDataBase().GetItemData(*ticketItemId) : nullptr;
  return ticket ? ticket->Limit : 0;
}

void FortuneWheelController::Spin(Vestra::Callback<bool> callback) {
  if (wheelSectors.empty()) return callback(false);
  const bool hasTicket = GetTicketItemCount() > 0;
  Ptr<Resource> price = New<Resource>(AwardType::cash, cash);
  if (hasTicket) price = New<ItemResource>(*ticketItemId, 1);
  const auto onPaid = [=, this](PayResult paid) {
    if (paid == PayResult::Success) {
      NetworkController::Instance->SendRequest(NetworkRequests::SpinWheelRequest(
          {this, &FortuneWheelController::OnSpinWheel}, hasTicket ? "item" : "cash"));
    }
    callback(paid == PayResult::Success);
  };
  TheCurrencies().TryToUseResources(
      {price}, {this, onPaid}, {.Purpose = PaymentPurpose::Ticket, .CancelObservable = PriceAlwaysHolds()});
}

void FortuneWheelController::OnSpinWheel(const JsonObject& reply) {
  if (GetCurAward()) ApplyCurAward();  // the last one has never been taken
  curAwardsList = WheelAwardsIn(reply, "awards");
  CurrentSectorId = reply.GetInt("sector_id", 0);
  OnSpinWheelFinished();
  ReadWheel(reply);
}

std::optional<FortuneWheelAward> FortuneWheelController::GetCurAward() const {
  if (!curAwardsList || curAwardsList->empty()) return {};
  return curAwardsList->front();
}

void FortuneWheelController::ApplyCurAward() {
  if (GetCurAward())
    return TheProfile().AddResources(AsResources(*std::exchange(curAwardsList, std::nullopt)));
  if (const Ptr<Resource> award = std::exchange(curAdAward, nullptr)) TheProfile().AddResource(*award);
}

// --- Films

void FortuneWheelController::ShowAd() {
  TheAds().OnAdResult.Add(this, &FortuneWheelController::OnAdResult);
  TheAds().ShowAd(AdPlacementType::LuckyWheel);
}

void FortuneWheelController::RequestAdAward() {
  TheAds().OnAdResult.Add(this, &FortuneWheelController::OnAdResult);
  TheAds().RequestAdAward(AdPlacementType::LuckyWheel);
}

// The wheel's window can show one award at a time.
void FortuneWheelController::OnAdResult(Vestra::ShowResult result, std::optional<ShowAdResponse> response,
                                        AdPlacementType placement) {
  if (placement != AdPlacementType::LuckyWheel) return;
  TheAds().OnAdResult.Remove(this, &FortuneWheelController::OnAdResult);
  if (result != Vestra::ShowResult::Finished || !response) return OnShowAdComplete(nullptr);
  ads_->SetAdsInfo(response->CurrentAds);
  const Resources awards = response->Awards();
  if (awards.empty()) return OnShowAdComplete(nullptr);
  if (awards.size() == 1 && !curAwardsList) {
    ApplyCurAward();
    curAdAward = awards.front();
    return OnShowAdComplete(curAdAward);
  }
  const auto take = [this](const Resources& shown) {
    OnShowAdComplete(nullptr);
    TheProfile().AddResources(shown);
  };
  TheWindows().OpenWindowOnTop(FortuneWheelRewardWindow::Data(awards, false, "#MOBILE_FORTUNE_YOUR_REWARD",
                                                              "#MOBILE_FORTUNE_ADV_REWARD", {this, take}));
}

FortuneWheelController& TheFortuneWheel() { return *ProfileController::Instance->FortuneWheelController; }

}  // namespace Ostrel
