/*
 * Sends granted resources and stickers flying to their counters and credits each part when it
 * arrives. Add and AddSingle fill the list of parts; Release then walks it through
 * ReleaseNextPart, which gives itself to each flying part as the callback that starts the next.
 * Arrival comes back through OnPartReleaseComplete, which collects the part. The map kind waits
 * while windows are in the way, the window kind flies inside its window, and both cut the flight
 * short through CompleteAtOnce when their surroundings go away.
 */
#include "city/profile/awards/award.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/feature_windows/locations/location_building_window.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/awards/canvas_award_element.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award_division.h"
#include "city/windows/base_window.h"
#include "city/windows/widgets/map_award_element.h"
#include "city/windows/window_manager.h"
#include "platform/ui/input/double_click.h"

namespace Ostrel {

using namespace platform;

namespace {

// What the tables do not know has no picture, and no place in the inventory.
bool IsKnownAward(const Resource& resource) {
  // Only items are looked up. ResourceAwardPart::TryRelease relies on this check, as it reads the
  // item's data directly.
  if (resource.Type != AwardType::item) return true;
  const std::optional<int> id = resource.ResourceType().Id;
  if (id && TheDataBase().GetItemData(*id)) return true;
  Vestra::Report::Error("An award holds an unknown item: " + resource.ToString());
  return false;
}

Vector3 MiddleOfView() {
  const Vector3 camera = TheCamera().Object().LocalPosition();
  return {camera.x, camera.y, 0};
}

}  // namespace

void Award::Add(const Resources& resources) {
  for (const Ptr<Resource>& resource : resources) {
    if (!IsKnownAward(*resource)) continue;
    // parts.size() is read once, before the first piece is pushed, so the division sees what
    // earlier resources brought and not its own pieces.
    for (const Ptr<Resource>& piece : AwardDivision::DivideToParts(resource, parts.size()))
      parts.push_back(New<ResourceAwardPart>(*this, piece));
  }
}

void Award::AddSingle(Ptr<Resource> resource) {
  if (IsKnownAward(*resource)) parts.push_back(New<ResourceAwardPartSingle>(*this, std::move(resource)));
}

bool Award::IsComplete() const {
  return std::ranges::all_of(parts, [](const auto& part) { return part->IsReleaseComplete(); });
}

// Example: 11 of an item fly as 2, 2, 2, 2 and 3; once the first two have arrived, 7 are still
// counted here. A fake release counts nothing, since it will never credit.
int Award::CountNotYetHis(int itemId) const {
  int count = 0;
  for (const auto& part : parts) {
    const auto* const flies = dynamic_cast<const ResourceAwardPart*>(part.Get());
    if (Credits() && flies && flies->ItemId == itemId && !flies->IsReleaseComplete())
      count += flies->Resource->Count();
  }
  return count;
}

void Award::Release(Vestra::Callback<> onReleased) {
  if (!HaveParts()) return onReleased();
  if (!CanRelease()) return;
  // Stored before the start, because an award made only of tickets runs through all its parts, and
  // calls this, inside StartRelease.
  onAllPartsReleased = std::move(onReleased);
  StartRelease();
  CityAudioController::Instance->PlaySound(AudioClipType::PopupAwards);
}

void Award::StartRelease() {
  AwardController::Instance->KeepInFlight(*this);
  ReleaseNextPart();
}

void Award::ReleaseNextPart() {
  while (partIndex < std::ssize(parts)) {
    // The index moves on before TryRelease, so a callback that comes back during that call goes on
    // with the next part and does not repeat this one.
    const int index = partIndex++;
    AwardPart& part = *parts[index];
    if (!part.IsInited) part.InitElement(index, MakeElement(part));
    // True leaves the rest of the walk to the callback; false means that the part has counted
    // already, so the loop takes the next one.
    if (part.TryRelease(GetDestination(part), {this, &Award::ReleaseNextPart})) return;
  }
  OnAllPartsReleased();
}

void Award::CompleteAtOnce() {
  // Puts the walk at its end first, so a late callback from an element finds no part to launch.
  // CompleteRelease passes over parts that have landed and completes those that never took off.
  partIndex = static_cast<int>(parts.size());
  for (const auto& part : parts) part->CompleteRelease();
  OnAllPartsReleased();
}

// The field is emptied before the call, so the caller hears once even if both the walk and
// CompleteAtOnce get here. In a full walk that is when the last flying part begins to move, not
// when it lands.
void Award::OnAllPartsReleased() { std::exchange(onAllPartsReleased, {})(); }

Vector3 Award::GetDestination(const AwardPart& part) const { return AwardController::GetDestination(part); }

// --- Over the map

MapAward::MapAward() : Award(MiddleOfView()) {}
MapAward::MapAward(Entity& entity)
    : Award(entity.EntityBehaviour->Object().Position()), isEntityAward(true) {}

void MapAward::AddSticker(int stickerId) { parts.push_back(New<StickerAwardPart>(*this, stickerId)); }

// Skips CanRelease, so it does not wait for windows. Both fields are set before the start, since a
// ticket completes during it.
void MapAward::FakeRelease(Vestra::Callback<> onFirst) {
  if (!HaveParts()) return onFirst();
  isFakeRelease = true;
  onFirstPartReleased = std::move(onFirst);
  StartRelease();
}

bool MapAward::CanRelease() {
  if (!ShouldBeWaiting()) return true;
  AwardController::Instance->AddWaitingAward(*this);
  return false;
}

// What a building yields in its preview flies there.
bool MapAward::ShouldBeWaiting() const {
  const Ref<BaseWindow> front = TheWindows().CurrentWindow();
  if (front && front->Object().Find<LocationBuildingWindow>()) return !isEntityAward;
  return TheWindows().IsAnyWindowInQueueOrOpen();
}

// A map that is cleared takes the elements with it, and they would never arrive.
void MapAward::StartRelease() {
  TheWindows().OnWindowOpeningStart.Add(this, [this] { CompleteAtOnce(); });
  TheMap().OnLocationStartLoad.Add(this, [this] { CompleteAtOnce(); });
  TheMap().OnMapCleared.Add(this, [this] { CompleteAtOnce(); });
  Award::StartRelease();
}

Ref<IAwardElement> MapAward::MakeElement(const AwardPart& part) {
  return Instantiate(MapAwardElement::LoadTemplate(part.DropType()), &*TheMap().Awards);
}

void MapAward::OnPartReleaseComplete(AwardPart& part) {
  // Fires when the first part completes, by arrival or through CompleteAtOnce, and before anything
  // of it is collected.
  if (&part == parts.front().Get()) onFirstPartReleased();
  if (!isFakeRelease) part.Collect();
}

// --- In a window

WindowAward::WindowAward(BaseWindow& window, std::optional<Vector3> position, Ptr<AwardRoute> route)
    : Award(position.value_or(window.Object().Position())),
      window(window),
      route(route ? std::move(route) : New<AwardRoute>()) {}

// What moves up into the place of what was taken may have a price. Copies of the window's own objects all
// stand in their places from the start.
void WindowAward::StartRelease() {
  DoubleClick::CountsOnce();
  window->OnStartClose.Add(this, [this] { CompleteAtOnce(); });
  for (int index = 0; const auto& part : parts) {
    // The index also counts parts without a template, so each gets the number that ReleaseNextPart
    // would give it; that walk later skips InitElement for those made here.
    if (route->TemplateOf(*part)) part->InitElement(index, MakeElement(*part));
    ++index;
  }
  Award::StartRelease();
}

Vector3 WindowAward::GetPosition(const AwardPart& part) const {
  const Ref<SceneObject> shown = route->TemplateOf(part);
  return shown ? shown->Position() : Award::GetPosition(part);
}

// A little beyond the counter, so that it ends right on top of it.
Vector3 WindowAward::GetDestination(const AwardPart& part) const {
  if (const auto chosen = route->DestinationOf(part)) return *chosen;
  const Vector3 counter = Award::GetDestination(part);
  // From (0, 0) with a counter at (100, 0) the part flies to (110, 0).
  return counter + (counter - GetPosition(part)).Normalized() * 10;
}

Ref<IAwardElement> WindowAward::MakeElement(const AwardPart& part) {
  SceneObject* const parent = &window->Object();
  const Ref<SceneObject> shown = route->TemplateOf(part);
  if (!shown) return Instantiate(CanvasAwardElement::LoadPrefab(), parent);
  return Instantiate(*shown, parent).Add<CanvasAwardElementType2>();
}

}  // namespace Ostrel
