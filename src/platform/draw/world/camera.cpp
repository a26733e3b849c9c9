/*
 * Draws the world through cameras. Active cameras and drawn things stand in two static containers,
 * so a frame starts from these rather than from a walk over every object. DrawAll takes the
 * cameras by ascending order; Draw then finds what meets the visible rectangle, sorts it and lets
 * each thing draw itself under a view from world units to pixels. The same matrix serves the
 * conversions between world, pixels and view. Both containers hold bare pointers, so whoever has
 * joined must leave before it is destroyed.
 */
#include "platform/draw/world/camera.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>
#include <unordered_set>

#include "platform/data/json.h"
#include "platform/draw/window.h"
#include "platform/draw/world/curtain.h"
#include "platform/draw/world/drawn.h"
#include "platform/object/described.h"
#include "platform/scenes/scene.h"

namespace platform {

DESCRIBE(Camera) {
  BASE(Component);
  FIELDS(orthographic, size, fieldOfView, order, inPicture, background, roots);
}

namespace {

// A multimap, because one object may carry several drawn things. Being local to the function, it
// is built at the first call, whichever file asks first.
std::unordered_multimap<const SceneObject*, const IDrawn*>& Things() {
  static std::unordered_multimap<const SceneObject*, const IDrawn*> things;
  return things;
}

// The active ones, in the order in which they became so. The scenes may hold many thousands of objects:
// nobody looks through them in every frame.
std::vector<Camera*>& Cameras() {
  static std::vector<Camera*> cameras;
  return cameras;
}

struct Entry {
  Sorting sorting;
  float depth;
  int place;  // in the tree
  const IDrawn* drawn;

  bool operator<(const Entry& other) const {
    if (sorting.layer != other.sorting.layer) return sorting.layer < other.sorting.layer;
    if (sorting.order != other.sorting.order) return sorting.order < other.sorting.order;
    // The greater z goes first: z = 3 is painted before z = 1 and ends up beneath it. The place
    // decides ties, because std::sort doesn't keep the order of equal entries.
    if (depth != other.depth) return depth > other.depth;
    return place < other.place;
  }
};

// Also when they have only an edge in common.
bool Meet(const Rect& a, const Rect& b) {
  return a.x <= b.Right() && a.Right() >= b.x && a.y <= b.Top() && a.Top() >= b.y;
}

// A city has many thousands of objects and shows some hundreds: so the way through the tree leads only to
// these.
class Search {
 public:
  explicit Search(const Rect& visible) : visible_(visible) {
    for (const auto& [object, drawn] : Things()) {
      if (!Meet(drawn->WorldBounds(), visible)) continue;
      // Marks the object and its ancestors, and stops at the first one already marked: its own
      // ancestors were marked along with it.
      for (const SceneObject* way = object; way && ways_.insert(way).second;) way = way->Parent();
    }
  }

  // Goes from parent to children, so at equal sorting and depth a child is drawn over its parent.
  // An inactive object cuts off everything below it.
  void Collect(const SceneObject& object) {
    if (!ways_.contains(&object) || !object.IsActive()) return;
    const auto [first, last] = Things().equal_range(&object);
    for (auto thing = first; thing != last; ++thing) {
      const IDrawn& drawn = *thing->second;
      // The object may be marked only because of a child or another of its things, so each thing
      // is tested again.
      if (!Meet(drawn.WorldBounds(), visible_)) continue;
      found.push_back({drawn.GetSorting(), object.World().origin.z, int(found.size()), &drawn});
    }
    for (const Ptr<SceneObject>& child : object.Children()) Collect(*child);
  }

  std::vector<Entry> found;

