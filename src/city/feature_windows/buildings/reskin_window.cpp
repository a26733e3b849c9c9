/*
 * Lets the player try the looks of one building and put one on. Init lists them as ReskinItem
 * rows, and a tap on a row goes through OnSkinSelected, which moves the mark and remembers the
 * choice in selectedSkinData. The building's skin stays as it was until Choose hands that choice
 * to the SkinsController and closes the window. An empty skin pointer stands for the building's
 * own look throughout.
 */
#include "city/feature_windows/buildings/reskin_window.h"

#include "city/config/goods/skins_db.h"
#include "city/config/languages/localization.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

ReskinWindowData::ReskinWindowData(Entity& entity, bool isLocationBuildingWindow)
    : DefaultWindowInitializer(ReskinWindow::PREFAB_PATH),
      entity(entity),
      isLocationBuildingWindow(isLocationBuildingWindow) {}

DESCRIBE(ReskinItem) {
  BASE(Component);
  FIELDS(image, imageGlow, toggleImage, toggleButton, imageButton);
}

void ReskinItem::Init(const Entity& building, Ptr<Ostrel::SkinData> skin,
                      Vestra::Callback<ReskinItem&> onClick) {
  SkinData = std::move(skin);
  if (SkinData) {
    IconsManager::Instance->SetEntitySkinToImage(*image, *SkinData);
  } else {
    IconsManager::Instance->SetEntityThumbToImage(*image, building.Id());
  }
  // Two empty pointers match too, so the plain row starts out marked when the building wears no
  // skin.
  SetSelected(SkinData == building.SkinData());
  // Both buttons report the same tap. The callback is copied into the handlers because the
  // parameter is gone by the time of a click.
  for (const auto& button : {toggleButton, imageButton})
    button->OnClick.Add(this, [this, onClick] { onClick(*this); });
}

void ReskinItem::SetSelected(bool selected) {
  toggleImage->SetActive(selected);
  imageGlow->SetActive(selected);
}

DESCRIBE(ReskinWindow) {
  BASE(BaseWindow);
  FIELDS(layout, chooseButton, titleText, descrText);
}

void ReskinWindow::OpenInPlaceOfCurrent(Entity& building) {
  TheWindows().OpenWindowOnTop(PREFAB_PATH, ReskinWindowData(building, false), true);
}

void ReskinWindow::Offer(Button& skinButton, Entity& building) {
  SetShown(skinButton, TheProfile().SkinsController->CanReskin(building));
  skinButton.OnClick.Add(building, [building = Ref(building)] { OpenInPlaceOfCurrent(*building); });
}

void ReskinWindow::Init(const ReskinWindowData& given) {
  // Stored first, since AddItem reads the building from here.
  data = given;
  const Entity& building = *data->entity;
  SkinsController& skins = *TheProfile().SkinsController;
  selectedSkinData = building.SkinData();
  AddItem({});
  // The worn skin comes right after the plain look and is skipped in the loop, so it isn't listed
  // twice. With B worn and A, B, C available, the rows are plain, B, A, C.
  if (selectedSkinData) AddItem(selectedSkinData);
  for (const Ptr<SkinData>& skin : skins.GetAwailableSkinsByEntityId(building.Id())) {
    if (skin != selectedSkinData) AddItem(skin);
  }
  skins.SetSkinViewed(building);
  chooseButton->OnClick.Add(this, &ReskinWindow::Choose);
  const std::string name = Localization::GetEntityNameTag(building.Id());
  titleText->SetText(Localization::Loc(name));
  descrText->SetText(Localization::LocEx("#CHANGE_SKIN_DESC_MOBILE", JsonObject{{"building", name}}));
}

void ReskinWindow::AddItem(Ptr<SkinData> skin) {
  reskinItemList
      .emplace_back(ResourcesManagerExt::InstantiatePrefab<ReskinItem>(*ResourcesManager::Instance,
                                                                       RESKIN_ITEM_PREFAB_PATH, &*layout))
      ->Init(*data->entity, std::move(skin), {this, &ReskinWindow::OnSkinSelected});
}

void ReskinWindow::OnSkinSelected(ReskinItem& item) {
  selectedSkinData = item.SkinData;
  for (const auto& other : reskinItemList) other->SetSelected(other == &item);
}

void ReskinWindow::Choose() {
  Entity& building = *data->entity;
  SkinsController& skins = *TheProfile().SkinsController;
  // Confirming the look already worn does nothing. Going from A to B sets B, and going from A to
  // the plain row removes the skin; the two conditions can't both hold.
  if (selectedSkinData && selectedSkinData != building.SkinData()) skins.SetSkin(building, selectedSkinData);
  if (!selectedSkinData && building.SkinData()) skins.RemoveSkin(building);
  if (data->isLocationBuildingWindow) building.EntityBehaviour->EntityView->RemoveFromCulling();
  // Handlers go before the window closes, so a second tap can't apply the choice again.
  chooseButton->OnClick.Clear();
  Close();
}

}  // namespace Ostrel
