/*
 * Builds the guided tours of single features: the sea order board, the fortune wheel, new skins,
 * scratch cards, settings and the stickerbook. Each constructor reads the state of windows, HUD
 * and city and lines up steps to match, so it has to run close to the moment the tutorial starts.
 * Several are tied to InTimeTutorialController, which lets them run once per key. Some lead on to
 * another: the end of the sea order tour starts a resource tutorial, and the city info tour brings
 * on the first sticker tour.
 */
#include "city/tutorials/library/feature_tutorials.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/stickers/stickerbook_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/feature_windows/locations/location_building_window.h"
#include "city/feature_windows/paying/multiple_not_enough_window.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/feature_windows/stickerbook/categories_page.h"
#include "city/feature_windows/stickerbook/city_info_page.h"
#include "city/feature_windows/stickerbook/collection_page.h"
#include "city/feature_windows/warehouse/warehouse_window.h"
#include "city/hud/panels/hud_behaviour.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/offer_windows/lotteries/scratch_card_window.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/quests/sea_order_board/sea_order_board_window.h"
#include "city/social/settings/settings_window.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/hands.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/map_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Ostrel {

using namespace platform;

namespace {

using OneShots = InTimeTutorialController;

// Sets the portrait and type last, so whatever the caller's look holds in those two fields is
// overwritten. The type is the stickerbook's unless another is given.
Ptr<TutorialAssistData> AliceSays(std::string key, AssistLook look,
                                  AssistDataType type = AssistDataType::Stickerbook) {
  look.Portrait = "alice";
  look.AssistDataType = type;
  return Bubble(std::move(key), std::move(look));
}

// Accepts null and entities that aren't buildings, and answers false for both.
bool StandsFinished(const Ptr<Entity>& entity) {
  const auto* building = entity ? entity->As<BuildingEntity>() : nullptr;
  return building && !building->Stored() && building->IsBuildingFinished();
}

bool IsHere(const Entity& entity) { return entity.Location == TheMap().CurrentLocation->Id; }

// Null when the HUD on screen is of another kind, so callers must check before reaching for a
// button.
HudBehaviour* PlayersHud() { return dynamic_cast<HudBehaviour*>(UIController::Instance->Hud().Get()); }

// Passed to the step as a getter, so the button is looked up when the step asks for it and not
// when the tutorial is built.
Ref<SceneObject> AvatarButton() { return PlayersHud() ? Ref(PlayersHud()->avatarButton->Object()) : nullptr; }

// Also ends when the board is no longer the current window. The step that runs this can't be
// passed, so without that exit a closed board would leave it waiting.
Task<> WaitForFirstSeaOrder() {
  co_await Until([] {
    const auto* board = dynamic_cast<const SeaOrderBoardWindow*>(TheWindows().CurrentWindow().Get());
    return !board || board->FirstItemIsActive();
  });
}

// Starts the tour for the first collection with stickers to paste and then stops looking, since
// one key covers them all.
void GoOnToFirstSticker() {
  for (const Ptr<StickerbookCollection>& collection : TheDataBase().StickerbookData->Collections) {
    if (!TheStickerbook().HaveUnpastedStickers(*collection)) continue;
    OneShots::TryStartOneShotTutorial(OneShots::STICKERBOOK_FIRST_STICKER, [collection] {
      return New<StickerbookFirstStickerTutorial>(collection);
    });
    break;
  }
  Vestra::AnalyticsController::LogEvent_Tutorial_Finish("stickerbook_first_sticker");
}

}  // namespace

FirstSeaOrderBoardTutorial::FirstSeaOrderBoardTutorial() {
  using enum AssistDataPosition;
  using enum TutorialStepInfo;
  const auto says = [](std::string key, AssistDataPosition position, float lift) {
    return Bubble(std::move(key), {position, HoleType::NoVisual, {0, lift}});
  };
  // Steps inside the board can't be passed, because each one prepares the next. The optional
  // callback runs when the step is finished.
  const auto inBoard = [](TutorialStepInfo what, Vestra::Callback<> then = {}) {
    return New<WindowedTutorialStep>(SeaOrderBoardWindow::PREFAB_PATH,
                                     TutorialStepOptions{.callbackFinished = then, .canPass = false}, 0,
                                     what);
  };
  Step(New<HudTutorialStep>(HudPath::Ship, HudStepOptions{.endCallbackType = EndCallbackType::onWindowOpen,
                                                          .canPass = false,
                                                          .sizeScale = 1,
                                                          .maskColor = Color{0, 0, 0, 0.5f},
                                                          .hand = Hands::FromAboveRight()}),
       says("#SEA_ORDER_BOARD_GUIDANCE_1", Bottom, 525));
  Step(inBoard(showFirstSeaOrderBoard));
  // The next step points at an item of the board, so it has to wait until the first one is active.
  Step(New<CoroutineStep>(&WaitForFirstSeaOrder, TutorialStepOptions{.canPass = false}));
  Step(inBoard(clickSeaOrderBoardItem), says("#SEA_ORDER_BOARD_GUIDANCE_4", CenterLeft, 59));
  // Finishing this click opens the productions category, which brings up the shop window that the
  // last step points into.
  Step(inBoard(clickSeaOrderBoardFind,
               Doing([] { TutorialLibraryHelper::OpenShopCategory(ShopPage::productions); })));
  Step(New<WindowedTutorialStep>(ShopWindow::PREFAB_PATH, TutorialStepOptions{}, 0, shopSeaOrderBoard),
       says("#SEA_ORDER_BOARD_GUIDANCE_5", CenterLeft, -340));
}

