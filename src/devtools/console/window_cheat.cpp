/*
 * Fills a cheat shop with one row for each item, building or decoration of the asked kind, and
 * filters the rows by their text. Show passes the data to the window manager, and Init builds the
 * rows before Search runs over them. Each row keeps a Ref to its window, so that a purchase can
 * close it. The last searches and the close-on-buy choice are static and outlast the window.
 */
#include "devtools/console/window_cheat.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_tables.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "devtools/console/arguments.h"
#include "platform/object/described.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(WindowCheat) {
  BASE(BaseWindow);
  FIELDS(contentList, closeOnBuyToggle, searchInputField);
  OPERATIONS(Search);
}

DESCRIBE(CheatWindowElement) {
  BASE(Component);
  FIELDS(iconImage, nameTextField, buyButton, countInputField);
  OPERATIONS(OnClickBuy);
}

void WindowCheat::Show(const WindowCheatData& data) {
  TheWindows().OpenWindowOnTop("Prefabs/UI/Windows/Cheat/WindowCheat", data);
}

void WindowCheat::Init(const WindowCheatData& data) {
  BaseWindow::Init();
  windowType = data.WindowType;
  const DataBaseController& tables = TheDataBase();
  if (windowType == CheatTypeWindow::items) {
    for (const auto& item : tables.ItemsDB->GetAllItems(data.ItemSource))
      InstantiateElement().Init(*item, *this);
  } else {
    const bool isDecor = windowType == CheatTypeWindow::decor;
    for (const auto& [_, entity] : isDecor ? tables.DecorDb->DecorData : tables.BuildingsDb->BuildingsData)
      InstantiateElement().Init(*entity, *this);
  }
  closeOnBuyToggle->SetOnSilently(closeOnBuy);
  // A row with an entity closes the window whatever the toggle says, so the toggle is shown for
  // items alone.
  closeOnBuyToggle->Object().Parent()->SetActive(windowType == CheatTypeWindow::items);
  closeOnBuyToggle->OnValueChanged.Add(this, [](bool on) { closeOnBuy = on; });
  // The first time a kind is opened, operator[] makes an empty entry. Search reads the text back
  // from the field, so the field has to be set first.
  searchInputField->SetText(lastSearches[windowType]);
  Search();
}

CheatWindowElement& WindowCheat::InstantiateElement() {
  return *elements.emplace_back(ResourcesManagerExt::InstantiatePrefab<CheatWindowElement>(
      *ResourcesManager::Instance, "Prefabs/UI/Windows/Cheat/CheatWindowElement", contentList.Get()));
}

void WindowCheat::Search() {
  // Kept in small letters: "Oak" comes back as "oak" when the window is opened again. An empty
  // search shows all rows.
  const std::string& wanted = lastSearches[windowType] = InSmallLetters(searchInputField->GetText());
  for (const auto& row : elements) row->Object().SetActive(InSmallLetters(row->NameText()).contains(wanted));
}

// --- A row

void CheatWindowElement::Init(const ItemData& item, WindowCheat& owner) {
  window = owner;
  itemId = item.Id;
  Object().SetName(item.Model);
  IconsManager::Instance->SetItemIconToImage(*iconImage, item.Id);
  Show(Localization::Loc(Localization::GetItem(item.Id)), item.Id, static_cast<bool>(item.Price));
}

void CheatWindowElement::Init(EntityData& entity, WindowCheat& owner) {
  window = owner;
  // Must be set before Show, which hides the count field when there is an entity.
  entityData = entity;
  Object().SetName(entity.ViewData.Model);
  IconsManager::Instance->SetEntityThumbToImage(*iconImage, entity.Id);
  // CanBuildMore is asked only when there is ShopData. The answer is taken once and does not
  // change while the row stands.
  Show(Localization::GetEntityName(entity.Id), entity.Id, entity.ShopData && OwnCity().CanBuildMore(entity));
}

void CheatWindowElement::Show(const std::string& name, int id, bool canBuy) {
  // The id is part of the searched text: "Oak (12)" is found by "oak" and by "(12)", while "12"
  // would also find 112.
  nameTextField->SetText(Format("{} ({})", name, id));
  buyButton->Object().SetActive(canBuy);
  countInputField->Object().SetActive(canBuy && !entityData);
}

const std::string& CheatWindowElement::NameText() const { return nameTextField->GetText(); }

void CheatWindowElement::OnClickBuy() {
  if (entityData) {
    TheMap().EntityPlaceManager->PlaceEntityFromShop(*entityData);
    return window->Close();
  }
  const std::string& typed = countInputField->GetText();
  // An empty field buys one and "3" buys three. Text that gives no number becomes 0 and, like a
  // negative count, buys nothing.
  const int count = typed.empty() ? 1 : Arguments::IntIfAny(typed).value_or(0);
  if (count < 1) return;
  const auto onResult = [this](BuyResult result) {
    // The toggle is read when the result arrives, not at the click. Any other result leaves the
    // window open.
    if (result == BuyResult::Success && WindowCheat::CloseOnBuy()) window->Close();
  };
  TheCurrencies().TryToBuyItem(itemId, count, true, {this, onResult});
}

}  // namespace Ostrel
