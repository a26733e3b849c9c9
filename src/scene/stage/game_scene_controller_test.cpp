/*
 * Checks loading, filling and unloading a second scene, and the layer helpers for whole trees of
 * objects.
 */
#include "scene/stage/game_scene_controller.h"

#include "platform/content/content.h"
#include "platform/loop/world.h"
#include "scene/stage/layer_controller.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a scene loads others, gives them objects and unloads them") {
  const GivenContent cave("scenes/Cave.json", "{}");
  GameSceneController& scenes = SceneObject::Make("Scenes").Add<GameSceneController>();
  SceneObject& lamp = SceneObject::Make("Lamp");

  // Additive keeps the current scene, and with it the controller that owns this task.
  const Ptr<Job> load = scenes.AsynchronousLoad("Cave", LoadMode::Additive).OwnedBy(scenes);
  Run(0.2f);
  CHECK_FALSE(load->Running());
  scenes.MovePrefabToScene(lamp, "Cave");
  CHECK(lamp.GetScene()->Name() == "Cave");
  // The lamp now belongs to Cave and is destroyed with it, which this reference shows by turning
  // empty.
  const Ref<SceneObject> known = lamp;
  scenes.UnloadScene("Cave").OwnedBy(scenes);
  Run(0.1f);
  CHECK_FALSE(Scenes::IsLoaded("Cave"));
  CHECK_FALSE(known);
}

TEST_CASE_FIXTURE(World, "whole trees go to the layer of objects") {
  SceneObject& tree = SceneObject::Make("Tree");
  SceneObject& leaf = SceneObject::Make("Leaf", &tree);
  LayerController::SetModelLayerRecursively(tree);
  CHECK(leaf.Layer() == LayerController::ModelLayer());
  tree.SetLayer(LayerController::ObjectLayer());
  // Prechecking looks at the top object only: the tree is on the object layer already, so the leaf
  // keeps its model layer. Without it the whole tree is set.
  LayerController::SetLayerRecursively(tree, true);
  CHECK(leaf.Layer() == LayerController::ModelLayer());
  LayerController::SetLayerRecursively(tree, false);
  CHECK(leaf.Layer() == LayerController::ObjectLayer());
  CHECK(LayerController::GetLayersWithoutObstacle()[1] == LayerController::GroundLayer());
}
