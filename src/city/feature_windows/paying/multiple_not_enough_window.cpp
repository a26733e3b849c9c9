#include "city/feature_windows/paying/multiple_not_enough_window.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ways_out.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/statistics_requests.h"
#include "city/offer_windows/bank/bank_items.h"
#include "city/offer_windows/bank/bank_sale_windows.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/consumers_manager.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/collections/sequences.h"
#include "core/widgets/city_texts.h"
#include "platform/object/described.h"
#include "platform/object/places.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

template <class Part>
Part& ShowCopyOf(const Part& hidden, SceneObject& parent) {
  Part& copy = Instantiate(hidden, &parent);
  copy.Object().SetActive(true);
  return copy;
}

}  // namespace

// --- A row

DESCRIBE(ResourceItem) {
  BASE(Component);
  FIELDS(icon, nameField, countField, showButton, buyButton, getButton, gotoMissionGame, priceElement);
  OPERATIONS(Buy, Show, GetMoney, GotoMissionGame);
}

void ResourceItem::Init(Ptr<Resource> needed, bool mayShow) {
  resource = std::move(needed);
  IconsManager::Instance->SetResourceToIcon(*icon, *resource);
  nameField->SetText(Localization::Loc(Localization::GetResourceTag(resource->ResourceType())));
  showEnabled =
      mayShow && (EnergyHelper::IsEnergyResource(*resource) || ResourceTutorial::HasSource(*resource));
  TheCurrencies().ObserveResourceCount(resource->ResourceType()).Subscribe(this, &ResourceItem::UpdateState);
}

void ResourceItem::UpdateState(int held) {
  const bool isShort = held < resource->Count(), isCoins = resource->Type == AwardType::money;
  needResource = Resource::Create(resource->ResourceType(), std::max(0, resource->Count() - held));
  price = CurrencyManager::GetResourcePrice(*needResource);
  Utils::SetCounterColorsWithOutline(*countField, held, resource->Count(), false, false);
  showButton->Object().SetActive(isShort && showEnabled);
  buyButton->Object().SetActive(isShort && price && !isCoins);
  getButton->Object().SetActive(isShort && isCoins && BankWindow::IsOpenToPlayer());
  gotoMissionGame->Object().SetActive(isShort && isCoins);
  if (price) priceElement->Init(*price, ResourceElementType::price);
}

void ResourceItem::Buy() {
  const std::optional<int> item = resource->ResourceType().Id;
  std::vector<BaseNeeds> needs;
  if (item && price->Type == AwardType::cash)
    needs = TheProfile().ConsumersManager->NeedsWaitingForItem(*item);
  const auto report = [needs, cash = price->Count()](BuyResult bought) {
    if (bought == BuyResult::Success && !needs.empty()) Analytics::Instance->TrackBuyItem(cash, needs);
  };
  TheCurrencies().TryToBuyResource(needResource->ResourceType(), needResource->Count(),
                                   {.CancelObservable = PriceAlwaysHolds()}, {TheCurrencies(), report});
}

void ResourceItem::Show() {
  if (!EnergyHelper::IsEnergyResource(*resource)) {
    OnStartTutorial();
    return TheTutorials().StartTutorial(New<ResourceTutorial>(*resource));
  }
  TheWindows().OpenWindowOnTop(BaseEnergyWindow::Data(EnergyHelper::GetEnergy(*resource), resource->Count()));
}

void ResourceItem::GotoMissionGame() {
  TheWindows().CloseAllWindows();
  GoToMainBoard();
}

// --- A pack

DESCRIBE(NotEnoughExchangeItem) {
  BASE(Component);
  FIELDS(Title, BasePackValueText, PackValueFinalText, SalePercent, RealMoneyPrice, Discount, BankImage);
  OPERATIONS(Buy);
}

void NotEnoughExchangeItem::Init(Ptr<Package> package) {
  pack = std::move(package);
  Title->SetText(Localization::Loc(pack->PackageName));
  BasePackValueText->SetText(Localization::LocNumber(pack->BasePack));
  PackValueFinalText->SetText(Localization::LocNumber(pack->FinalPack()));
  SalePercent->SetText(Format("{}%", pack->Discount));
  RealMoneyPrice->SetText(std::to_string(pack->CashPrice->Count()));
  Discount->SetActive(pack->Discount > 0);
  IconsManager::SetWaitAssetToImage(*BankImage, "Sprite/Windows/BankWindow/" + pack->Icon());
}

void NotEnoughExchangeItem::BuyPackage(Ptr<Package> pack) {
  const auto onPaid = [pack](PayResult paid) {
    if (paid != PayResult::Success) return;
    CityServer().BuyResourcePack(NameOf(pack->AwardType), pack->Id);
    // At once: what he lacked them for goes on only when they are there before the window closes.
    TheProfile().AddResources({New<Resource>(pack->AwardType, pack->FinalPack())});
    ExchageItem::Report(*pack);
  };
  const auto purpose = pack->AwardType == AwardType::money ? PaymentPurpose::Coins : PaymentPurpose::Material;
  TheCurrencies().TryToUseResources({pack->CashPrice}, {TheCurrencies(), onPaid},
                                    {.Purpose = purpose, .CancelObservable = PriceAlwaysHolds()});
}

