/*
 * Declares the tile for one production and the window that lists them. The window hands each tile
 * a production and a callback through ProductionItem::Init; a tap brings that production back to
 * the window, which handles payment and start.
 */
#pragma once

#include <map>

#include "city/config/goods/production.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class ProductionEntity;
class TileList;

// One thing that a factory can make.
class ProductionItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ProductionItem>);

  void Init(Production& shown, Vestra::Callback<Production&> onClick);
  // Needs Init to have run, as both the production and the callback come from there.
  void OnClick() { callback(*production); }
  // Lets the window point a tutorial at the button without owning the tile's parts.
  platform::Button& BuyButton() const { return *buyButton; }

 private:
  void ShowHeldCount();

  platform::Ref<platform::Image> Image;
  platform::Ref<platform::Text> Name, Count, Time;
  platform::Ref<platform::SceneObject> Overlay, InfoPanel, priceLayout;
  platform::Ref<LocalizationComponent> LevelField;
  platform::Ref<platform::Button> buyButton;

  platform::Ptr<Production> production;
  Vestra::Callback<Production&> callback;
};

// What an idle factory can make. The player chooses and pays.
class ProductionWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<ProductionEntity>> {
 public:
  static void Describe(platform::Description<ProductionWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ProductionWindow/ProductionWindow";

  static void AddToQueue(ProductionEntity& entity);

  using BaseWindow::Init;
  void Init(const platform::Ptr<ProductionEntity>& entity) override;
  std::optional<TrackData> GetTrackData() const override;
  void SetTutorial(WindowedTutorialStep& step, int productionId, TutorialStepInfo) override;
  void UnSetTutorial(WindowedTutorialStep&, int, TutorialStepInfo) override;

 private:
  void OnElementClickCallBack(Production& production);
  void OnClose() override;

  // Shared by the windows and kept in memory only, so it lasts until the program ends. Two
  // buildings with the same id share one entry.
  static inline std::map<int, int> lastPageVisited;  // the row, by the kind of building

  platform::Ref<platform::Text> Capture;
  platform::Ref<TileList> ListView;

  platform::Ptr<ProductionEntity> productionEntity;
  // The order matters: an index here is also the row in ListView.
  std::vector<platform::Ptr<Production>> productions;
  // Set between SetTutorial and UnSetTutorial, and empty otherwise.
  platform::Ref<WindowedTutorialStep> tutorialStep;
};

}  // namespace Ostrel
