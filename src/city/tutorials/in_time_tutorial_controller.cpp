#include "city/tutorials/in_time_tutorial_controller.h"

#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/config/resource.h"
#include "city/economy/client_vars.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/entities/buildings/building_entity.h"
#include "city/hud/panels/def_hud.h"
#include "city/map/map.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/bingo/bingo_tutorials.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/camera/camera_controller.h"
#include "ui/screens/attention.h"
#include "ui/screens/pingmu_guodu.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;

// Any town, also a friend's: no board, and not the garden. Nor is there one while he travels or the curtain
// falls: a lesson would end with that, and count as seen.
static bool IsMapShown() {
  const auto screens = Vestra::ScreenController::Instance;
  const auto garden = Vestra::CameraController::Instance;
  return screens && screens->ScreenState().Get() == Vestra::ScreenState::Lobby &&
         Vestra::pingmu_guodu::IsInLobby() && !(garden && garden->IsGardenShown.Get()) &&
         !TheMap().IsLoading() && !TheLoader().CurrentLoader;
}

// On a board and in the garden the buttons are missing that a lesson points at, and it would lock him in.
// Under a conversation he would not see it. In an open window it may begin anywhere.
template <class F>
static bool WaitsForTown(F start) {
  const Ref<InTimeTutorialController> later = TheTutorials().InTimeTutorialController;
  const bool isMapFree = IsMapShown() && !Vestra::DialogueController::IsProgress();
  if (!later || isMapFree || TheWindows().IsAnyWindowOpen()) return false;
  later->StartTutorial({later, std::move(start)});
  return true;
}

// --- What he has seen

std::string InTimeTutorialController::MakePath(Key key) {
  const bool isBare =
      key == KEY_BINGO_COLLECT_TUTOR || key == KEY_PRODUCTION_TUTOR || key == KEY_BINGO_SHOW_TUTOR;
  return Format("{}{}", isBare ? "" : keysPrefix, key);
}

bool InTimeTutorialController::IsCompleted(Key key) { return TheClientVars().GetInt(MakePath(key)) == 1; }

void InTimeTutorialController::SetCompleted(Key key) { TheClientVars().SaveVar(MakePath(key), 1); }

void InTimeTutorialController::TryStartOneShotTutorial(Key key,
                                                       const Getter<Ptr<BaseTutorial>>& tutorialCreator,
                                                       bool waitWindowClose) {
  if (IsCompleted(key)) return;
  // A situation may arise again while its tutorial still plays, or waits to.
  static std::map<std::string, Ref<BaseTutorial>, std::less<>> begun;
  Ref<BaseTutorial>& earlier = begun[std::string(key)];
  if (earlier && !earlier->IsEmpty() && !earlier->IsEnded) return;
  // Some count as seen as soon as they are made, so they are made when they can begin.
  if (WaitsForTown(
          [=, name = std::string(key)] { TryStartOneShotTutorial(name, tutorialCreator, waitWindowClose); }))
    return;

  const Ptr<BaseTutorial> tutorial = tutorialCreator();
  earlier = tutorial;
  tutorial->OnEnd.Add(tutorial, [seen = std::string(key)] { SetCompleted(seen); });
  TheTutorials().StartTutorial(tutorial, true, waitWindowClose);
}

// Begun elsewhere, say at a friend's, it would end with his way home.
static bool IsAtHome() {
  return InTimeTutorialController::IsTownShown() && TheMap().CurrentLocation->Id == LocationData::def;
}

static Task<> PlaceWhenAtHome(std::vector<Ptr<Resource>> awards) {
  co_await Until(&IsAtHome);
  const auto isStored = [](const EntityResource& won) {
    return OwnCity().CountEntitiesAtWarehouse(won.EntityData->Id) > 0;
  };
  if (std::ranges::any_of(Resource::GetEntitiesFrom(awards), isStored))  // else it stands elsewhere already
    InTimeTutorialController::PlaceFromWarehouseTutorial(awards);
}

void InTimeTutorialController::PlaceFromWarehouseTutorial(const std::vector<Ptr<Resource>>& awards) {
  if (TheMap().IsExpedition() || IsCompleted(PLACE_FROM_WAREHOUSE)) return;
  const auto buildings = Resource::GetEntitiesFrom(awards);
  if (buildings.empty()) return;
  if (!IsAtHome()) {
    PlaceWhenAtHome(awards).OwnedBy(TheTutorials().InTimeTutorialController);
    return;
  }
  if (WaitsForTown([=] { PlaceFromWarehouseTutorial(awards); })) return;
  for (const EntityResource& award : buildings) {
    TheTutorials().StartTutorial(New<Ostrel::PlaceFromWarehouseTutorial>(award.EntityData->Id), true);
    SetCompleted(PLACE_FROM_WAREHOUSE);
  }
}

// --- A calm moment

// A level may be reached on a board, in the garden or at a friend's, and the town's buttons are not there.
bool InTimeTutorialController::IsTownShown() { return IsMapShown() && OwnHud() && !TheMap().IsFriend; }

bool InTimeTutorialController::CanStart() {
  return IsTownShown() && Vestra::Attention::IsCalm() && !TutorialController::IsHandFull();
}

