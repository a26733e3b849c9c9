/*
 * Declares two award windows and the data that opens each of them. The data passes the prefab path
 * to its base, so one window class can serve several looks, and the windows keep what they need of
 * it until OnClose, where the profile gets the awards. For a chest, the window's animation decides
 * when the flight begins, through a small component with an event.
 */
#pragma once

#include "city/config/resource.h"
#include "city/windows/base_window.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class Template;
}

// What a purchase in the bingo shop has brought. The player gets it when the window closes.
namespace Ostrel {

class BingoShopPromotion;
class LocalizationComponent;
class ResourceCounter;
class ResourceElement;

struct BingoShopChestAwardData : DefaultWindowInitializer {
  BingoShopChestAwardData(Ostrel::Resources awards, std::vector<ResourceType> resources,
                          std::string_view prefabPath, Vestra::Callback<> onClose = {})
      : DefaultWindowInitializer(prefabPath),
        Awards(std::move(awards)),
        Resources(std::move(resources)),
        OnClose(std::move(onClose)) {}
  // Lists the types of the awards themselves, in their order, as the ones to have counters.
  BingoShopChestAwardData(const Ostrel::Resources& awards, std::string_view prefabPath,
                          Vestra::Callback<> onClose = {});

  Ostrel::Resources Awards;
  std::vector<ResourceType> Resources;  // that have counters
  // Called after the awards have been added to the profile.
  Vestra::Callback<> OnClose;
};

// For the window's animation to call.
class BingoShopChestAwardAnim final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoShopChestAwardAnim>);

  // The window subscribes in Init; until this fires nothing flies, and the window does not close
  // by itself.
  platform::Event<> OnStartFlying;
  void StartFlying() { OnStartFlying(); }
};

// The awards appear, fly to where they count, and it closes by itself.
class BingoShopChestAwardWindow final : public BaseWindow, public IWindowFromData<BingoShopChestAwardData> {
 public:
  static void Describe(platform::Description<BingoShopChestAwardWindow>);
  using Data = BingoShopChestAwardData;

  using BaseWindow::Init;
  void Init(const Data& given) override;

 private:
  void OnClose() override;
  void CreateCounters();
  void FlyToCounters();
  platform::Vector3 GetDestination(const ResourceElement& element) const;

  platform::Ref<BingoShopChestAwardAnim> anim;
  platform::Ref<platform::SceneObject> countersLayout;
  std::vector<platform::Ref<ResourceElement>> awardElements;
  platform::Ptr<platform::Template> counterPrefab;
  float flyDuration = 1;

  // Empty until Init; CreateCounters and OnClose read it without a check, so Init must come first.
  std::optional<Data> data;
  // Kept so that OnClose can stop a flight under way.
  platform::Tween flyTween;
  // Without cash, whose counter is made but hidden.
  std::vector<platform::Ref<ResourceCounter>> counters;  // that are flown to
};

struct BingoShopPurchaseData : DefaultWindowInitializer {
  BingoShopPurchaseData(std::string headerTag, Ostrel::Resources resources,
                        const BingoShopPromotion& promotion);

  std::string HeaderTag;
  Ostrel::Resources Resources;
};

// Thanks for a purchase in the store.
class BingoShopPurchaseWindow final : public BaseWindow, public IWindowFromData<BingoShopPurchaseData> {
 public:
  static void Describe(platform::Description<BingoShopPurchaseWindow>);
  using Data = BingoShopPurchaseData;

  using BaseWindow::Init;
  void Init(const Data& given) override;

 private:
  void OnClose() override;

  platform::Ref<LocalizationComponent> headerTextField, descrTextField;
  std::vector<platform::Ref<ResourceElement>> awards;
  // Held from Init on, since the profile gets it only at closing.
  Resources bought_;
};

}  // namespace Ostrel
