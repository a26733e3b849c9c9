#pragma once

#include "city/feature_windows/paying/energy_window.h"
#include "core/time/timer_manager.h"

namespace platform {
class Image;
class Template;
}  // namespace platform

namespace Ostrel {

class DayliExpeditionFreeEnergy;
class EnergyWidget;
class TimerBehaviour;

class ExpeditionEnergyItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ExpeditionEnergyItem>);

  void Init(const ItemData& energyItem, Vestra::Callback<platform::Vector3> onClick, bool isBestPrice);

 private:
  platform::Ref<platform::Text> text, amount, price;
  platform::Ref<platform::Image> icon;
  platform::Ref<platform::SceneObject> bestPrice;
  platform::Ref<platform::Button> button;
};

// A row with a button, or with the time until that is back.
class ExpeditionEnergyOffer : public platform::Component {
 public:
  static void Describe(platform::Description<ExpeditionEnergyOffer>);

 protected:
  virtual void UpdateView() = 0;
  void Show(bool isDue, Vestra::TimerManager::IReadOnlyTimer* next);

  platform::Ref<platform::Button> button;

 private:
  platform::Ref<TimerBehaviour> timer;
  platform::Ref<platform::SceneObject> awaitGO;
  platform::Ptr<platform::Tie> waiting_;
};

class ExpeditionEnergyAdvertisementItem final : public ExpeditionEnergyOffer {
 public:
  static void Describe(platform::Description<ExpeditionEnergyAdvertisementItem>);

  void Init(Energy& pool, Vestra::Callback<> onClick);

 private:
  void UpdateView() override;

  platform::Ref<Energy> energy;
};

class ExpeditionEnergyFreeItem final : public ExpeditionEnergyOffer {
 public:
  static void Describe(platform::Description<ExpeditionEnergyFreeItem>);

  void Init(DayliExpeditionFreeEnergy& portion, Vestra::Callback<platform::Vector3> onClick);

 private:
  void UpdateView() override;

  platform::Ref<DayliExpeditionFreeEnergy> daily;
};

// Expedition energy for diamonds, for a film, and once a day for nothing. It flies into the window's own
// counter.
class ExpeditionEnergyWindow final : public BaseEnergyWindow {
 public:
  static void Describe(platform::Description<ExpeditionEnergyWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/SaleChain/AdventureSaleEnergy/AdventureSaleEnergyWindow";

  using BaseEnergyWindow::Init;
  void Init(const Data& data) override;

 private:
  void AddItemsForSale();
  void Buy(platform::Ptr<ItemData> itemData, platform::Vector3 buttonPos);
  void GiveFreeEnergy(platform::Vector3 buttonPos);
  static void Give(const platform::Ref<ExpeditionEnergyWindow>& window, const Resources& awards,
                   platform::Vector3 buttonPos);
  void OnClose() override;

  platform::Ptr<platform::Template> itemPrefab;
  platform::Ref<platform::SceneObject> panel;
  platform::Ref<ExpeditionEnergyAdvertisementItem> advertisementItem;
  platform::Ref<ExpeditionEnergyFreeItem> freeItem;
  platform::Ref<EnergyWidget> energyWidget;
};

// Makes the energy widget beside it that of the expeditions.
class ExpeditionEnergyWidgetSetup final : public platform::Component {
 public:
  static void Describe(platform::Description<ExpeditionEnergyWidgetSetup>);

 private:
  void OnStart() override;
};

}  // namespace Ostrel
