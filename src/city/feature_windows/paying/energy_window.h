#pragma once

#include "city/windows/base_window.h"
#include "telemetry/ads/show_ad_manager.h"

namespace platform {
class Text;
}

namespace Ostrel {

class Energy;
class ItemData;

struct EnergyWindowData : DefaultWindowInitializer {
  explicit EnergyWindowData(Ostrel::Energy& energy, std::optional<int> needCount = {},
                            Vestra::Callback<> callback = {});
  static std::string_view GetPrefab(const Ostrel::Energy& energy);

  platform::Ref<Ostrel::Energy> Energy;
  std::optional<int> NeedCount;  // of the deed that has to wait
  Vestra::Callback<> Callback;   // when the window has closed

  void OnDropped() const { Callback(); }
};

// What the windows of both pools offer: energy for a film.
class BaseEnergyWindow : public BaseWindow, public IWindowFromData<EnergyWindowData> {
 public:
  static void Describe(platform::Description<BaseEnergyWindow>);
  using Data = EnergyWindowData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void ShowAds();

 protected:
  virtual void UpdateState() {}
  void Lock();  // while something is on its way
  void Unlock();
  void OnClose() override { callback(); }

  platform::Ref<Energy> energy;

 private:
  void OnShowAdResult(Vestra::ShowResult result, std::optional<ShowAdResponse> response);

  platform::Ref<platform::SceneObject> loader;
  Vestra::Callback<> callback;
};

// Also what the pool lacks for diamonds, and the drinks of the inventory.
class EnergyWindow final : public BaseEnergyWindow {
 public:
  static void Describe(platform::Description<EnergyWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/EnergyWindow";

  using BaseEnergyWindow::Init;
  void Init(const Data& data) override;
  void Buy();
  void OpenInventory();
  void AskFriends();
  std::optional<TrackData> GetTrackData() const override {
    return TrackData{FirstSessionTrackName::insufficiently_energy};
  }

 private:
  void UpdateState() override;
  int MissingEnergy() const;
  void OnUpdate() override { ShowAdOffer(); }
  void ShowAdOffer();

  platform::Ref<platform::Text> priceTextField, energyCount, adAwardTimer, count, text;
  platform::Ref<platform::SceneObject> adAwardBuyPanel;
  platform::Ref<platform::Button> inventoryButton, buyButton;
  int needCount = 0;
  platform::Ptr<ItemData> fullEnergyItem;
};

}  // namespace Ostrel
