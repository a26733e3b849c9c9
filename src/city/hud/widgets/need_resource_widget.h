#pragma once

#include "city/config/resource.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "platform/scenes/template.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;

// Tells where something that is lacking comes from, and offers to show the way.
class NeedResourceTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<NeedResourceTooltip>);
  using TooltipPanel::Init;
  void Init(platform::Ptr<Resource> needed, const OpenButtons& openButtons);

  Ostrel::ResourceType ResourceType() const { return resource->ResourceType(); }
  platform::Ref<platform::Button> showButton;

 private:
  platform::Ref<LocalizationComponent> hintTextField;
  platform::Ptr<Resource> resource;
};

// What a task needs of one resource, against what the player has at this moment.
class NeedResourceWidget final : public platform::Component {
 public:
  static void Describe(platform::Description<NeedResourceWidget>);
  void Init(platform::Ptr<Resource> needResource);
  bool IsReady() const { return isReady_; }

 private:
  void ShowCount(int have);
  void OpenTooltip();

  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::Text> countTextField;
  platform::Ref<platform::SceneObject> checkMark, helpSign, tooltipLayout;
  platform::Ref<platform::Button> tooltipButton;
  platform::Ptr<platform::Template> tooltipPrefab;
  platform::Color enoughColor{0.77f, 0.9f, 0.27f}, noEnoughColor{1, 0.92f, 0.016f};

  platform::Ptr<Resource> resource;
  platform::Ptr<platform::Tie> counts_;
  bool isReady_ = false;
};

}  // namespace Ostrel
