/*
 * Runs the window of a workshop: it lists the recipes, keeps them in step with the player's goods
 * and starts production. Init collects the available recipes and subscribes to inventory and
 * currency changes, which lead to UpdateState. A tap on create comes back through
 * OnCraftItemCreate, which checks the queue, takes the ingredients and lets the workshop begin. A
 * craft chain promotion can replace the window, lock recipes in it or close it. The tutorial step
 * at the end guides the player to one recipe.
 */
#include "city/feature_windows/craft/craft_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/feature_windows/buildings/reskin_window.h"
#include "city/feature_windows/craft/craft_item.h"
#include "city/hud/widgets/production_queue_panel.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/constants/city_game.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CraftWindow) {
  BASE(BaseWindow);
  FIELDS(titleTextField, emptyMessage, queuePanel, emptyContainer, ListView, SkinButton);
}

CraftWindowData::CraftWindowData(CraftEntity& entity)
    : DefaultWindowInitializer(CraftWindow::GetPrefabPath(entity.Data->BuildingData->WindowPrefix),
                               entity.Id()),
      Entity(entity) {}

std::string CraftWindow::GetPrefabPath(std::string_view windowPrefix) {
  // The prefix has to end with its own slash, as the name is joined on directly. An empty one
  // gives Prefabs/UI/Windows/CraftWindow/CraftWindow.
  return Format("{}CraftWindow", windowPrefix.empty() ? "Prefabs/UI/Windows/CraftWindow/" : windowPrefix);
}

void CraftWindow::Open(CraftEntity& entity) {
  const auto chain = CraftChainPromotion::Of(entity);
  // A promotion in this state shows its own window in place of the workshop's.
  if (chain && chain->Status() == PromotionStatus::showed) return chain->ShowWindow();
  TheWindows().AddWindowToQueue(Data(entity));
}

// While it is being opened it does not know its workshop yet.
int CraftWindow::EntityId() const { return entity_ ? entity_->Id() : 0; }

void CraftWindow::Init(const Data& data) {
  entity_ = data.Entity;
  const int id = EntityId();
  crafts = TheDataBase().GetEntityCrafts(id);
  // Has to be done before the list is shown, because a row's index is its place in crafts.
  std::erase_if(crafts, [](const Ptr<CraftData>& recipe) { return !recipe->IsAvailable(); });
  SetShown(*ListView, !crafts.empty());
  SetShown(*emptyContainer, crafts.empty());
  emptyMessage->SetAsLangKey("#NO_AVAILABLE_RECIPES_TO_CRAFT");
  titleTextField->SetAsLangKey(Localization::GetEntityNameTag(id));
  queuePanel->Init(*entity_, *this);
  ReskinWindow::Offer(*SkinButton, *entity_);
  if (id == EntityID::COLLEDGE_ID || id == EntityID::UNIVERSITY_ID) OpenSound = AudioClipType::CollegeOpen;
  if (id == EntityID::PORT_ID) OpenSound = AudioClipType::PortOpen;

  const ProfileController& player = TheProfile();
  player.Inventory->OnItemCountChanged.Add(this, &CraftWindow::UpdateState);
  // Ingredients may be items or currencies, so both changes can alter what can be made.
  player.CurrencyManager->OnCurrencyCountChanged.Add(this, &CraftWindow::UpdateState);
  const auto chain = CraftChainPromotion::Of(*entity_);
  if (chain) chain->Stops().Subscribe(this, [this] { Close(); });
  ListView->Show<CraftItem>(this, crafts.size(), [this, chain](CraftItem& row, int index) {
    // Both the level and the chain must agree. A level 5 recipe stays locked for a player at level
    // 8 while the chain holds it back.
    const bool isUnlocked = TheProfile().Level->Value.Get() >= crafts[index]->Level &&
                            (!chain || chain->IsCraftUnlocked(crafts[index]->Id));
    row.Reuse(*crafts[index], isUnlocked, {this, &CraftWindow::OnCraftItemCreate});
  });
}

void CraftWindow::UpdateState() {
  // Reaches the rows that exist now; one filled later gets its state in Reuse.
  for (const Ref<CraftItem>& row : Object().FindAllBelow<CraftItem>()) row->UpdateState();
}

void CraftWindow::OnCraftItemCreate(CraftData& recipe) {
  // Sent before the queue is checked, so a tutorial step waiting for the tap ends even when the
  // queue is full.
  OnCreate();
  // Checked before paying, so that a full queue costs no ingredients.
  if (!entity_->CanStartProduction()) return ShowQueueIsFull();
  // Holds the workshop and copies of the recipe's values, not the window, so production can begin
  // after the window has closed.
  const auto onPaid = [workshop = Ref<CraftEntity>(entity_), id = recipe.Id,
                       time = recipe.Time](PayResult result) {
    if (result == PayResult::Success) workshop->StartProduction(id, time);
  };
  const auto event = CraftChainPromotion::Of(*entity_);  // its recipes go with it
  TheCurrencies().TryToUseResources(recipe.Ingredients, {entity_, onPaid},
                                    {.CancelObservable = event ? event->Stops() : PriceAlwaysHolds()});
}

void CraftWindow::ShowQueueIsFull() {
  // A former message still running would hide the container in the middle of the new one.
  queueFullTween.Kill();
  // Made transparent before it is shown, so it fades in without a flash. The message takes 0.3 +
  // 0.8 + 0.3, 1.4 in all. It borrows the container for an empty list, which is free here because
  // a tap on create needs a recipe.
  emptyContainer->SetAlpha(0);
  SetShown(*emptyContainer, true);
  emptyMessage->SetAsLangKey("#BAY_PRODUCTION_QUE_FULL");
  queueFullTween = Sequence()
                       .Append(FadeTo(*emptyContainer, 1, 0.3f))
                       .AppendPause(0.8f)
                       .Append(FadeTo(*emptyContainer, 0, 0.3f))
                       .AppendCall(this, [this] { SetShown(*emptyContainer, false); })
                       .OwnedBy(*this);
}

void CraftWindow::TutorialStep::OnStartWindowStep() {
  auto& workshop = dynamic_cast<CraftWindow&>(*window);
  const auto found = std::ranges::find(workshop.crafts, craftId, &CraftData::Id);
  // Ends the step when the workshop doesn't offer the recipe, since there would be nothing to
  // point at.
  if (found == workshop.crafts.end()) return Finish();
  SceneObject& row = workshop.ListView->Reveal(static_cast<int>(found - workshop.crafts.begin()));
  const Ref<CraftItem> recipe = row.Find<CraftItem>();
  const Ref<Button> missing = recipe->MissingPart();
  // With an ingredient missing, create can't be pressed, so the step leads to that ingredient's
  // hint button and a tap there ends it.
  if (missing) missing->OnClick.Add(this, &TutorialStep::Finish);
  Button& button = missing ? *missing : recipe->CreateButton();
  UnlockChildren({button.Object()});
  PointAt(*this, button, {.side = 90});
  creating_ = workshop.OnCreate.Add(this, &TutorialStep::Finish);
}

void CraftWindow::TutorialStep::OnEndStep() {
  // Empty if the step ended before it subscribed. Cutting it keeps a later tap on create from
  // finishing the step again.
  if (creating_) creating_->Cut();
  WindowedTutorialStep::OnEndStep();
}

}  // namespace Ostrel
