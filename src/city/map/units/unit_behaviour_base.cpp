/*
 * Ties what is drawn of a unit to the AI that moves it. Waking creates the AI and the renderer
 * group and enters that group in the map's culling; from then on a frame updates the AI first and
 * draws afterwards, if the unit is in view. The AI reports a new cell through CellChanged, which
 * sorts the picture anew. On leaving, the fade runs out, the AI is destroyed and then the object,
 * and OnDestroy tells the listeners and takes the renderers out of culling.
 */
#include "city/map/units/unit_behaviour_base.h"

#include "city/map/grid/culling.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "city/map/units/ai/path_map_ai.h"
#include "city/map/units/unit_renderer.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/frame.h"
#include "platform/loop/task.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(UnitBehaviourBase) {
  BASE(Component);
  FIELDS(Renderers);
}

namespace {

// In alpha per second, so a full fade between 0 and 1 takes a quarter of a second.
constexpr float kFadePerSecond = 4;

class UnitInputHandler final : public BaseInputHandler {
 public:
  explicit UnitInputHandler(UnitBehaviourBase& unit) : unit(unit) {}
  void OnClick() override {
    if (unit) unit->SpeedUp();
  }

 private:
  Ref<UnitBehaviourBase> unit;
};

}  // namespace

Ref<UnitBehaviourBase> UnitBehaviourBase::Create(std::string_view name) {
  return ResourcesManagerExt::InstantiatePrefabByComponent<UnitBehaviourBase>(
      *ResourcesManager::Instance, Format("{}{}", PATH, name), TheMap().Units.Get());
}

void UnitBehaviourBase::OnWake() {
  AI = CreateAI();
  unitRenderer = New<UnitRenderer>(Renderers);
  TheMap().Culling->AddToCulling(unitRenderer);
  // Comes after the renderer is made, since CellChanged, which is there for the AI to call, uses
  // unitRenderer without a test.
  AI->Init(*this);
  inputHandler = CreateInputHandler();
}

Ptr<BaseInputHandler> UnitBehaviourBase::CreateInputHandler() { return New<UnitInputHandler>(*this); }

// Out of sight it goes on deciding and moving, and only its cell is followed.
void UnitBehaviourBase::OnUpdate() {
  if (AI) AI->Update();
  // AI is tested again because a Despawn from within Update leaves it null.
  if (AI && !unitRenderer->Culled()) Show();
}

void UnitBehaviourBase::CellChanged(Vector2i position, int moveDirection) {
  Map& map = TheMap();
  const Vector2i cell = position - map.Indent;
  // Show doesn't run for a culled unit, so the object is moved here, before culling is updated;
  // otherwise its bounds would stay where it was last seen.
  if (unitRenderer->Culled()) Object().SetPosition(MapUtils::MakePixelsFromIsometric(cell, false));
  map.Culling->UpdateCulling(unitRenderer, false);
  unitRenderer->SetSortingLayerName(MapSortingData::GetOrder(cell, map.CurrentLocation->Id));
  UpdateDirection(moveDirection);
}

Vector2i UnitBehaviourBase::Position() const { return Vector2i(AI->GetPrecisePosition().pos); }

Ref<BaseInputHandler> UnitBehaviourBase::InputHandler() const { return inputHandler; }
SortingLayers UnitBehaviourBase::SortingLayerName() const { return unitRenderer->SortingLayerName(); }
int UnitBehaviourBase::SortingOrder() const { return unitRenderer->SortingOrder(); }

void UnitBehaviourBase::InterruptHandler() {
  if (!destroyed) return OnInterrupt();
  Vestra::Report::Error(
      "UnitBehaviourBase : InterruptHandler(): attempt to invoke OnInterrupt() method on destroyed object. "
      "this attempt was ignored.",
      1);
}

// --- Coming and going

UnitProcess UnitBehaviourBase::OnFadeIn() { return Fade(0, 1); }
UnitProcess UnitBehaviourBase::OnFadeOut() { return Fade(1, 0); }

// Sets one alpha per frame. With frames of 0.1 s a fade-in gives 0, 0.4 and 0.8; the next step
// reaches 1 and ends the loop, so the target itself is set after it.
UnitProcess UnitBehaviourBase::Fade(float from, float to) {
  for (float alpha = from; alpha != to; alpha = MoveTowards(alpha, to, kFadePerSecond * FrameStep())) {
    SetAlpha(alpha);
    co_yield UnitProcess::Wait();
  }
  SetAlpha(to);
}

void UnitBehaviourBase::FadeOutAndDespawn() {
  if (AI) Leave().OwnedBy(this);
}

Task<> UnitBehaviourBase::Leave() {
  ProcessStack fade(AI->FadeOut());
  // AI is tested after each wait as well, because the unit may have been despawned by someone else
  // in the meantime.
  for (fade.Advance(); AI && !fade.IsEmpty(); fade.Advance()) co_await NextFrame();
  Despawn();
}

void UnitBehaviourBase::Despawn() {
  DestroyAI();
  Object().Destroy();
}

void UnitBehaviourBase::OnDestroy() {
  OnDestroyed(*this);
  DestroyAI();
  destroyed = true;
  const Ref<MapController> controller = MapController::Instance;
  // The map, its controller or its culling may be gone before the unit is, so each is tested
  // before use.
  if (!unitRenderer || !controller || !controller->Map) return;
  if (const auto& culling = controller->Map->Culling) culling->RemoveFromCulling(unitRenderer);
}

void UnitBehaviourBase::DestroyAI() {
  // The field is emptied before Destroy is called, so the AI is destroyed once although both
  // Despawn and OnDestroy come through here.
  if (const Ptr<PathMapAI> ai = std::exchange(AI, nullptr)) ai->Destroy();
}

}  // namespace Ostrel
