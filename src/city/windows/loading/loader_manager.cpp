/*
 * Turns reports about single loading points into one progress value and keeps a loading screen up
 * until the load ends. StartLoad resets the sums, subscribes to the signal that ends this kind of
 * load and then opens the screen. Each later report takes the weights of all points before it,
 * adds its own share and divides by the total for the loader's type. Reports may also come while
 * no screen is open; they still move the sums on.
 */
#include "city/windows/loading/loader_manager.h"

#include <array>

#include "app/main_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/windows/loading/location_loader.h"
#include "platform/scenes/template.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view FIRST_LOADER_PREFAB_PATH = "Prefabs/UI/Loaders/FirstLoader";
constexpr std::string_view LOCATION_LOADER_PREFAB_PATH = "Prefabs/UI/Loaders/LocationLoader";

// By the point, then by the loader's type.
constexpr std::array<std::array<float, 3>, 11> points = {{
    {0, 0.3f, 0},           // LoadFriendStart
    {0.1f, 0, 0},           // MainController1
    {0.1f, 0, 0},           // MainController2
    {0.3f, 0, 0},           // BundlesForProfile
    {0.05f, 0.05f, 0.05f},  // Background
    {0.3f, 0.3f, 0.3f},     // BundlesForEntities
    {0.2f, 0.2f, 0.4f},     // VisibleEntity
    {0.3f, 0.3f, 0.35f},    // InvisibleEntity
    {0.1f, 0.1f, 0.1f},     // EditModeEntity
    {0.05f, 0, 0},          // MainController3
    {0, 0, 0},              // None
}};

// The enum values serve as indexes, so the rows must keep the order of LoadingPoint and the
// columns that of LoaderType.
float WeightOf(LoadingPoint point, LoaderType type) {
  return points[static_cast<int>(point)][static_cast<int>(type)];
}

// The point itself is left out. None comes last and weighs nothing, so asking for it gives the
// whole: 1.5 for LoadGame, 1.25 for ToFriend, 1.2 for Home.
float WeightBefore(LoadingPoint point, LoaderType type) {
  float weight = 0;
  for (int i = 0; i < static_cast<int>(point); ++i) weight += WeightOf(static_cast<LoadingPoint>(i), type);
  return weight;
}

}  // namespace

void LoaderManager::StartLoad(LoaderType type) {
  loaderType = type;
  lastStep = LoadingPoint::None;
  progress = 0;
  fullProgress = WeightBefore(LoadingPoint::None, type);
  // Without this, the end of an earlier load could close the screen that is about to open.
  if (ending_) ending_->Cut();
  // The first load ends with the main controller's signal, a journey with the first loaded
  // location that finds the map no longer loading.
  const SignalStream loaded =
      type == LoaderType::LoadGame
          ? ValuesOf(Vestra::MainController::Instance->OnGameLoaded, *Vestra::MainController::Instance)
          : TheMap()
                .LocationLoadedObservable()
                .Filter([](const auto&) { return !TheMap().IsLoading(); })
                .Signal();
  ending_ = loaded.First().Subscribe(this, &LoaderManager::Close);
  OpenLoadingScreen(type);
  CurrentLoader->SetProgressInstantly(0);
}

void LoaderManager::ShowLocationLoadScreen(const std::string& locationId, bool isFriend) {
  StartLoad(isFriend ? LoaderType::ToFriend : LoaderType::Home);
  // Opening the screen has already written a general destination, so the location has to come
  // after it to replace that.
  CurrentLoader->Object().Find<LocationLoader>()->SetLocation(locationId);
}

Ptr<Job> LoaderManager::LoadLocationAsync(const std::string& locationId, bool isFriend) {
  ShowLocationLoadScreen(locationId, isFriend);
  return MapController::Instance->LoadLocation(locationId, isFriend);
}

void LoaderManager::OpenLoadingScreen(LoaderType type) {
  Close();
  const auto path = type == LoaderType::LoadGame ? FIRST_LOADER_PREFAB_PATH : LOCATION_LOADER_PREFAB_PATH;
  const Ptr<Template> original = Template::Load(path);
  if (!original) Raise("there is no loading screen {}", path);
  CurrentLoader = Instantiate(*original, &UIController::Instance->LoadingScreen()).Find<LoaderBehaviour>();
  CurrentLoader->Init(type);
}

void LoaderManager::Close() {
  if (CurrentLoader) CurrentLoader->Object().Destroy();
  CurrentLoader = nullptr;
}

// A point counts as passed when a later one begins, also one that had nothing to do and never reported.
void LoaderManager::UpdateProgress(LoadingPoint point) {
  // A repeated or earlier point leaves the sum where it is. None needs its own test because it
  // means that nothing was reported yet, although it is the highest value.
  if (lastStep != LoadingPoint::None && point <= lastStep) return;
  progress = WeightBefore(point, loaderType);
  lastStep = point;
}

void LoaderManager::SetProgress(LoadingPoint step, float duration) {
  UpdateProgress(step);
  if (CurrentLoader) {
    // For Home at VisibleEntity, 0.35 lies behind and 0.4 is its own share: 0.75 / 1.2 = 0.625 of
    // the bar.
    CurrentLoader->SetProgress((progress + WeightOf(step, loaderType)) / fullProgress, duration);
  }
}

void LoaderManager::SetProgressInLoop(LoadingPoint step, int count, int index) {
  UpdateProgress(step);
  // The index counts from 0, so the last of the parts reaches the end of the share: index 1 of 4
  // gives half of it.
  const float part = WeightOf(step, loaderType) / count * (index + 1);
  if (CurrentLoader) CurrentLoader->SetProgress((progress + part) / fullProgress, 0);
}

void LoaderManager::SetTag(std::string_view) {
  if (CurrentLoader) CurrentLoader->SetLoadingTag("");
}

std::string LoaderManager::GetTag() const { return CurrentLoader ? CurrentLoader->GetLoadingTag() : ""; }

LoaderManager& TheLoader() { return *Vestra::MainController::Instance->LoaderManager; }

}  // namespace Ostrel