void FirstSeaOrderBoardTutorial::End() {
  // The base class ends this tutorial first, and the resource tutorial waits for the next frame,
  // so that the two don't overlap. Nothing follows if the board has left no resource type.
  BaseTutorial::End();
  InNextFrame(TutorialController::Instance, [] {
    if (const auto needed = SeaOrderBoardWindow::TutorialResourceType)
      TheTutorials().StartResourceTutorial(*needed);
  });
}

ShowFortuneWheelTutorial::ShowFortuneWheelTutorial() {
  constexpr int wheel = 376;
  Step(New<TStepToClickBuilding>(wheel,
                                 ClickBuildingOptions{.step = {.canPass = false}, .offsetCam = {-3, -3}}),
       Bubble("#MOBILE_TUTORIAL_FORTUNE_WHEEL_1",
              {.PositionType = AssistDataPosition::Top, .SkipTutorialEnabled = true}));
}

// The way in that respects the one-shot key. Making the tutorial directly would skip that check.
void ShowNewSkinTutorial::Start(int entityId) {
  OneShots::TryStartOneShotTutorial(OneShots::SHOW_NEW_SKIN,
                                    [entityId] { return New<ShowNewSkinTutorial>(entityId); });
}

// Three ways to the building: through the warehouse if it doesn't stand finished and the warehouse
// is available, by a click if it is in the current location, and by a window if it is elsewhere.
// If it isn't owned and the warehouse is closed to the player, there are no steps.
ShowNewSkinTutorial::ShowNewSkinTutorial(int entityId) {
  const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(entityId);
  const auto* building = entity ? entity->As<BuildingEntity>() : nullptr;
  if (!StandsFinished(entity) && TheMap().IsWarehouseAvailable()) {
    const auto says = [](std::string key, HoleType pointer) {
      return AliceSays(
          key, {.PositionType = AssistDataPosition::Top, .HoleType = pointer, .SkipTutorialEnabled = true},
          AssistDataType::Default);
    };
    // A building that isn't owned leaves this false and gets the second text. One under
    // construction makes it true and gets the third.
    const bool isUnfinished = building && !building->IsBuildingFinished();
    Step(New<HudTutorialStep>(HudPath::Warehouse, HudStepOptions{.isBuildingModeSupported = true}),
         says("#SKIN_TUTOR_ALICE_1_MOBILE", HoleType::Arrow));
    Step(New<WarehouseWindow::Step>(entityId, false, TutorialStepOptions{}),
         says(isUnfinished ? "#SKIN_TUTOR_ALICE_3_MOBILE" : "#SKIN_TUTOR_ALICE_2_MOBILE", HoleType::Hand));
  } else if (building && IsHere(*building)) {
    Step(New<TStepToClickBuilding>(*entity));
  } else if (building) {
    // The window joins the queue when the step is reached, not while the tutorial is being built.
    // The entity is held by Ptr until then, and the building is taken from it afresh.
    Step(New<TStepDelayed>([entity] {
      TheWindows().AddWindowToQueue(
          LocationBuildingData(*entity->As<BuildingEntity>(), LocationBuildingMode::NewSkin));
    }));
  }
}

ScratchCardTooltipTutorial::ScratchCardTooltipTutorial(ScratchCardPromotion& promotion) {
  if (!TutorialLibraryHelper::IsOnShow(promotion)) return;
  // If the card's window is open already, closing windows would take away the very thing to be
  // explained.
  CloseWindowsAutomaticly = !TheWindows().IsWindowOpen(promotion.WindowPrefabPath());
  Step(New<ScratchCardPromotionWindow::TutorialStep>(
      promotion.WindowPrefabPath(),
      Doing([shown = Ptr(promotion)] { TutorialLibraryHelper::QueueWindowOf(*shown); })));
}

SwitchMusicTutorial::SwitchMusicTutorial() {
  // This step ends when the window opens, so the next one finds the settings to point into.
  Step(New<HudTutorialStep>(HudPath::Setting,
                            HudStepOptions{.endCallbackType = EndCallbackType::onWindowOpen}));
  Step(New<SettingsWindow::TutorialStep>(SettingsWindow::TutorialStep::TutorialType::Music));
}

ButtonHudClickTutorial::ButtonHudClickTutorial(Getter<Ref<SceneObject>> uiElementGetter, float arrowAngle) {
  Step(New<HudTutorialStep>(std::move(uiElementGetter), HudStepOptions{.arrowAngle = arrowAngle}));
}

FirstNotEnoughTutorial::FirstNotEnoughTutorial() {
  // The step points into a window that the player has just run into, so open windows have to stay.
  CloseWindowsAutomaticly = false;
  Step(New<WindowedTutorialStep>(MultipleNotEnoughWindow::PREFAB_PATH));
}

