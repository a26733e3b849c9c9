/*
 * Puts a single template on a canvas of its own and draws outlines over what the canvases hold.
 * SetOutlines adds DrawOutlines to the window's drawing or cuts it off again, and FollowOutlineKey
 * calls it from the update loop. While it is added, DrawOutlines walks down from the outermost
 * canvases and then names the first graphic hit under the pointer.
 */
#include "platform/ui/preview.h"

#include "platform/draw/text/text_layout.h"
#include "platform/draw/window.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/graphic.h"
#include "platform/ui/ui_view.h"

namespace platform {

namespace {

void Outline(DrawList& list, const SceneObject& object, const Canvas& canvas) {
  // An inactive object ends the walk here, so its children get no outline either.
  if (!object.IsActive()) return;
  if (const RectTransform* rect = RectTransform::In(object)) {
    const auto [a, b, c, d] = rect->WorldCorners();
    // The first corner comes again at the end to close the outline.
    const Vector2 points[] = {canvas.ToScreen(a), canvas.ToScreen(b), canvas.ToScreen(c), canvas.ToScreen(d),
                              canvas.ToScreen(a)};
    list.Line(points, 1, Color{0.8f, 0, 0.6f, 0.8f});
  }
  for (const Ptr<SceneObject>& child : object.Children()) Outline(list, *child, canvas);
}

void NamePointed(DrawList& list) {
  std::vector<Graphic*> hits;
  const Vector2 pointer = Input::PointerPosition();
  EventSystem::HitAll(pointer, hits);
  if (hits.empty()) return;
  TextStyle style;
  style.size = 16;
  style.color = Color::White;
  // 16 less than the width of the screen leaves 8 on both sides, as the text is drawn from x 8.
  const TextLayout name(hits.front()->Object().PathText(), style, {Canvas::Screen().x - 16, 0});
  const Vector2 needed = name.Needed();
  list.Fill(Rect{0, 0, needed.x + 16, needed.y + 8}, Color{0, 0, 0, 0.8f});
  DrawText(list, name, {8, needed.y + 4});
}

void DrawOutlines(DrawList& list) {
  list.view = {};
  for (const Ref<Canvas>& canvas : Canvas::Outermost()) Outline(list, canvas->Object(), *canvas);
  NamePointed(list);
}

}  // namespace

Ref<SceneObject> ShowTemplate(std::string_view path) {
  const Ptr<Template> found = Template::Load(path);
  if (!found) return {};
  SceneObject& root = SceneObject::Make("Preview");
  root.Add<RectTransform>();
  root.Add<Canvas>();
  SceneObject& shown = Instantiate(*found, &root);
  shown.SetActive(true);
  if (const Ref<UIView> view = shown.Find<UIView>()) view->Show();
  return shown;
}

void SetOutlines(bool shown) {
  static Ptr<Tie> drawing;
  // A repeated call with the same value changes nothing, so DrawOutlines is not added twice.
  if (static_cast<bool>(drawing) == shown) return;
  if (drawing) drawing->Cut();
  drawing = shown ? Window::OnDraw().Add(Platform(), DrawOutlines) : Ptr<Tie>();
}

void FollowOutlineKey() {
  During(Phase::Update).Add(Platform(), [] {
    static bool shown = false;
    // Two strokes within one frame switch twice and cancel out.
    for (const Keystroke& stroke : Input::Keystrokes()) {
      if (stroke.text == "o" || stroke.text == "O") SetOutlines(shown = !shown);
    }
  });
}

}  // namespace platform
