/*
 * Fills the pages of the shop with tiles and looks after their scroll position, hint button and
 * tutorial pointer. Init sets the page, and UpdateEntities then asks the virtual GetEntities for
 * the offers and the virtual SavedState for a position, which is how decorations apply their tag
 * without a list of their own. Positions and the chosen tag are static, so they outlive the
 * panels. SetTutorial locks the list around one tile until UnsetTutorial releases it.
 */
#include "city/feature_windows/shop/category_panels.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/shop/shop_tiles.h"
#include "city/hud/audio/audio_clip_type.h"
#include "city/hud/ui_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ShopHintPanel) {
  BASE(TooltipPanel);
  FIELDS(text);
}
DESCRIBE(CategoryPanel) {
  BASE(Component);
  FIELDS(Title, ItemsList, shopHintButton);
  OPERATIONS(ShowHint);
}
DESCRIBE(DecorCategoryPanel::Filter) { FIELDS(tag, toggle, notifier); }
DESCRIBE(DecorCategoryPanel) {
  BASE(CategoryPanel);
  FIELDS(Tags, filters, all);
  OPERATIONS(ShowAll);
}
DESCRIBE(BlueprintCategoryPanel) {
  BASE(CategoryPanel);
  FIELDS(normalBlueprintCount, glodBlueprintCount);
}

// --- Hints

namespace {

struct PageHint {
  ShopPage page;
  std::string_view alias = {}, key = {};
};

constexpr PageHint kPageHints[] = {
    {ShopPage::houses, "ShopHintResidences", "#SHOP_INFO_RESIDENCES"},
    {ShopPage::entertainment, "ShopHintEntertainment", "#SHOP_INFO_ENTERTAINMENT"},
    {ShopPage::productions, "ShopHintProduction", "#SHOP_INFO_PRODUCTION"},
    {ShopPage::business, "ShopHintBusiness", "#SHOP_INFO_BUSINESS"},
    {ShopPage::administrative, "ShopHintInfrastructure", "#SHOP_INFO_IFRASTRACTURE"},
    {ShopPage::decor, "ShopHintDecor", "#SHOP_INFO_ROADS_AND_DECORATIONS"},
};

// A page without a row, such as wonders, gets an empty alias and key. CategoryPanel::Init then
// hides the hint button, and Create makes no panel.
PageHint HintOf(ShopPage page) {
  const auto found = std::ranges::find(kPageHints, page, &PageHint::page);
  return found == std::end(kPageHints) ? PageHint{page} : *found;
}

}  // namespace

std::string_view ShopHintPanel::GetAliasFromShopPage(ShopPage page) { return HintOf(page).alias; }
std::string_view ShopHintPanel::ShopPageToHintString(ShopPage page) { return HintOf(page).key; }

Ref<ShopHintPanel> ShopHintPanel::Create(SceneObject& openButton, ShopPage page, std::string_view textKey) {
  const std::string_view alias = GetAliasFromShopPage(page);
  if (alias.empty()) return {};
  openButton.MoveLast();  // its neighbours would cover the panel
  const auto panel = ResourcesManagerExt::InstantiatePrefab<ShopHintPanel>(
      *ResourcesManager::Instance, Format("{}{}", PREFAB_PATH, alias), &openButton);
  panel->Init({openButton});
  panel->text->SetText(Localization::Loc(textKey));
  return panel;
}

// --- A page

std::string_view CategoryPanel::ShopPageToString(ShopPage page) {
  if (page == ShopPage::NEW || page == ShopPage::mapobjects) return {};
  return page == ShopPage::wonders ? "#BLUEPRINT_STORE" : "#MOBILE_SHOP";
}

// shopPage is set first, for both the offers and the saved position are looked up by it. The
// position of the former page has to be stored with SaveState before this call, or it would go
// under the new page.
void CategoryPanel::Init(ShopPage page, bool resetPos) {
  shopPage = page;
  Title->SetText(Localization::Loc(ShopPageToString(page)));
  shopHintButton->SetActive(!ShopHintPanel::ShopPageToHintString(page).empty());
  UpdateEntities(resetPos);
}

void CategoryPanel::UpdateEntities(bool resetPos) {
  entities = GetEntities();
  const auto fill = [this](EntityItem& tile, int index) {
    tile.Init(*entities[index]);
    OnTileShown();
  };
  // The list gets no position if resetPos is set, nor for a page that was never saved, whose entry
  // is still empty.
  ItemsList->Show<EntityItem>(this, entities.size(), fill, resetPos ? std::nullopt : SavedState());
}

std::optional<ExtListView::State>& CategoryPanel::SavedState() const {
  static std::map<ShopPage, std::optional<ExtListView::State>> states;
  return states[shopPage];
}

void CategoryPanel::SaveState() {
  // Before the first Init, or on a page without offers, there is no position to keep, and the
  // older one stays.
  if (ItemsList && !entities.empty()) SavedState() = ItemsList->GetState();
}

