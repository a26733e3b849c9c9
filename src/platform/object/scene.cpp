/*
 * Holds the loaded scenes, makes the active and the persistent one when first asked for, and
 * searches and destroys their objects. All hands out a copy of the list, so callers can walk it
 * while scenes come and go.
 */
#include "platform/object/scene.h"

#include "platform/object/errors.h"

namespace platform {

namespace {

struct Loaded {
  std::vector<Ptr<Scene>> scenes;
  Ptr<Scene> active;
  Ptr<Scene> persistent;
};

Loaded& State() {
  // Never deleted, so it can still be reached while other statics are destroyed at exit.
  static auto& state = *new Loaded;
  return state;
}

SceneObject* FindActive(SceneObject& object, std::string_view name) {
  // An inactive object hides its whole branch. Otherwise a parent is found before its children,
  // and an earlier child's branch before the next child.
  if (!object.IsActive()) return nullptr;
  if (object.Name() == name) return &object;
  for (const Ptr<SceneObject>& child : object.Children()) {
    if (SceneObject* found = FindActive(*child, name)) return found;
  }
  return nullptr;
}

}  // namespace

void Scene::DestroyRoots() {
  // What is made meanwhile goes as well, but objects that make each other anew must come to an end.
  for (int round = 0; round < 10 && !roots_.empty(); ++round) {
    // Walks a copy, because destroying changes roots_; the copy also holds on to the objects until
    // the round is over.
    for (const Ptr<SceneObject>& root : std::vector(roots_)) root->DestroyNow();
  }
  for (const Ptr<SceneObject>& root : std::vector(roots_)) {
    LogError("{} was made while its scene ended", root->Name());
    root->Silence();
    root->DestroyNow();
  }
}

Scene& Scenes::Active() {
  Loaded& state = State();
  if (!state.active) {
    state.active = New<Scene>("");
    state.scenes.push_back(state.active);
  }
  return *state.active;
}

Scene& Scenes::Persistent() {
  Loaded& state = State();
  if (!state.persistent) state.persistent = New<Scene>("");
  return *state.persistent;
}

std::vector<Ptr<Scene>> Scenes::All() {
  std::vector<Ptr<Scene>> all = State().scenes;
  if (State().persistent) all.push_back(State().persistent);
  return all;
}

Ref<SceneObject> Scenes::FindObject(std::string_view name) {
  for (const Ptr<Scene>& scene : All()) {
    for (const Ptr<SceneObject>& root : scene->Roots()) {
      if (SceneObject* found = FindActive(*root, name)) return found;
    }
  }
  return {};
}

void Scenes::DestroyAll() {
  // The state is emptied only after all scenes have ended, so callbacks during the destruction
  // still find them.
  for (const Ptr<Scene>& scene : All()) scene->DestroyRoots();
  State() = {};
}

}  // namespace platform