// --- The stickerbook

StickerbookUnlockTutorial::StickerbookUnlockTutorial() {
  // The way over the avatar button is needed only if the stickerbook window is neither open nor
  // waiting in the queue.
  if (!TheWindows().IsWindowInQueueOrOpen(StickerbookWindow::PREFAB_PATH)) {
    const Vestra::HandOptions hand{.offset = {30, -30}, .moveTo = {{80, -90}}};
    Step(New<HudTutorialStep>(&AvatarButton, HudStepOptions{.sizeScale = 1, .hand = hand}),
         TutorialAssistData::PointerOnly(HoleType::NoVisual));
  }
  // Shares the city info steps rather than repeating them. After a rename that list is empty and
  // adds nothing.
  AddSteps(*New<StickerbookCityInfoTutorial>()->CurrentSteps);
}

StickerbookCityInfoTutorial::StickerbookCityInfoTutorial() {
  CloseWindowsAutomaticly = false;
  // Either mark is enough: a player who has already changed a name isn't asked to do so again.
  if (OneShots::IsCompleted(OneShots::CHANGE_NAME) || OneShots::IsCompleted(OneShots::CITY_RENAME)) return;
  Step(New<CityInfoPage::TutorialStep>(CityInfoPage::TutorialStepType::RenameUser),
       AliceSays("#SET_UP_GUIDANCE_2", {AssistDataPosition::Bottom, HoleType::NoVisual, {0, 458}}));
}

void StickerbookCityInfoTutorial::OnStart() {
  TutorialController& tutorials = TheTutorials();
  // First limits the subscription to a single finish. Without it, every later tutorial that ends
  // would call GoOnToFirstSticker again.
  ValuesOf(tutorials.OnTutorialFinished, tutorials).First().Subscribe(tutorials, &GoOnToFirstSticker);
}

// Where it begins depends on the book. If it is closed and the town hall doesn't stand finished in
// this location, the HUD button leads to it. If it is open or queued, the tour goes straight to
// the collection page. If it is closed with the town hall at hand, no steps are added.
StickerbookFirstStickerTutorial::StickerbookFirstStickerTutorial(
    Ptr<StickerbookCollection> collectionToOpen) {
  using enum AssistDataPosition;
  constexpr int administration = 303;
  const Ptr<Entity> townHall = OwnCity().GetEntityByEntityId(administration);
  const bool isOpen = TheWindows().IsWindowOpen(StickerbookWindow::PREFAB_PATH_MAIN);
  CloseWindowsAutomaticly = !isOpen;  // the book that it explains stays
  if (!isOpen && !(StandsFinished(townHall) && IsHere(*townHall))) {
    const auto button = [] {
      return PlayersHud() ? Ref(PlayersHud()->StickerbookButton->Object()) : nullptr;
    };
    Step(New<HudTutorialStep>(button, HudStepOptions{.canPass = false, .arrowAngle = -45}),
         AliceSays("#MOBILE_STICKERBOOK_TUTORIAL_9", {Top}));
    // The steps that follow work on pages of the book, so they must not begin until its window is
    // there.
    Step(New<WaitWindowOpen>(StickerbookWindow::PREFAB_PATH_MAIN));
  } else if (!TheWindows().IsWindowInQueueOrOpen(StickerbookWindow::PREFAB_PATH_MAIN)) {
    return;  // the page itself begins it when the player turns to it
  }
  // Turns to the collection that has stickers to paste, so the steps on the collection page have
  // the right one before them.
  Step(New<StickerbookWindow::OpenPageTutorialStep>(StickerbookPageType::Collection, collectionToOpen));

  // Shared by every step but the last: the player may skip a single step and still see the rest.
  // The last has nothing after it, so it offers to skip the tutorial instead.
  const AssistLook next{.PositionType = Top, .SkipStepEnabled = true};
  using OnCollection = CollectionPage::TutorialStepType;
  using OnCategories = CategoriesPage::TutorialStepType;
  Step(New<CollectionPage::TutorialStep>(OnCollection::AnyClick),
       AliceSays("#MOBILE_STICKERBOOK_TUTORIAL_9_1", next));
  Step(New<CollectionPage::TutorialStep>(OnCollection::AnyClick),
       AliceSays("#MOBILE_STICKERBOOK_TUTORIAL_10", next));
  Step(New<CollectionPage::TutorialStep>(OnCollection::ShowAward),
       AliceSays("#MOBILE_STICKERBOOK_TUTORIAL_11", next));
  // The tour moves from the single collection to the page of categories here, so these two steps
  // must stay behind those of the collection page.
  Step(New<CategoriesPage::TutorialStep>(OnCategories::ShowAward),
       AliceSays("#MOBILE_STICKERBOOK_TUTORIAL_12", next));
  Step(New<CategoriesPage::TutorialStep>(OnCategories::AnyClick),
       AliceSays("#MOBILE_STICKERBOOK_TUTORIAL_13", {.PositionType = Top, .SkipTutorialEnabled = true}));
}

}  // namespace Ostrel
