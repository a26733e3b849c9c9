#include "city/economy/currency_manager.h"

#include <algorithm>
#include <climits>
#include <cstdint>

#include "city/economy/energy.h"
#include "city/economy/inventory.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/messages/messages.h"
#include "city/net/objects/player_data.h"
#include "city/profile/profile_controller.h"
#include "core/collections/sequences.h"
#include "platform/ui/input/double_click.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

namespace {

bool IsFree(AwardType type) {
  return type == AwardType::energy && TheProfile().ProtectEnergy->ProtectEnergyIsActive.Get();
}

// Energy isn't: whoever collects or breaks stones taps fast.
bool IsMoney(AwardType type) {
  return type == AwardType::money || type == AwardType::cash || type == AwardType::material;
}

}  // namespace

CurrencyManager::CurrencyManager(const PlayerInfoData& data)
    : currenciesCount{{AwardType::money, data.Money},
                      {AwardType::cash, data.Cash},
                      {AwardType::material, data.Material},
                      {AwardType::energy, data.Energies.value().Basic.value().Energy},
                      {AwardType::expedition_energy, data.Energies.value().Expedition.value().Energy},
                      {AwardType::protectEnergy, data.ProtectEnergy.value().protectEnergy}} {}

void CurrencyManager::AddValue(AwardType currencyType, int diff, bool isMute) {
  if (const auto audio = CityAudioController::Instance; audio && !isMute)
    audio->CollectItem(currencyType, diff);
  const int before = GetCurrencyCount(currencyType);
  // More than a balance can hold is lost, on the server too.
  const int count = currenciesCount[currencyType] =
      static_cast<int>(std::clamp<std::int64_t>(std::int64_t{before} + diff, INT_MIN, INT_MAX));
  diff = count - before;
  if (before >= 0 && count < 0) {
    Report::Error(Format("GetCurrencyCount() cannot substruct {} items of type {} because its total is {}",
                         diff, NameOf(currencyType), before));
  }
  if (diff == 0) return;
  if (diff < 0 && IsMoney(currencyType)) DoubleClick::CountsOnce();
  OnCurrencyCountChanged(currencyType, count, diff);
  changes_.Send({currencyType, count, diff});
}

int CurrencyManager::GetResourceCount(const ResourceType& type) const {
  if (Handles(type.Type)) return GetCurrencyCount(type.Type);
  if (type.Type == AwardType::item) return TheInventory().GetItemCount(type.Id.value());
  Raise("CurrencyManager: GetResourceCount: not implemented for {}", type.ToString());
}

bool CurrencyManager::HaveResource(const Resource& resource, bool openNotEnoughWindow) {
  if (HaveResource(resource)) return true;
  if (openNotEnoughWindow && Handles(resource.Type))
    TryToBuyResIfNotEnough({New<Resource>(resource.Type, resource.Count())}, true, PriceAlwaysHolds());
  return false;
}

bool CurrencyManager::HaveResource(const Resource& resource) const {
  if (!Handles(resource.Type) && resource.Type != AwardType::item) {
    Report::Error("CurrencyManager: HaveResource: wrong argument " + resource.ResourceType().ToString());
    return false;
  }
  return IsFree(resource.Type) || GetResourceCount(resource.ResourceType()) >= resource.Count();
}

bool CurrencyManager::HaveResources(const Resources& resources) const {
  return std::ranges::all_of(Resource::MergeResources(resources),
                             [this](const auto& one) { return HaveResource(*one); });
}

void CurrencyManager::UseResource(const Resource& resource, bool show) {
  if (resource.Count() == 0 || IsFree(resource.Type)) return;
  if (Handles(resource.Type)) {
    AddValue(resource.Type, -resource.Count());
  } else if (resource.Type == AwardType::item) {
    TheInventory().AddItem(resource.ResourceType().Id.value(), -resource.Count());
  } else {
    Raise("CurrencyManager: UseResource: not implemented for {}", resource.ToString());
  }
  if (show) PictureCanvasMessage::CreateResourseMsg(resource, false);
}

Stream<int> CurrencyManager::ObserveResourceCount(const ResourceType& type) {
  if (!Handles(type.Type) && type.Type != AwardType::item) {
    return Failed<int>(std::make_exception_ptr(
        Error("CurrencyManager: ObserveResourceCount: not implemented for " + type.ToString())));
  }
  const SignalStream changes =
      Handles(type.Type)
          ? changes_.Values()
                .Filter([type](const auto& change) { return change.currencyType == type.Type; })
                .Signal()
          : TheInventory()
                .ItemCountChangedObservable()
                .Filter([type](const auto& change) { return change.ItemId == type.Id; })
                .Signal();
  return changes.StartWith(Nothing()).Map(
      [self = Ref(*this), type](Nothing) { return self->GetResourceCount(type); });
}

Stream<bool> CurrencyManager::ObserveHaveResource(const Resource& resource) {
  return ObserveResourceCount(resource.ResourceType()).Map([needed = resource.Count()](int count) {
    return count >= needed;
  });
}

Stream<bool> CurrencyManager::ObserveHaveResources(const Resources& resources) {
  std::vector<Stream<bool>> each;
  for (const auto& resource : resources) each.push_back(ObserveHaveResource(*resource));
  return LatestOfAll(std::move(each)).Map([](const std::vector<bool>& have) {
    return !Vestra::Contains(have, false);
  });
}

CurrencyManager& TheCurrencies() { return *ProfileController::Instance->CurrencyManager; }

}  // namespace Ostrel
