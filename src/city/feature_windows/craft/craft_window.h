#pragma once

#include "city/config/goods/craft_db.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"
#include "platform/motion/tweens/tween.h"

namespace Ostrel {

class CraftEntity;
class LocalizationComponent;
class ProductionQueuePanel;
class TileList;

struct CraftWindowData : DefaultWindowInitializer {
  explicit CraftWindowData(CraftEntity& entity);
  platform::Ptr<CraftEntity> Entity;
};

// The recipes of a workshop, and its queue.
class CraftWindow final : public BaseWindow, public IWindowFromData<CraftWindowData>, public IEntityWindow {
 public:
  static void Describe(platform::Description<CraftWindow>);
  using Data = CraftWindowData;

  // Points at a recipe until one is created, or at what it still lacks.
  class TutorialStep final : public WindowedTutorialStep {
   public:
    TutorialStep(int craftId, std::string_view entityWindowPrefix)
        : WindowedTutorialStep(GetPrefabPath(entityWindowPrefix)), craftId(craftId) {}

   private:
    void OnStartWindowStep() override;
    void OnEndStep() override;

    const int craftId;
    platform::Ptr<platform::Tie> creating_;
  };

  static std::string GetPrefabPath(std::string_view windowPrefix);
  static void Open(CraftEntity& entity);

  using BaseWindow::Init;
  void Init(const Data& data) override;
  int EntityId() const override;
  std::optional<TrackData> GetTrackData() const override {
    return TrackData{FirstSessionTrackName::craft, EntityId()};
  }
  platform::Event<> OnCreate;  // a create button was pressed

 private:
  void UpdateState();
  void OnCraftItemCreate(CraftData& recipe);
  void ShowQueueIsFull();

  platform::Ref<LocalizationComponent> titleTextField, emptyMessage;
  platform::Ref<platform::Button> SkinButton;
  platform::Ref<ProductionQueuePanel> queuePanel;
  platform::Ref<platform::CanvasGroup> emptyContainer;
  platform::Ref<TileList> ListView;

  platform::Ptr<CraftEntity> entity_;
  Crafts crafts;
  platform::Tween queueFullTween;
};

}  // namespace Ostrel
