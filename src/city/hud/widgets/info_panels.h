/*
 * Declares tooltip panels built on TooltipPanel, together with the row and page components that
 * two of them hold. The content goes in through Init, next to the buttons the panel belongs to,
 * while the widgets are private Ref fields and each class has its own Describe. The paged panel
 * differs: it has no Init of its own and works from OnWake and OnEnable. The blueprint panel
 * differs too, as a static function creates it and it does work in OnUpdate.
 */
#pragma once

#include "city/config/resource.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class Button;
class Image;
class PageView;
class RectTransform;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class ResourceElement;

// Small panels that windows open over a button.

class ProfitTooltipItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ProfitTooltipItem>);
  void Init(const EntityData& entity);

 private:
  platform::Ref<LocalizationComponent> title, decorPanelText, timePanelText;
  platform::Ref<platform::SceneObject> decorPanel, timePanel, profitsLayout;
  platform::Ref<ResourceElement> profitElement;
};

// What each of several buildings or decorations brings.
class ProfitTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<ProfitTooltip>);
  using TooltipPanel::Init;
  // The using-declaration before this line keeps the inherited Init overloads callable, since a
  // new Init in a derived class would otherwise hide them.
  void Init(const std::vector<EntityResource>& offeredEntities, const OpenButtons& openButtons);

 private:
  platform::Ref<platform::SceneObject> entityListingLayout;
  platform::Ref<ProfitTooltipItem> itemPrefab;
};

// What one building brings.
class DropTooltip : public TooltipPanel {
 public:
  static void Describe(platform::Description<DropTooltip>);
  using TooltipPanel::Init;
  // Virtual because the variant with an image replaces it, so a call through a DropTooltip
  // reference runs the version of the actual object.
  virtual void Init(const EntityData& entityData, const OpenButtons& openButtons);

 private:
  platform::Ref<LocalizationComponent> entityTitle;
  platform::Ref<platform::SceneObject> dropInfo, layout, layoutItem;
  platform::Ref<platform::Text> dropInfoText;
};

class DropTooltipWithEntity final : public DropTooltip {
 public:
  static void Describe(platform::Description<DropTooltipWithEntity>);
  using DropTooltip::Init;
  void Init(const EntityData& entityData, const OpenButtons& openButtons) override;

 private:
  platform::Ref<platform::Image> image;
};

class MessageTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<MessageTooltip>);
  using TooltipPanel::Init;
  void Init(std::string_view langKey, const OpenButtons& openButtons);

 private:
  platform::Ref<LocalizationComponent> textField;
};

class PagedHintTooltipPage final : public platform::Component {
 public:
  static void Describe(platform::Description<PagedHintTooltipPage>);
  // Public because the page has no methods of its own, so whatever holds it works on the dots and
  // the button directly.
  platform::Ref<platform::SceneObject> dotOn, dotOff;
  platform::Ref<platform::Button> dotButton;
};

// Pages that turn by a swipe, by arrows or by their dots.
class PagedHintTooltip : public TooltipPanel {
 public:
  static void Describe(platform::Description<PagedHintTooltip>);

 protected:
  void OnWake() override;
  // Runs at each enabling, so a panel that is shown again starts at its first page and not at the
  // one last seen.
  void OnEnable() override { ShowPage(0); }

 private:
  void ScrollToPage(int index);
  void ShowPage(int index);

  platform::Ref<platform::PageView> swipeRect;
  platform::Ref<platform::Button> prevPageButton, nextPageButton;
  std::vector<platform::Ref<PagedHintTooltipPage>> pages;
  // Counts from zero, as the call with 0 in OnEnable does.
  int pageIndex = 0;
};

// An item with a button, above the button that it belongs to and no longer than that.
class BlueprintTooltipPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<BlueprintTooltipPanel>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/BlueprintTooltipPanel";
  // The action may be left out, in which case an empty callback is passed.
  static BlueprintTooltipPanel& CreateTooltip(platform::SceneObject& hintButton, const Resource& item,
                                              float hintTrianglePosX, Vestra::Callback<> buttonAction = {});

  using TooltipPanel::Init;
  void Init(const Resource& item, platform::SceneObject& pointedAt, float hintTrianglePosX,
            platform::SceneObject& openButton, Vestra::Callback<> buttonAction);

 private:
  void OnUpdate() override;

  platform::Ref<platform::SceneObject> parent;
  platform::Ref<platform::Button> button;  // may be empty
  platform::Ref<platform::Image> itemIcon;
  platform::Ref<platform::RectTransform> hintTriangle;
};

}  // namespace Ostrel