void InTimeTutorialController::StartTutorial(Vestra::Callback<> action) {
  tutorialQueue.push_back(std::move(action));
  if (tutorialQueue.size() == 1) CheckAndStart().OwnedBy(this);
}

Task<> InTimeTutorialController::CheckAndStart() {
  while (!tutorialQueue.empty()) {
    do {
      co_await Until(&CanStart);
      co_await Seconds(0.3f);  // a window may be what he has come for; news wait a little longer
    } while (!CanStart());
    const Vestra::Callback<> action = tutorialQueue.front();
    tutorialQueue.pop_front();
    Vestra::Attention::TakeTurn();
    Fence(action);  // the others still wait
  }
}

// --- The situations

void InTimeTutorialController::Init() {
  WatchFirstFactory();
  WatchFortuneWheel();
  WatchBingo();
  WatchStickerbook();
  WatchLocations();
}

// Each of them waits for its turn, and the player may leave the game meanwhile. So it looks first whether its
// situation has arisen already.

void InTimeTutorialController::WatchFirstFactory() {
  constexpr int farm = 45, firstCrop = 1;
  const ProfileController& player = TheProfile();
  if (player.QuestManager->IsQuestFinished(QUEST_START_PRODUCTION_TUTOR) || IsCompleted(KEY_PRODUCTION_TUTOR))
    return;
  const auto teach = [] {
    if (IsCompleted(KEY_PRODUCTION_TUTOR)) return;
    SetCompleted(KEY_PRODUCTION_TUTOR);
    const Ptr<Entity> built = OwnCity().GetEntityByEntityId(farm);
    const bool isIdle = built && built->IsIn(EntityStateType::Waiting);  // else he has found out by himself
    if (isIdle) TheTutorials().StartProductionWithHelp(farm, firstCrop);
  };
  const Ptr<Entity> earlier = OwnCity().GetEntityByEntityId(farm);
  if (earlier && earlier->As<BuildingEntity>()->IsBuildingFinished()) return StartTutorial({this, teach});
  player.EventManager->OnBuildingFinished.Add(this, [this, teach](BuildingEntity& building) {
    if (building.Id() == farm) StartTutorial({this, teach});
  });
}

void InTimeTutorialController::WatchFortuneWheel() {
  if (IsCompleted(SHOW_FORTUNE_WHEEL)) return;
  const auto introduce = [this](int questId) {
    if (questId != QUEST_BUILD_FORTUNE_WHEEL) return;
    StartTutorial({this, [] { TryStartOneShotTutorial<ShowFortuneWheelTutorial>(SHOW_FORTUNE_WHEEL); }});
  };
  if (TheQuests().IsQuestFinished(QUEST_BUILD_FORTUNE_WHEEL)) return introduce(QUEST_BUILD_FORTUNE_WHEEL);
  TheQuests().OnQuestFinished.Add(this, introduce);
}

void InTimeTutorialController::WatchBingo() {
  if (IsCompleted(KEY_BINGO_SHOW_TUTOR)) return;
  BingoController& bingo = TheBingo();
  const auto hasBegun = [](MainBingoStatus status) {
    return status == MainBingoStatus::Choosing || status == MainBingoStatus::Playing;
  };
  const auto introduce = [this] {
    StartTutorial({this, [invitedTo = TheBingo().MainBingoStatus()] {
                     if (TheBingo().MainBingoStatus() == invitedTo)
                       return TheTutorials().StartBingoShowTutorial();
                     FinishShowBingoTutorial();  // he has found out by himself
                   }});
  };
  if (hasBegun(bingo.MainBingoStatus())) return introduce();
  bingo.OnMainStatusChangedObservable().Filter(hasBegun).First().Subscribe(this,
                                                                           [introduce] { introduce(); });
}

void InTimeTutorialController::WatchStickerbook() {
  const ProfileController& player = TheProfile();
  const Ref<StickerbookController> book = player.StickerbookController;
  const auto introduce = [this, book](int level) {
    constexpr int opensAt = 4;
    if (level < opensAt || !book->IsLocked || IsCompleted(STICKERBOOK_UNLOCK)) return;
    StartTutorial({this, [] { TryStartOneShotTutorial<StickerbookUnlockTutorial>(STICKERBOOK_UNLOCK); }});
  };
  introduce(player.Level->Value.Get());
  player.Level->OnLevelChanged.Add(this, introduce);
  book->OnAddSticker.Add(this, [book] {
    if (!book->IsLocked) TryStartOneShotTutorial<StickerbookFirstStickerTutorial>(STICKERBOOK_FIRST_STICKER);
  });
}

void InTimeTutorialController::WatchLocations() {
  TheProfile().LocationsController->OnLocationStateChanged.Add(this, [this](LocationLockModel& place) {
    if (place.State() != LocationState::CanBeVisited) return;
    const auto start = [way = Ptr(New<TravelTutorial>(place.Data->Id))] {
      TheTutorials().StartTutorial(way, true);
    };
    TheWindows().NoWindowsInQueueOrOpenObservable().Subscribe(this, [start] {
      if (!WaitsForTown(start)) start();
    });
  });
}

}  // namespace Ostrel