void CategoryPanel::ShowHint() {
  ShopHintPanel::Create(*shopHintButton, shopPage, ShopHintPanel::ShopPageToHintString(shopPage));
}

void CategoryPanel::SetTutorial(WindowedTutorialStep& step, int entityId, bool hand) {
  const auto found = std::ranges::find(entities, entityId, &EntityData::Id);
  if (found == entities.end())
    return step.AssertAndEnd(Format("the shop does not offer entity {}", entityId));
  EntityItem& target = *ItemsList->Reveal(static_cast<int>(found - entities.begin())).Find<EntityItem>();
  if (!target.IsTouchable()) return step.EndCurrentTutorial();  // it says what is missing
  ItemsList->SetEnabled(false);
  for (const auto& tile : Object().FindAllBelow<EntityItem>()) tile->EnableInactiveOverlay(&*tile != &target);

  step.UnlockChildren({target.Object()});
  // From its side: above the button stands what the building brings, and in its middle the price.
  PointAt(step, *target.BuyButton, {.side = 90, .hand = hand, .area = target.Object()});
  if (hand)
    TheTutorials().Hole->SetArrowHolderPos(RectTransform::Of(target.BuyButton->Object()), {0.8f, 0.5f});
  tutorialClick_ = target.OnClicked.Add(step, &TutorialStep::Finish);
}

void CategoryPanel::UnsetTutorial() {
  // SetTutorial sets tutorialClick_ last, so if it ended early nothing was locked and nothing has
  // to be undone.
  if (!tutorialClick_) return;
  std::exchange(tutorialClick_, {})->Cut();
  ItemsList->SetEnabled(true);
  for (const auto& tile : Object().FindAllBelow<EntityItem>()) tile->EnableInactiveOverlay(false);
}

// --- Decorations

void DecorCategoryPanel::OnWake() {
  for (const Filter& filter : filters)
    filter.toggle->OnValueChanged.Add(this, [this, tag = filter.tag](bool isOn) { Toggle(tag, isOn); });
}

void DecorCategoryPanel::Init(ShopPage page, bool resetPos) {
  // The tag has to be settled before the base class fills the list, as GetEntities and SavedState
  // both read it. The toggles are set silently, or a change would run Toggle and fill the list
  // once more.
  if (resetPos) decorTag.reset();
  for (const Filter& filter : filters) filter.toggle->SetOnSilently(filter.tag == decorTag);
  CategoryPanel::Init(page, resetPos);
  UpdateWayBack();
}

void DecorCategoryPanel::Toggle(DecorTag tag, bool isOn) {
  // Going from one tag to another also reports the old toggle as off. While another is on, that
  // report is skipped and the one for the new tag fills the list; with none on, the filter is
  // dropped.
  if (!isOn && Tags->AnyOn()) return;
  decorTag = isOn ? std::optional(tag) : std::nullopt;
  decorState.reset();
  UpdateEntities(true);
  UpdateWayBack();
  PlayCitySound(AudioClipType::ShopTransition);
}

void DecorCategoryPanel::ShowAll() {
  for (const Filter& filter : filters) filter.toggle->SetOn(false);
}

void DecorCategoryPanel::UpdateWayBack() {
  constexpr std::size_t kOneRow = 2;
  // With a tag that leaves 2 offers the button shows, with 3 it is hidden; without a tag there is
  // nothing to go back from.
  all->SetActive(decorTag && GetEntities().size() <= kOneRow);
}

ShopRules::Offers DecorCategoryPanel::GetEntities() const {
  ShopRules::Offers offers = CategoryPanel::GetEntities();
  if (decorTag) std::erase_if(offers, [](const auto& decor) { return !decor->ShopData->HasTag(*decorTag); });
  return offers;
}

std::optional<ExtListView::State>& DecorCategoryPanel::SavedState() const {
  // The base class keeps the position for the page with all decorations. One taken in a narrowed
  // list would not fit it, so that has a place of its own.
  return decorTag ? decorState : CategoryPanel::SavedState();
}

// Runs after each tile is filled, because EntityItem::Init marks its entity as seen, and that may
// have been the last new one of a tag.
void DecorCategoryPanel::UpdateDecors() {
  const auto newcomers = TheDataBase().GetShopNewEntities(ShopPage::decor);
  for (const Filter& filter : filters) {
    filter.notifier->SetActive(std::ranges::any_of(newcomers, [&](const Ptr<EntityData>& decor) {
      return decor->ShopData->HasTag(filter.tag) && ShopRules::IsNew(*decor);
    }));
  }
}

// --- Wonders

void BlueprintCategoryPanel::OnEnable() {
  const Inventory& inventory = TheInventory();
  normalBlueprintCount->SetText(std::to_string(inventory.GetItemCount(NORMAL_BLUEPRINT)));
  glodBlueprintCount->SetText(std::to_string(inventory.GetItemCount(GOLD_BLUEPRINT)));
}

}  // namespace Ostrel
