/*
 * Shows one template by itself, fills its empty lists and placeholder texts with examples, can put
 * a blurred picture of a town behind it, and draws outlines over the canvases that are up.
 * ShowTemplate comes first, since the object that it returns is what the other two helpers work
 * on. The outlines do not depend on it: they walk the outermost canvases at each draw and are
 * switched through one static tie, from code or with a key.
 */
#include "platform/ui/screens/preview.h"

#include "platform/draw/text/text_layout.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/graphics/theme.h"
#include "platform/ui/input/event_system.h"
#include "platform/ui/layout/recycling_list.h"
#include "platform/ui/ui_view.h"

namespace platform {

namespace {

// An inactive object ends the walk, so nothing below it is outlined either. One without a
// RectTransform draws nothing itself, yet its children are still visited.
void Outline(DrawList& list, const SceneObject& object, const Canvas& canvas) {
  if (!object.IsActive()) return;
  if (const RectTransform* rect = RectTransform::In(object)) {
    const auto [a, b, c, d] = rect->WorldCorners();
    // Four corners make five points: the first is repeated to close the line.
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
  // The layout gets the screen width less 16 and the strip adds 16 again, so a path that fills its
  // layout makes a strip just as wide as the screen.
  const TextLayout name(hits.front()->Object().PathText(), style, {Canvas::Screen().x - 16, 0});
  const Vector2 needed = name.Needed();
  list.Fill(Rect{0, 0, needed.x + 16, needed.y + 8}, Color{0, 0, 0, 0.8f});
  DrawText(list, name, {8, needed.y + 4});
}

void DrawOutlines(DrawList& list) {
  list.view = {};
  for (const Ref<Canvas>& canvas : Canvas::Outermost()) Outline(list, canvas->Object(), *canvas);
  // The name is drawn last, so that its strip covers the outlines.
  NamePointed(list);
}

// What stands on no canvas brings its own, or is a piece of a map.
SceneObject* PlaceFor(const Template& shown) {
  if (!RectTransform::In(shown.Root())) return nullptr;
  SceneObject& root = SceneObject::Make("Preview");
  root.Add<RectTransform>();
  root.Add<Canvas>();
  return &root;
}

}  // namespace

Ref<SceneObject> ShowTemplate(std::string_view path) {
  const Ptr<Template> found = Template::Load(path);
  if (!found) return {};
  // The result is the root of the template itself; the Preview canvas, if PlaceFor made one, is
  // its parent.
  SceneObject& shown = Instantiate(*found, PlaceFor(*found));
  shown.SetActive(true);
  if (const Ref<UIView> view = shown.Find<UIView>()) view->Show();
  return shown;
}

namespace {

// Rows for a list of which nobody knows the rows yet.
class ExampleRows final : public Component, public IListSource {
 public:
  static void Describe(Description<ExampleRows>);
  // The pattern from which each row is taken, and the measure of its height. Both methods
  // dereference it, so it has to be set before the list gets this source.
  Ref<ListCell> cell;

  int GetNumberOfCells(RecyclingList&) override { return 8; }
  float GetCellViewSize(RecyclingList&, int) override { return RectTransform::Of(cell->Object()).Height(); }
  ListCell& GetCellView(RecyclingList& list, int) override { return list.TakeCell(*cell); }
};
DESCRIBE(ExampleRows) {
  BASE(Component);
  FIELDS(cell);
}

// The first match decides and case counts: "RewardTime" gives a time and not 260, while "reward"
// falls through to "3".
std::string ExampleOf(std::string_view name) {
  const auto has = [name](std::string_view word) { return name.find(word) != name.npos; };
  if (has("Time")) return "02:14:09";
  if (has("Reward") || has("Price") || has("Cost")) return "260";
  if (has("Level")) return "12";
  return "3";
}

}  // namespace

void ShowExamples(SceneObject& shown) {
  const auto cells = shown.FindAllBelow<ListCell>(Inactive::Include);
  for (const Ref<RecyclingList>& list : shown.FindAllBelow<RecyclingList>()) {
    // A list with a source of its own keeps it. The others all share the first cell found,
    // wherever in the screen it stands.
    if (list->HasSource() || cells.empty()) continue;
    ExampleRows& rows = list->Object().Add<ExampleRows>();
    rows.cell = cells.front();
    list->SetSource(rows);
    list->ReloadData();
  }
  for (const Ref<Text>& text : shown.FindAllBelow<Text>()) {
    // The name of the parent decides, not that of the text: a "…" below "Price" becomes "260".
    const SceneObject& around = *text->Object().Parent();
    if (around.Name() == "Texts")
      text->SetText("Bring three roses before the fair opens. Red ones, please, and mind the thorns.");
    if (text->GetText() == "…") text->SetText(ExampleOf(around.Name()));
  }
}

void ShowTownBehind(const SceneObject& shown) {
  constexpr int kSmaller = 4, kBlur = 2;
  constexpr Vector2 kOver(16, 16);  // the edge of a blurred picture is clear
  const Ptr<Template> town = Template::Load("Samples/Town");
  if (!RectTransform::In(shown) || !town) return;
  SceneObject& map = Instantiate(*town);
  // A quarter of each side: a window of 1080 by 1920 is drawn at 270 by 480, which leaves a
  // sixteenth of the pixels to blur.
  const Vector2 size = Window::Size() / kSmaller;
  const auto still = New<Texture>(int(size.x), int(size.y));
  const Ref<Camera> camera = map.FindBelow<Camera>();
  camera->SetTarget(still);
  camera->RenderNow();

  SceneObject& behind = SceneObject::Make("Behind");
  behind.Add<RectTransform>();
  // Canvases of order 0 and above are drawn over this one.
  behind.Add<Canvas>().SetOrder(-1);
  const auto fill = [&](std::string_view name) -> Image& {
    SceneObject& part = SceneObject::Make(std::string(name), &behind);
    RectTransform& rect = part.Add<RectTransform>();
    rect.FillParent();
    rect.SetOffsets(-kOver, kOver);
    return part.Add<Image>();
  };
  fill("Town").SetSprite(New<Sprite>(New<Texture>(still->Pixels().Blurred(kBlur), "town")));
  // The picture has its own blurred copy by now, so the town need not run on behind it.
  map.DestroyNow();
  Color color;
  // A screen with its own Veil is not darkened twice, and without the colour in the theme the
  // picture stays bare.
  if (shown.FindChild("Veil") || !Theme::FindColor("veil", color)) return;
  Image& veil = fill("Veil");
  veil.SetLook("plain");
  veil.SetColor(color);
}

void SetOutlines(bool shown) {
  static Ptr<Tie> drawing;
  // The tie is the state: holding one means on. Asking twice for the same thing therefore never
  // adds a second drawing.
  if (static_cast<bool>(drawing) == shown) return;
  if (drawing) drawing->Cut();
  drawing = shown ? Window::OnDraw().Add(Platform(), DrawOutlines) : Ptr<Tie>();
}

void FollowOutlineKey() {
  During(Phase::Update).Add(Platform(), [] {
    static bool shown = false;
    for (const Keystroke& stroke : Input::Keystrokes()) {
      // Each stroke flips the state, so two within one frame cancel out.
      if (stroke.text == "o" || stroke.text == "O") SetOutlines(shown = !shown);
    }
  });
}

}  // namespace platform