 private:
  Rect visible_;
  std::unordered_set<const SceneObject*> ways_;
};

}  // namespace

void DrawnThings::Join(const SceneObject& object, const IDrawn& drawn) { Things().emplace(&object, &drawn); }

void DrawnThings::Leave(const SceneObject& object, const IDrawn& drawn) {
  const auto [first, last] = Things().equal_range(&object);
  const auto found = std::find_if(first, last, [&](const auto& thing) { return thing.second == &drawn; });
  // Takes out this one pair; other things under the same object stay. A pair that never joined
  // changes nothing.
  if (found != last) Things().erase(found);
}

const std::vector<std::string>& SortingLayerNames() {
  // Read once, at the first call. Without the file there is a single layer, "Default".
  static const auto names =
      FromJson<std::vector<std::string>>(ReadContent("sorting_layers.json").value_or("[\"Default\"]"));
  return names;
}

int SortingLayerNumber(std::string_view name) {
  const auto& names = SortingLayerNames();
  const auto found = std::find(names.begin(), names.end(), name);
  return found == names.end() ? 0 : int(found - names.begin());
}

void Camera::OnEnable() { Cameras().push_back(this); }
void Camera::OnDisable() { std::erase(Cameras(), this); }

Ref<Camera> Camera::Main() {
  Ref<Camera> front;
  for (Camera* const camera : Cameras()) {
    if (camera->Object().Tag() != "MainCamera") continue;
    // At equal order the camera that was enabled earlier stays in front, since only a greater
    // order replaces it.
    if (!front || camera->order > front->order) front = camera;
  }
  return front;
}

float Camera::PixelWidth() const { return target_ ? float(target_->Width()) : Window::Size().x; }
float Camera::PixelHeight() const { return target_ ? float(target_->Height()) : Window::Size().y; }

// One that sees in perspective shows the plane of the map as large as it would look from its distance.
float Camera::HalfHeight() const {
  // Dividing by 360 halves the angle and turns it into radians. With 60 degrees at z = -10 this
  // gives 10 * tan(30°), about 5.77 units.
  const float half =
      orthographic ? size : std::abs(Object().Position().z) * std::tan(fieldOfView * kPi / 360);
  // Keeps the divisions by this height finite when the size is 0 or a perspective camera stands at
  // z = 0.
  return std::max(half, 1e-4f);
}

Matrix Camera::WorldToPixels() const {
  // Pixels per unit, the same for both axes: 1080 pixels and a half height of 5 give 108. The
  // scale of the camera's object is left out on purpose of the matrix; only its position and
  // rotation count.
  const float scale = PixelHeight() / (2 * HalfHeight());
  const Matrix toPixels = Matrix::Of({PixelWidth() / 2, PixelHeight() / 2, 0}, {}, {scale, scale, 1});
  return toPixels * Matrix::Of(Object().Position(), Object().Rotation(), Vector3::One).Inverse();
}

Vector3 Camera::WorldToScreen(const Vector3& world) const { return WorldToPixels().Point(world); }
Vector3 Camera::ScreenToWorld(const Vector3& pixel) const { return WorldToPixels().Inverse().Point(pixel); }

Vector3 Camera::WorldToView(const Vector3& world) const {
  const Vector3 pixel = WorldToScreen(world);
  return {pixel.x / PixelWidth(), pixel.y / PixelHeight(), pixel.z};
}

Vector3 Camera::ViewToWorld(const Vector3& place) const {
  return ScreenToWorld({place.x * PixelWidth(), place.y * PixelHeight(), place.z});
}

Camera::Ray Camera::RayThrough(Vector2 pixel) const {
  // All rays run parallel, also for a camera in perspective; only the origin depends on the pixel.
  return {ScreenToWorld({pixel.x, pixel.y, 0}), Object().Rotation() * Vector3::Forward};
}

Rect Camera::VisibleWorld() const {
  const Vector2 half(HalfHeight() * PixelWidth() / PixelHeight(), HalfHeight());
  return Rect::Around(Object().Position().XY(), half * 2);
}

bool Camera::Sees(const Rect& area) const { return Meet(area, VisibleWorld()); }

void Camera::Draw(DrawList& list) const {
  list.view = {};
  list.view.clip = {0, 0, PixelWidth(), PixelHeight()};
  // A fully transparent background leaves what earlier cameras have drawn into the same list.
  if (background.a > 0) list.Fill(list.view.clip, background);

  Search search(VisibleWorld());
  if (roots.empty()) {
    for (const Ptr<Scene>& scene : Scenes::All()) {
      for (const Ptr<SceneObject>& root : scene->Roots()) search.Collect(*root);
    }
  }
  // Roots that are gone are skipped. If all of them are, nothing is drawn: the list itself isn't
  // empty, so the scenes don't take their place.
  for (const Ref<SceneObject>& root : roots) {
    if (root) search.Collect(*root);
  }
  std::sort(search.found.begin(), search.found.end());

  DrawList::View view = list.view;
  view.matrix = WorldToPixels();
  view.density = PixelHeight() / (2 * HalfHeight());
  for (const Entry& entry : search.found) {
    // Each thing gets a fresh view, since drawing may change it: Particles multiplies the matrix
    // of its object into it.
    list.view = view;
    Fence([&] { entry.drawn->DrawInWorld(list); });
  }
}

void Camera::RenderNow() {
  DrawList list;
  Draw(list);
  const TextureId target = target_ ? target_->Target() : 0;
  // The window is cleared to an opaque colour, while a texture keeps the transparency of the
  // background.
  CurrentGraphics().Clear(target, target_ ? background : background.WithAlpha(1));
  CurrentGraphics().Draw(target, list.Content());
}

void Camera::DrawAll(DrawList& window) {
  // Sorted by order; equal ones stay in the order in which they were enabled, because a multimap
  // inserts behind its equals.
  std::multimap<int, Ref<Camera>> cameras;
  for (Camera* const camera : Cameras()) {
    if (!camera->inPicture) cameras.emplace(camera->order, camera);
  }
  for (const auto& [order, camera] : cameras) {
    if (camera->target_) {
      camera->RenderNow();
    } else if (!Curtain::IsAnyClosed()) {
      camera->Draw(window);
    }
  }
}

}  // namespace platform
