#pragma once

#include "platform/content/content.h"
#include "platform/loop/world.h"
#include "platform/ui/layout/rect_transform.h"
#include "ui/popups/base_popup.h"
#include "ui/popups/interactable_controller.h"

namespace Vestra {

// The scene of the merge game as far as popups need it, with the popups "A", "B", "Shop" and "DetailedMail".
struct PopupStage : platform::World {
  PopupStage() {
    platform::Canvas::SetScreen({1080, 1920});
    platform::SceneObject& root = platform::SceneObject::Make("Canvas");
    root.Add<platform::RectTransform>();
    container = platform::New<platform::Container>();
    container->Give(root.Add<platform::Canvas>()).Named("ViewCanvas");
    container->Bind<SceneDisposable>();
    container->Bind<InteractableController>();
    container->Bind<UIViewController>();
    views = container->Resolve<UIViewController>();
  }
  ~PopupStage() { container->Dispose(); }

  static platform::UIView& Open(std::string_view name) { return *UIViewController::ShowView(name); }
  std::string Stack() const {
    std::string names;
    for (const auto& view : views->AllStack()) names += view->ViewName() + " ";
    return names;
  }

  platform::Ptr<platform::Container> container;
  platform::Ref<UIViewController> views;

 private:
  static constexpr std::string_view popup = R"({"RectTransform": {}, "UIView": {}, "BasePopup": {}})";
  platform::GivenContent a{"templates/UI/View/View - A.json", std::string(popup)};
  platform::GivenContent b{"templates/UI/View/View - B.json", std::string(popup)};
  platform::GivenContent shop{"templates/UI/View/View - Shop.json", std::string(popup)};
  platform::GivenContent mail{"templates/UI/View/View - DetailedMail.json", std::string(popup)};
};

}  // namespace Vestra
