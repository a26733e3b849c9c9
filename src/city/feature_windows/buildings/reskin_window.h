/*
 * Declares the window that changes a building's look, the data it opens with and the row it shows
 * for a look. The rows hold a skin and draw their mark, while the window decides which of them is
 * marked and applies the choice.
 */
#pragma once

#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class Entity;
class SkinData;

struct ReskinWindowData : DefaultWindowInitializer {
  ReskinWindowData(Entity& entity, bool isLocationBuildingWindow);

  platform::Ref<Entity> entity;
  bool isLocationBuildingWindow;  // the building is seen in a preview
};

// One look of a building.
class ReskinItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ReskinItem>);

  void Init(const Entity& building, platform::Ptr<Ostrel::SkinData> skin,
            Vestra::Callback<ReskinItem&> onClick);
  // Changes the drawing alone; the choice itself is kept by the window.
  void SetSelected(bool selected);

  platform::Ptr<Ostrel::SkinData> SkinData;  // empty: the building's own look

 private:
  platform::Ref<platform::Image> image;
  platform::Ref<platform::SceneObject> imageGlow, toggleImage;
  platform::Ref<platform::Button> toggleButton, imageButton;
};

class ReskinWindow final : public BaseWindow, public IWindowFromData<ReskinWindowData> {
 public:
  static void Describe(platform::Description<ReskinWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ReskinWindow/ReskinWindow";
  static constexpr std::string_view RESKIN_ITEM_PREFAB_PATH = "Prefabs/UI/Windows/ReskinWindow/ReskinItem";

  static void OpenInPlaceOfCurrent(Entity& building);
  // Shows the button when the building can be dressed, and lets it lead here.
  static void Offer(platform::Button& skinButton, Entity& building);

  using BaseWindow::Init;
  void Init(const ReskinWindowData& given) override;

 private:
  // Needs data to be set, as the row is built for its building.
  void AddItem(platform::Ptr<SkinData> skin);
  void OnSkinSelected(ReskinItem& item);
  void Choose();

  platform::Ref<platform::SceneObject> layout;
  platform::Ref<platform::Button> chooseButton;
  platform::Ref<platform::Text> titleText, descrText;

  std::vector<platform::Ref<ReskinItem>> reskinItemList;
  // The look marked now, not yet the one worn; empty means the building's own.
  platform::Ptr<SkinData> selectedSkinData;
  // Empty until Init. The methods that build rows and apply the choice read it unchecked, so Init
  // has to come first.
  std::optional<ReskinWindowData> data;
};

}  // namespace Ostrel
