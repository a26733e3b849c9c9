/*
 * Takes the player to a friend's city and home again, and counts the help he gives there. Load
 * fetches the city, TakeCity builds its controllers from the answer, and after the journey one
 * building that can take help is found and watched. When that building leaves its helpable state
 * the search runs again, and a city where it finds nothing is remembered, so that SelectNextFriend
 * passes it over. Load and Leave share loadRoutine, so starting one must first stop the other if
 * it still runs.
 */
#include "city/profile/friend_profile_controller.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/buildings/building_entity.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/friend_tutorials.h"
#include "city/windows/loading/loader_manager.h"
#include "core/collections/sequences.h"
#include "platform/draw/text/tags.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view BOT_GREETINGS[] = {
    "#WELCOME_FRIEND_MESSAGE_BOT_1", "#WELCOME_FRIEND_MESSAGE_BOT_2", "#WELCOME_FRIEND_MESSAGE_BOT_3"};
constexpr BuildingType HELPABLE_BUILDINGS[] = {BuildingType::Business, BuildingType::Factory,
                                               BuildingType::Simple};

bool IsInHelpableState(const Entity& building) {
  return building.IsIn(EntityStateType::Loot) || building.IsIn(EntityStateType::Timer);
}

void SetOut() {
  CityAudioController::Instance->FadeAmbient();
  CityAudioController::Instance->PlaySound(AudioClipType::Traveling);
}

// Ends only when the location has loaded, so what follows it in Load and Leave happens on arrival.
Task<> TravelToHomeOf(bool isFriend) {
  const std::string home = MapController::Instance->GetHomeLocation(isFriend);
  co_await TheLoader().LoadLocationAsync(home, isFriend)->Returned();
}

}  // namespace

// --- The limits of help

void HelpLimits::BeginVisit(const std::optional<JsonObject>& assistance) {
  // The counts belong to one visit and are cleared even when the server sends no assistance.
  totalDay = totalDayAvailable = 0;
  clickedByPlayer.clear();
  clickedByPlayers.clear();
  entitiesCanUse.clear();
  if (!assistance) return;
  if (const auto limit = assistance->GetObject("limit")) {
    // The present value serves as the default, so a field that is missing keeps its limit.
    scene = limit->GetInt("SCENE", scene);
    sceneAvailable = limit->GetInt("SCENE_AVAILABLE", sceneAvailable);
    day = limit->GetInt("DAY", day);
    dayAvailable = limit->GetInt("DAY_AVAILABLE", dayAvailable);
  }
  for (const JsonValue& sceneId : assistance->GetArray("player").value_or(JsonArray()))
    clickedByPlayer.insert(sceneId.ToInt());
  // Needs the limits read above. With 3 waiting and 397 used, all is 400, which is not below a
  // scene limit of 400, so the building takes no more. The sums over all buildings make the totals
  // of the city.
  for (const auto& [key, helps] : assistance->GetObject("friend").value_or(JsonObject())) {
    const int sceneId = JsonValue(key).ToInt(), waiting = helps.AsObject().GetInt("available", 0);
    const int all = waiting + helps.AsObject().GetInt("used", 0);
    clickedByPlayers[sceneId] = waiting;
    entitiesCanUse[sceneId] = all < scene;
    totalDayAvailable += waiting;
    totalDay += all;
  }
}

bool HelpLimits::CanHelp(int sceneId) const {
  // A building that the server did not name is in neither map and counts as open. The contains
  // tests come first because at() throws for a missing key.
  const bool isUsedUp = entitiesCanUse.contains(sceneId) && !entitiesCanUse.at(sceneId);
  // Full at the limit itself: 5 waiting helps with sceneAvailable at 5 leave no room.
  const bool isCrowded = clickedByPlayers.contains(sceneId) && clickedByPlayers.at(sceneId) >= sceneAvailable;
  return CanHelpGlobal() && !isUsedUp && !isCrowded && !HelpedBuilding(sceneId);
}

