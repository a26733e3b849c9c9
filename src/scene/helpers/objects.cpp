/*
 * Searches object trees by name, writes a tag or a sorting order to whole trees, and starts loads
 * of sprites and templates. Both searches share one walk and differ only in the test they hand to
 * it. The sprite loads go back to the caller still running, whereas GetResource waits for its own
 * load and then makes an object from the template.
 */
#include "scene/helpers/objects.h"

#include "platform/draw/world/renderer.h"
#include "platform/scenes/template.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

namespace {

// The parent itself is not tested. With children A and B, and C below A, the order is A, C, B.
template <class Test>
Ref<SceneObject> FirstBelow(const SceneObject& parent, Test test) {
  for (const Ptr<SceneObject>& child : parent.Children()) {
    if (test(child->Name())) return child;
    if (const Ref<SceneObject> found = FirstBelow(*child, test)) return found;
  }
  return {};
}

Ptr<ContentLoad> BeginSprite(const std::string& path) {
  return ContentLoad::Begin(path, [](std::string_view name) -> Ptr<Counted> { return Sprite::Load(name); });
}

}  // namespace

Ref<SceneObject> AppUtils::FindGameObjectNameIndex(const SceneObject& parent, std::string_view part) {
  // An empty part is contained in every name, so it finds the first child.
  return FirstBelow(parent, [part](const std::string& name) { return name.contains(part); });
}
Ref<SceneObject> AppUtils::FindGameObjectNameEquals(const SceneObject& parent, std::string_view wanted) {
  return FirstBelow(parent, [wanted](const std::string& name) { return name == wanted; });
}

void AppUtils::SetTagRecursively(SceneObject& object, std::string_view tag) {
  object.SetTag(std::string(tag));
  for (const Ptr<SceneObject>& child : object.Children()) SetTagRecursively(*child, tag);
}

void AppUtils::SetSpriteOrderinLayer(SceneObject& root, int order) {
  for (const auto& sprite : root.FindAllBelow<SpriteRenderer>(Inactive::Include))
    sprite->SetSortingOrder(order);
}

Ptr<ContentLoad> AppUtils::GetItemBGAsync(int grade) {
  return BeginSprite(Format("BG/Img_ItemBg_Grade_{}", grade));
}
Ptr<ContentLoad> AppUtils::GetItemIconFromTypeAsync(std::string_view type) {
  return BeginSprite(Format("Icons/Items/{}", type));
}

Task<Ref<SceneObject>> AppUtils::GetResource(std::string path) {
  const Ptr<ContentLoad> load =
      ContentLoad::Begin(path, [](std::string_view name) -> Ptr<Counted> { return Template::Load(name); });
  co_await Until([load] { return load->IsDone(); });
  // A load can be done and still have no content, so this comes before the content is
  // dereferenced.
  if (!load->Content()) {
    Error(Format("GetResource is null {}", path));
    Raise("there is no template {}", path);
  }
  co_return Instantiate(static_cast<const Template&>(*load->Content()));
}

}  // namespace Vestra
