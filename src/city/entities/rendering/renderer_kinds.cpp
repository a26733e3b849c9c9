/*
 * Decides which template an entity is drawn with and what happens when that is missing. UpdateView
 * of a kind stores what is wanted, builds a name from it and calls LoadModel. A model that arrives
 * is swapped in and its renderers and click area are taken, then come UpdatePrefs and LoadingDone.
 * The order counts: UpdatePrefs works on the parts just taken, and LoadingDone has the culling
 * read the new bounds. A kind with several renderers repeats sorting, visibility and tint for its
 * parts.
 */
#include "city/entities/rendering/renderer_kinds.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map_utils.h"
#include "core/constants/city_game.h"
#include "core/graphics/building_models.h"
#include "core/graphics/materials.h"
#include "core/resources/models/res_mapping.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

namespace {

// Values for fenceLift, in half tile heights.
constexpr float liftUp = 1, liftDown = -1;

ResMapping::Step NumberOf(const ShownStep& step) {
  return step ? ResMapping::Step(step->CurrentBuildStep) : std::nullopt;
}

}  // namespace

// --- One template

void PrefabMeshRenderer::UpdateView(std::string_view prefix, std::string_view model, bool isVisible,
                                    std::string_view suffix) {
  // When the wanted name is on show already, a load still under way is cancelled, or it would
  // replace the right model later.
  modelPrefix = prefix;
  Model = model;
  smartConectionDir = suffix;
  // A piece of road is asked again whenever a neighbour changes.
  if (viewChild && shownName_ == modelPrefix + Model + smartConectionDir) return CancelLoad();
  Load(isVisible);
}

void PrefabMeshRenderer::Load(bool isVisible) {
  const std::string name = modelPrefix + Model + smartConectionDir;
  LoadModel(name, isVisible, {this, [this, name, isVisible](const Ref<SceneObject>& model) {
                                if (!model && smartConectionDir == "_se")
                                  return ReportMissing("PrefabMeshRenderer", name);
                                // Any other suffix falls back to _se, and a miss there is reported
                                // above, which ends the retries: _nw, then _se, then the report.
                                if (!model) {
                                  smartConectionDir = "_se";
                                  return Load(isVisible);
                                }
                                shownName_ = name;
                                ReplaceViewChild(*model, liftUp);
                                TakeBuildingParts(*model);
                                UpdatePrefs();
                                LoadingDone();
                              }});
}

// --- A template for each step and direction

std::string EntityChildrenMeshesRenderer::AssetName(const Look& look, Ostrel::Direction direction) {
  if (look.ignoreDirection) direction = Direction::none;
  return look.model + ResMapping::GetBuildingStepDirection(look.model, NumberOf(look.step), direction) +
         look.smartConectionDir;
}

void EntityChildrenMeshesRenderer::UpdateView(Look look, bool isVisible) {
  look_ = std::move(look);
  Model = look_.model;
  ColliderOnly = look_.colliderOnly;
  // Stays set through later looks that do not ask for it, until OnAnimationArrived clears it.
  waitForAnim |= look_.waitForAnim;
  SetMipMapView(isVisible);
}

void EntityChildrenMeshesRenderer::SetMipMapView(bool isVisible) {
  const std::string name = AssetName(look_, direction);
  ResourcesManager& resources = *ResourcesManager::Instance;
  // Stored paths make the template unnecessary. CancelLoad is needed because no new request
  // outdates a former one on this way.
  if (ColliderOnly && resources.IsAssetExist(name + "_path")) {
    CancelLoad();
    const Ptr<PCArray> stored = resources.Entities->TryLoadAsset<PCArray>(name + "_path");
    return ShowOnlyCollider(stored.Get(), {});
  }
  LoadModel(name, isVisible, {this, [this, isVisible](const Ref<SceneObject>& model) {
                                if (model) return SetMipMapViewGood(*model);
                                // With no template there is no shape either: an empty object
                                // without a collider takes its place, and no error is reported.
                                if (ColliderOnly) return ShowOnlyCollider(nullptr, {});
                                SetMipMapViewFailSE(isVisible);
                              }});
}

void EntityChildrenMeshesRenderer::SetMipMapViewFailSE(bool isVisible) {
  // The last try is the plain model at the same step facing se, without the smart connection
  // suffix and even if the look ignores directions.
  const std::string name = AssetName({.model = Model, .step = look_.step}, Direction::se);
  LoadModel(name, isVisible, {this, [this, name](const Ref<SceneObject>& model) {
                                if (!model) return ReportMissing("EntityChildrenMeshesRenderer", name);
                                SetMipMapViewGood(*model);
                              }});
}