// Keeps the counts in step until the next visit brings the server's. entitiesCanUse needs no
// change, because clickedByPlayer already closes this building to the player for the rest of the
// visit.
void HelpLimits::Help(int sceneId) {
  clickedByPlayer.insert(sceneId);
  ++clickedByPlayers[sceneId];
  ++totalDay;
  ++totalDayAvailable;
}

// --- There and back

DESCRIBE(FriendProfileController) { BASE(Component); }

void FriendProfileController::LoadFriendCity(Ptr<Ostrel::Friend> visited) {
  if (isLoading) return;
  // A Leave that ran on would set Friend to null in the middle of the new visit.
  if (loadRoutine) loadRoutine->Stop();  // he may still be on his way home from somebody else
  isLoading = true;
  // Set before Load starts, which reads Friend from its beginning.
  Friend = std::move(visited);
  loadRoutine = Load().OwnedBy(this);
}

Task<> FriendProfileController::Load() {
  const Finally done([this] { isLoading = false; });
  SetOut();
  // The watched building belongs to the city visited before, whose controllers TakeCity is about
  // to replace.
  StopWatching();
  OnLoadingStarted();
  TheLoader().ShowLocationLoadScreen("def", true);
  TheLoader().SetProgress(LoadingPoint::LoadFriendStart, 3);
  co_await NextFrame();
  // Held in a variable so that the request outlives the wait below.
  const auto city = CityServer().GetFriendsCityData(Friend->PlayerId);
  TakeCity(co_await *city);
  co_await TravelToHomeOf(true);

  // Looks through the current location, so it must wait until the journey is over.
  FindHelpableEntity();
  OnFriendCanAcceptHelpChanged(FriendCanAcceptHelp());
  // Cleared before the event, so that listeners who ask IsLoading() get false. The guard at the
  // top covers an earlier end.
  isLoading = false;
  OnFriendProfileLoaded(*Friend);
  using Once = InTimeTutorialController;
  if (Friend->Status() != FriendStatus::Friend)
    Once::TryStartOneShotTutorial<ViewRecommendedFriendTown>(Once::VIEW_RECOMMENDED_FRIEND_TOWN);
  else if (FriendCanAcceptHelp())
    Once::TryStartOneShotTutorial<HelpInFriendTownTutorial>(Once::HELP_IN_FRIEND_TOWN);
  CityAudioController::Instance->RestoreAmbient();
}

void FriendProfileController::TakeCity(const JsonObject& city) {
  limits.BeginVisit(city.GetObject("assistance"));
  // A bot greets with one of the three texts at random, a person with his own.
  Greeting = Friend->Type == FriendType::Bot ? Localization::Loc(Vestra::RandomOf(BOT_GREETINGS))
                                             : AsTyped(city.GetText("greetingMessage"));
  if (Localization::IsChinaDevice) Greeting = TheDataBase().ChinaStopList->GetClearString(Greeting);
  LocationsController = New<FriendLocationsController>(city.GetObject("locations"));
  EntityController = New<Ostrel::EntityController>(city, true);
  // Dresses the buildings of the controller made just above, so the two lines cannot change
  // places.
  SkinsController::ApplySkinsToEntities(city.GetArray("skins"), *EntityController);
  ExpansionsManager = New<FriendExpansionsManager>(city.GetArray("expansions"));
}

void FriendProfileController::StopLoading() {
  // Only a Load sets the flag, so a journey home under way is not stopped here, and a second call
  // does nothing.
  if (!std::exchange(isLoading, false)) return;
  loadRoutine->Stop();
  if (TheMap().IsLoading()) TheMap().StopLoading();
}

// The loading screen has a way home too.
void FriendProfileController::LeaveFriendCity() {
  // Comes first, or a Load still running would go on beside the journey home. The flag stays false
  // on the way, so a new visit may break in.
  StopLoading();
  loadRoutine = Leave().OwnedBy(this);
}

Task<> FriendProfileController::Leave() {
  SetOut();
  StopWatching();
  co_await TravelToHomeOf(false);
  // Only after arrival, so Friend still names the one visited while the home city loads.
  Friend = nullptr;
  CityAudioController::Instance->RestoreAmbient();
}

