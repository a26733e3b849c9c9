/*
 * Fills the piggy banks from the player's play and shows the gains when he is back in the lobby.
 * AddAmount turns a value into points for each saved bank whose rules list that source, and sums
 * the gains by tab in _tempEarnPoint. SetPoints, called on entering the lobby, takes those sums
 * and sends an effect to each tab's button. The other methods compare a bank's amount with its
 * rules, or list the banks on offer.
 */
#include "merge/shop/piggy_bank/piggy_bank_controller.h"

#include "merge/shop/piggy_bank/piggy_bank_views.h"
#include "merge/shop/shop_controller.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/piggy_bank_data_local.h"
#include "savedata/tables/shop/shop_offers.h"
#include "ui/game_messages.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

static Ref<GDEShop_PiggyBankData> RulesOf(std::string_view key) {
  return GDEDataManager::Get<GDEShop_PiggyBankData>(key);
}

void PiggyBankController::Initialize() {
  // The subscription waits a frame because the screen controller is injected later than the other
  // needs.
  InNextFrame(this, [this] {
    _screenManager->ScreenState().Subscribe(this, [this](ScreenState screen) {
      if (screen == ScreenState::Lobby) SetPoints();
    });
  });
}

void PiggyBankController::SetPiggyBank(const std::string& key) {
  PiggyBankDataLocal& banks = *_userData->PiggyBankData;
  banks.SetData(key, banks.GetLevel(key) + 1);
  Publish(PiggyBankUpdate{PIggyBankUpdateType::Add, key});
}

void PiggyBankController::AddAmount(int value, PointEarnType earnType) {
  for (const auto& [key, bank] : _userData->PiggyBankData->PiggyBankDatas) {
    const auto rules = RulesOf(key);
    const auto entry = DataShop::GetData(key);
    if (!rules || !entry) continue;
    const auto& sources = rules->EarnPointTypeList;
    const auto source = std::ranges::find(sources, static_cast<int>(earnType));
    if (source == sources.end()) continue;

    // The ratio sits at the same index as its source. The product is cut to a whole number at each
    // call: a value of 5 at a ratio of 0.5 gives 2 points, and the half isn't carried over.
    const int points =
        static_cast<int>(rules->EarnPointRatioList.at(source - sources.begin()) * static_cast<float>(value));
    PiggyBankEffectData& gain = _tempEarnPoint[entry->TabID];
    // Success is judged by the amount before this gain, so at 95 of 100 a gain of 10 still
    // succeeds. The sums grow even when the bank is full; only the bank's own amount is left alone
    // then.
    gain = {bank->CurrentAmount < rules->MaxPoint, gain.fromValue + value, gain.toValue + points};
    if (gain.isSuccess) bank->AddAmount(points, rules->MaxPoint);
    Publish(PiggyBankUpdate{PIggyBankUpdateType::Add, key});
  }
}

void PiggyBankController::SetPoints() {
  // The exchange empties the map before the loop, so each gain is shown at most once. One whose
  // button, template or parent is absent is dropped and not kept for the next visit.
  for (const auto& [tab, gain] : std::exchange(_tempEarnPoint, {})) {
    const Ref<SceneObject> button = ShopController::Instance->GetButton(tab);
    const Ptr<Template> original = button ? Template::Load("Effect/ToPiggyBankEffect_" + tab) : nullptr;
    if (!original || !_transformParent) continue;
    SceneObject& object = Instantiate(*original, &_transformParent->Object());
    object.SetLocalPosition({0.3f * _transformParent->Width(), 0, 0});
    const auto effect = object.Find<ToPiggyBankEffect>();
    effect->SetEffect(gain, button).OwnedBy(effect);
  }
}

int PiggyBankController::GetPoints(std::string_view DataKey) const {
  const auto bank = _userData->PiggyBankData->GetData(DataKey);
  return bank ? bank->CurrentAmount : 0;
}

bool PiggyBankController::IsPiggyBankMax(std::string_view DataKey) const {
  const auto bank = _userData->PiggyBankData->GetData(DataKey);
  const auto rules = RulesOf(DataKey);
  return bank && rules && bank->CurrentAmount >= rules->MaxPoint;
}

// A minimum below 1 means that the bank must be full. With a maximum of 100, a minimum of 40
// allows buying from 40 points, a minimum of 0 only from 100.
bool PiggyBankController::IsPiggyBankPurchasable(std::string_view DataKey) const {
  const auto bank = _userData->PiggyBankData->GetData(DataKey);
  const auto rules = RulesOf(DataKey);
  if (!bank || !rules) return false;
  return bank->CurrentAmount >=
         (rules->MinPurchasablePoint >= 1 ? rules->MinPurchasablePoint : rules->MaxPoint);
}

std::vector<std::string> PiggyBankController::GetAvailablePiggyBankList() {
  std::vector<BaseShopData> banks = DataShop::GetAllDatas();
  std::erase_if(banks, [](const BaseShopData& entry) {
    return !entry.Has(SaleType::PiggyBank) || !entry.IsAvailableDate();
  });
  DataShop::KeepAvailable(banks);
  std::vector<std::string> keys;
  for (const BaseShopData& bank : banks) keys.push_back(bank.Key);
  return keys;
}

}  // namespace Vestra