void EntityChildrenMeshesRenderer::SetMipMapViewGood(SceneObject& model) {
  if (ColliderOnly) {
    const BuildingPrefabHelper& helper = *model.Find<BuildingPrefabHelper>();
    model.SetActive(false);
    model.Destroy();
    return ShowOnlyCollider(helper.PCArray(), helper.Centered ? FootprintMiddle() : Vector3());
  }
  if (waitingChild_) waitingChild_->Destroy();
  waitingChild_ = model;
  // The former model stays in view until the animation comes, so both change together.
  if (waitForAnim) return model.SetActive(false);
  ContinueLoad();
}

void EntityChildrenMeshesRenderer::OnAnimationArrived() {
  // Animation and model can arrive in either order: a model that is first waits in waitingChild_,
  // and if the animation is first the cleared flag lets the model through at once.
  waitForAnim = false;
  if (waitingChild_) ContinueLoad();
}

void EntityChildrenMeshesRenderer::ContinueLoad() {
  SceneObject& model = *std::exchange(waitingChild_, nullptr);
  model.SetActive(true);
  ReplaceViewChild(model, liftDown);
  TakeBuildingParts(model);
  UpdatePrefs();
  LoadingDone();
}

// An empty object takes the model's place and carries just the collider, or nothing when paths is
// null. With no mesh to sort or tint, UpdatePrefs is left out.
void EntityChildrenMeshesRenderer::ShowOnlyCollider(const IPCArray* paths, const Vector3& at) {
  SceneObject& area = SceneObject::Make("collider", ViewObject.Get());
  ReplaceViewChild(area, 0);
  area.SetLocalPosition(at);
  meshRenderer = nullptr;
  collider = paths ? &area.Add<PolygonCollider>() : nullptr;
  if (paths) paths->SetPaths(*collider);
  LoadingDone();
}

MinMax EntityChildrenMeshesRenderer::CullingBounds() const {
  // Without a mesh the base would answer Zero, which counts as always shown.
  if (IsLoaded() && ColliderOnly && collider) return MinMax(collider->Bounds());
  return EntityRenderer::CullingBounds();
}

MapCanvasRenderer::MapCanvasRenderer(Canvas& canvas, Ostrel::Entity& entity, SceneObject& viewObject,
                                     EntityRenderer* oldRenderer, bool visible)
    : EntityChildrenMeshesRenderer(entity, viewObject, oldRenderer, visible), canvasRenderer(canvas) {}

void MapCanvasRenderer::ApplySorting() {
  EntityRenderer::ApplySorting();
  canvasRenderer->SetSortingLayer(std::string(Consts::GetSortingLayerName(SortingLayerName())));
  // Above the model: at order 10 the footprint has 9, the model 10 and the canvas 11.
  canvasRenderer->SetOrder(SortingOrder() + 1);
}

void MapCanvasRenderer::SetVisibleInternal(bool value) {
  EntityRenderer::SetVisibleInternal(value);
  canvasRenderer->SetEnabled(value);
}

// --- Several renderers

void Entity3DRenderer::UpdateView(std::string_view model, bool isVisible, ShownStep step) {
  Model = model;
  buildStepNumber = step;
  const std::string name = Model + ResMapping::GetBuildingStepDirection(Model, NumberOf(step), direction);
  LoadModel(name, isVisible, {this, [this](Ref<SceneObject> found) {
                                // The plain model is the fallback, made on the spot; LoadModel
                                // adds _pref itself, while this call needs it in the name.
                                if (!found)
                                  found = ResourcesManagerExt::TryInstantiatePrefab(
                                      *ResourcesManager::Instance, Model + "_pref", ViewObject.Get());
                                if (!found) return ReportMissing("Entity3DRenderer", Model);
                                Show(*found);
                              }});
}

void Entity3DRenderer::Show(SceneObject& model) {
  ReplaceViewChild(model, liftUp);
  // Set before UpdatePrefs, whose overrides here leave the parts alone while it is null.
  helper = model.Find<CustomMapobjectHelper>();
  collider = helper->ClickArea;
  // An empty list makes at throw, so a template needs at least one renderer.
  meshRenderer = helper->Renderers.at(0);
  // Own materials let UpdateMaterial tint this entity alone.
  for (const Ref<Renderer>& part : helper->Renderers) part->OwnMaterial();
  UpdatePrefs();
  LoadingDone();
}