// --- The window

DESCRIBE(MultipleNotEnoughWindow) {
  BASE(BaseWindow);
  FIELDS(resourceItemPrefab, layout, title, emblem, coinOffers, moneyContent, moneyPrefab, dailyCash,
         showButton);
  OPERATIONS(OnClickShow);
}

void MultipleNotEnoughWindow::Init(const Data& data) {
  answer_.Owe(*this, data);
  needed_ = data.Resources;
  FindPromotion();
  for (const Ptr<Resource>& need : needed_) {
    ResourceItem& row = ShowCopyOf(*resourceItemPrefab, *layout);
    row.Init(need, !promotion);
    row.GoToBank.Add(this, &MultipleNotEnoughWindow::GoToBank);
  }
  TheCurrencies().OnCurrencyCountChanged.Add(this, &MultipleNotEnoughWindow::CheckEnoughResources);
  TheInventory().OnItemCountChanged.Add(this, &MultipleNotEnoughWindow::CheckEnoughResources);
  Analytics::Instance->TrackMultipleNotEnoughWindow(Analytics::WindowEvent::Opened, needed_);
  SetMoneyInfo();
  ShowWhatIsMissing();
  dailyCash->Init(*this);
  for (const Ref<ResourceItem>& row : Object().FindAllBelow<ResourceItem>())
    row->OnStartTutorial.Add(this, [this] { result = Result::StartTutor; });
  if (WayToMergeGame()) {
    OnOpened.Add(this, [] {
      InTimeTutorialController::TryStartOneShotTutorial<FirstNotEnoughTutorial>(
          InTimeTutorialController::FIRST_NOT_ENOUGH_TUTORIAL);
    });
  }
}

void MultipleNotEnoughWindow::FindPromotion() {
  for (const Ptr<Resource>& need : needed_)
    if (need->Type == AwardType::item) neededItems_.push_back(*need->ResourceType().Id);
  if (!neededItems_.empty()) promotion = ThePromotions().GetActivePromotionWithCurrencyTutorial(neededItems_);
  SetShown(*showButton, static_cast<bool>(promotion));
}

void MultipleNotEnoughWindow::OnClickShow() {
  const Ptr<BaseTutorial> tutorial =
      dynamic_cast<IPromotionWithCurrency&>(*promotion).GetCurrencyTutorial(neededItems_.front());
  if (!tutorial) return;
  if (!tutorial->CloseWindowsAutomaticly) Close();
  TheTutorials().StartTutorial(tutorial);
}

Ref<Button> MultipleNotEnoughWindow::WayToMergeGame() const {
  for (const Ref<ResourceItem>& row : Object().FindAllBelow<ResourceItem>())
    if (row->IsShort() && row->GotoMissionGameBtn().Object().IsSwitchedOn()) return row->GotoMissionGameBtn();
  return {};
}

void MultipleNotEnoughWindow::SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo) {
  if (const Ref<Button> button = WayToMergeGame()) PointGuideHandAt(step, *button, {45, 5});
}

bool MultipleNotEnoughWindow::LacksCoins() const {
  return std::ranges::any_of(needed_, [](const Ptr<Resource>& need) {
    return need->Type == AwardType::money && !TheCurrencies().HaveResource(*need);
  });
}

void MultipleNotEnoughWindow::SetMoneyInfo() {
  if (!moneyContent || !moneyPrefab || !LacksCoins()) return;
  const auto& packs = TheDataBase().ResourceExchangeDB->GetExchangePackage(AwardType::money);
  for (const auto& [id, pack] : std::map(packs.begin(), packs.end()))
    ShowCopyOf(*moneyPrefab, *moneyContent).Init(pack);
}

// Who lacks only a clover is not led to buy coins.
void MultipleNotEnoughWindow::ShowWhatIsMissing() {
  const auto isMissing = [](const Ptr<Resource>& need) { return !TheCurrencies().HaveResource(*need); };
  const Ptr<Resource> named = Vestra::WhereOrFirstOrDefault(needed_, isMissing);
  title->SetText(Fill(Localization::Loc("#INADEQUATE", "main", "singular", false),
                      Localization::Loc(Localization::GetResourceTag(named->ResourceType()))));
  IconsManager::Instance->SetResourceToIcon(*emblem, *named);
  SetShown(*coinOffers, LacksCoins());
}

void MultipleNotEnoughWindow::CheckEnoughResources() {
  if (State() == WindowState::Closed) return;
  if (!TheCurrencies().HaveResources(needed_)) return ShowWhatIsMissing();
  result = Result::Enough;
  Close();
}

void MultipleNotEnoughWindow::TryClose() {
  if (TheWindows().CurrentWindow() == this) BaseWindow::TryClose();
}

void MultipleNotEnoughWindow::GoToBank() { BankWindow::OpenWindowOnTop(BankType::Coins, true); }

void MultipleNotEnoughWindow::OnClose() {
  Analytics::Instance->TrackMultipleNotEnoughWindow(Analytics::WindowEvent::Closed, needed_);
  answer_.Give(result);
}

}  // namespace Ostrel