// --- Help

bool FriendProfileController::CanHelpFriendBuilding(const BuildingEntity& building) const {
  // Friend is tested first, as there is none at home. His own state, the kind and state of the
  // building and the limits must then all agree.
  return Friend && Friend->CanBeHelped() &&
         Vestra::Contains(HELPABLE_BUILDINGS, building.Data->BuildingData->Type) &&
         IsInHelpableState(building) && limits.CanHelp(building.SceneId);
}

bool FriendProfileController::TryToHelp(BuildingEntity& building) {
  // Also stops a second help to the same building, since limits.Help has recorded it.
  if (!CanHelpFriendBuilding(building)) return false;
  limits.Help(building.SceneId);
  Friend->Help();
  // Asked after Friend->Help(), so that this help is already counted when the building learns
  // whether any energy is left.
  building.Help(Friend->HelpEnergyLeft == 0);
  CityAudioController::Instance->PlaySound(AudioClipType::BuildingTap);
  OnHelpEnergyUsed(building);
  return true;
}

void FriendProfileController::FindHelpableEntity() {
  helpableEntity = nullptr;
  // Takes the first building that fits and watches that one alone, which is enough to know whether
  // the friend can accept help.
  for (const auto& entity : EntityController->EntitiesOnCurLoc()) {
    BuildingEntity* const building = entity->As<BuildingEntity>();
    if (!building || building->Stored() || !CanHelpFriendBuilding(*building)) continue;
    helpableEntity = *building;
    helpableWatch =
        building->OnEntityStateChanged.Add(this, &FriendProfileController::OnHelpableStateChanged);
    return;
  }
  friendsWithoutBuildingsToHelp.insert(Friend->PlayerId);
}

void FriendProfileController::OnHelpableStateChanged() {
  // Going from Timer to Loot keeps the building helpable, so the watch goes on.
  if (IsInHelpableState(*helpableEntity)) return;
  // The old tie is cut before the search, which may put a new one in its place. The event comes
  // last and tells what the search found.
  StopWatching();
  FindHelpableEntity();
  OnFriendCanAcceptHelpChanged(FriendCanAcceptHelp());
}

void FriendProfileController::StopWatching() {
  // Empties the member before cutting, and does nothing when no building is watched.
  if (const auto watch = std::exchange(helpableWatch, nullptr)) watch->Cut();
}

// --- Where to go next: to a bot only when no person needs help

void FriendProfileController::SelectNextFriend() {
  FriendList friends = TheSocial().WithStatus(FriendStatus::Friend);
  // Leaves out those who cannot be helped, the one visited now, and those whose city had no
  // building to help.
  std::erase_if(friends, [this](const auto& one) {
    return !one->CanBeHelped() || one == Friend || friendsWithoutBuildingsToHelp.contains(one->PlayerId);
  });
  std::ranges::stable_sort(friends,
                           [](const auto& a, const auto& b) { return Friend::SortFunc(*a, *b) < 0; });
  // The first person in sorted order wins: bot, person, bot gives the person. With bots alone the
  // last of them is taken, and an empty list gives null, tested because back() needs an element.
  NextFriend = Vestra::FirstOr(
      friends, [](const auto& one) { return one->Type != FriendType::Bot; },
      friends.empty() ? nullptr : friends.back());
}

void FriendProfileController::TryStartNextFriendTutorial() {
  using Once = InTimeTutorialController;
  // Goes by what SelectNextFriend chose, so that must run first. Without a next friend the
  // tutorial leads home.
  if (!NextFriend) return Once::TryStartOneShotTutorial<HelperGoesHomeTutorial>(Once::HELPER_GOES_HOME);
  if (NextFriend->IsRecentActive())
    return Once::TryStartOneShotTutorial<HelperGoesToNextHelpfulFriend>(
        Once::HELPER_GOES_TO_NEXT_HELPFUL_FRIEND);
  Once::TryStartOneShotTutorial<HelperGoesToNextNonHelpfulFriend>(
      Once::HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND);
}

}  // namespace Ostrel