MinMax Entity3DRenderer::CullingBounds() const {
  // The click area serves as bounds; before a model is there this is Zero, so the entity is not
  // culled.
  return collider ? MinMax(collider->Bounds()) : MinMax::Zero;
}

void Entity3DRenderer::ApplySorting() {
  EntityRenderer::ApplySorting();
  if (!helper) return;
  for (const Ref<Renderer>& part : helper->Renderers) Sort(*part);
  // Its depth follows from its cell.
  if (!helper->DisablePositionUpdate)
    viewChild->SetPosition(
        MapUtils::MakePixelsFromFloatIsometric(Entity->IsometricData->Position().ToVector2(), true));
}

void Entity3DRenderer::SetVisibleInternal(bool value) {
  EntityRenderer::SetVisibleInternal(value);
  if (!helper) return;
  for (const Ref<Renderer>& part : helper->Renderers) part->SetEnabled(value);
}

void Entity3DRenderer::UpdateMaterial() {
  // Takes the place of the base version, so neither the shared white material nor the outline
  // plays a part. Sprites get the tint as their own colour, other renderers through their
  // material.
  if (!helper || !helper->TintEnable) return;
  const platform::Color tint = Color() * Brightness();
  for (const Ref<Renderer>& part : helper->Renderers) {
    if (auto* sprite = dynamic_cast<SpriteRenderer*>(part.Get())) {
      sprite->SetColor(tint);
    } else {
      part->OwnMaterial().SetColor(AlphaShader::Tint, tint);
    }
  }
}

void CustomMapobjectMeshRenderer::UpdateView(std::string_view prefix, std::string_view model,
                                             bool isVisible) {
  modelPrefix = prefix;
  Model = model;
  Load(isVisible);
}

void CustomMapobjectMeshRenderer::Load(bool isVisible) {
  LoadModel(modelPrefix + Model, isVisible,
            {this, [this](const Ref<SceneObject>& model) {
               // A miss is just reported: no loading board is requested and the state does not
               // change.
               if (!model)
                 return Vestra::Report::Error(Format("'{}{}_pref' loading failed.", modelPrefix, Model));
               ReplaceViewChild(*model, liftUp);
               const CustomMapobjectHelper& helper = *model->Find<CustomMapobjectHelper>();
               collider = helper.ClickArea;
               meshRenderer = helper.Renderers.at(0);
               for (const Ref<Renderer>& part : model->FindAllBelow<Renderer>()) part->OwnMaterial();
               UpdatePrefs();
               LoadingDone();
             }});
}

MinMax CustomMapobjectMeshRenderer::CullingBounds() const { return MinMax::Zero; }

// --- The scaffold

std::string BuildProcessRenderer::MeshName(int step) const {
  // For a tall 2 by 3 building facing sw, step 1 gives
  // Entities/build_process/building_2_3_tall_sw_x2/building_2_3_tall_sw_x2_frame1. Square ones
  // have no facing part; directions other than se count as sw.
  const EntityData& data = *Entity->Data;
  const Vestra::Vector2i size = data.MapData.Size;
  const std::string_view facing = direction == Direction::se ? "_se" : "_sw";
  const std::string name = Format("building_{}_{}{}{}_x2", size.x, size.y,
                                  data.ViewData.BuildingViewType == BuildingViewType::tall ? "_tall" : "",
                                  size.x != size.y ? facing : "");
  return Format("Entities/build_process/{0}/{0}_frame{1}", name, step);
}

void BuildProcessRenderer::UpdateView(BuildStepNumber step) {
  m_buildStep = step;
  const std::string name = MeshName(step.CurrentBuildStep);
  LoadModel(name, true,
            {this, [this, name, step](const Ref<SceneObject>& model) {
               // A missing step shows the one before: from 3 to 2, 1 and 0 if need be, and a
               // missing 0 is the error.
               if (!model && step.CurrentBuildStep > 0)
                 return UpdateView({step.CurrentBuildStep - 1, step.TotalBuildSteps});
               if (model) {
                 ReplaceViewChild(*model, 0);
                 TakeBuildingParts(*model);
                 UpdatePrefs();
               } else {
                 Vestra::Report::Error("Missing build process mesh: " + name.substr(name.rfind('/') + 1));
               }
               // Reached even without a mesh, so the loading board does not stay.
               LoadingDone();
             }});
}

}  // namespace Ostrel
