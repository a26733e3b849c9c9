/*
 * Reads the screen as a player would see it: what is shown, where it lies, what can be touched and
 * what looks wrong. AreaOf turns an object into screen coordinates, VisibleAreaOf cuts that down
 * to what masks and the screen's edge leave, and PlaceToTouch asks whether its middle is free. The
 * searches by words or name, the descriptions and the list of blemishes are built on these, so a
 * change in the first steps reaches them all.
 */
#include "journeys/kit/screen.h"

#include <algorithm>
#include <cctype>

#include "journeys/kit/translated.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/draw/text/tags.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/scenes/scene.h"
#include "platform/text/texts.h"
#include "platform/ui/canvas.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/screens/no_money_note.h"

namespace Journeys {

using namespace platform;

namespace {

constexpr float faint = 0.05f;

Rect WholeScreen() { return Rect::Between({}, Canvas::Screen()); }

// Takes two opposite corners in either order, since a projection may turn them round.
Rect Spanned(Vector2 a, Vector2 b) {
  return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
}

bool IsOnCanvas(const SceneObject& object) { return RectTransform::In(object) && Canvas::Around(object); }

bool IsShown(const SceneObject& object) {
  if (!object.IsActive()) return false;
  // The alphas multiply up to a group that ignores its parents, which itself still counts. Two
  // groups at 0.2 give 0.04, which is hidden, though each alone would show.
  float alpha = 1;
  for (const auto& group : object.FindAllAbove<CanvasGroup>()) {
    if (!group->IsActive()) continue;
    alpha *= group->Alpha();
    if (group->IgnoresParents()) break;
  }
  const auto canvases = object.FindAllAbove<Canvas>();
  return alpha > faint &&
         std::ranges::all_of(canvases, [](const auto& canvas) { return canvas->IsActive(); });
}

bool IsSeen(const Graphic& graphic) {
  return graphic.IsActive() && IsOnCanvas(graphic.Object()) && graphic.GetColor().a > faint &&
         VisibleAreaOf(graphic.Object());
}

std::string WordsOf(const Text& text) {
  std::string words;
  // Steps over a whole tag or copies one character. The minimum of 1 keeps the loop moving when no
  // tag begins here.
  for (std::string_view rest = text.GetText(); !rest.empty();) {
    const std::size_t tag = TagLength(rest);
    if (tag == 0) words += rest.front();
    rest.remove_prefix(std::max<std::size_t>(tag, 1));
  }
  return std::string(Trimmed(words));
}

// "#SHOP_TITLE", "Popup_Text_Bag", a place that nobody filled, or what the merge game shows for a missing
// term.
bool ShowsKey(const Text& text) {
  const std::string words = WordsOf(text);
  const auto isLetter = [](char sign) { return std::isalpha(static_cast<unsigned char>(sign)) != 0; };
  // Looks at pairs of neighbours, so i + 1 must stay inside; words.size() - 1 would wrap round for
  // an empty text. The casts are needed because letters beyond ASCII may be negative as char.
  for (std::size_t i = 0; i + 1 < words.size(); ++i) {
    if (words[i] == '#' && std::isupper(static_cast<unsigned char>(words[i + 1]))) return true;
    if (isLetter(words[i]) && words[i + 1] == '_') return true;
    if (words[i] == '{' && std::isdigit(static_cast<unsigned char>(words[i + 1]))) return true;
  }
  return text.GetText().starts_with("<color=red>") && words == "Localization Not Found";
}

// A letter's breadth, or half a line, may stand over the edge.
bool IsCutOff(const Text& text) {
  const TextLayout& layout = text.Layout();
  // A room of 0 sets no limit and is left out. At size 20 a text may be up to 20 too wide, and one
  // of several lines up to 10 too high: 18 too wide passes, 25 does not. Characters that were
  // dropped count at once.
  const Vector2 over = layout.Needed() - layout.Room();
  return layout.ShownCharacters() < layout.Characters() || (layout.Room().x > 0 && over.x > layout.Size()) ||
         (layout.Room().y > 0 && layout.Lines().size() > 1 && over.y > layout.Size() / 2);
}

bool IsStandIn(const Ptr<Sprite>& sprite) { return sprite && IsCard(*sprite); }

// It has a label without words, and nothing else that says what it does.
bool IsBlank(const Button& button) {
  const auto labels = button.Object().FindAllBelow<Text>();
  const auto pictures = button.Object().FindAllBelow<Image>();
  // A button without a label is not blank, or each one that has only a picture, or is a bare area
  // to touch, would be reported.
  return !labels.empty() && std::ranges::all_of(labels, [](const auto& l) { return WordsOf(*l).empty(); }) &&
         std::ranges::none_of(pictures, [](const auto& picture) { return bool(picture->GetSprite()); });
}

// Lists cut their rows on purpose, the curtains behind windows are larger than the screen, and what hangs
// over the map leaves with it.
bool StandsOverTheEdge(SceneObject& control) {
  const Rect area = AreaOf(control), screen = WholeScreen();
  const std::string path = control.PathText();
  const bool hangsOverMap = path.starts_with("UI/ActionTooltips/") || path.starts_with("City/Map/");
  if (hangsOverMap || control.FindAbove<Mask>() || area.width >= screen.width || area.height >= screen.height)
    return false;
  // Goes by the middle, so a button that is only partly over the edge passes. On a screen 540
  // wide, one from 500 to 600 has its middle at 550 and is reported if the part still in view can
  // be touched.
  return !screen.Contains(area.Center()) && PlaceToTouch(control);
}

}  // namespace

Rect AreaOf(SceneObject& object) {
  if (IsOnCanvas(object)) {
    const auto corners = RectTransform::Of(object).WorldCorners();
    const Ref<Canvas> canvas = Canvas::Around(object);
    return Spanned(canvas->ToScreen(corners.bottomLeft), canvas->ToScreen(corners.topRight));
  }
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  // In the world the first renderer below gives the size; without one, a square of one unit around
  // the position stands for the object.
  const Ref<Renderer> drawn = object.FindBelow<Renderer>();
  const Rect world = drawn ? drawn->Bounds() : Rect::Around(object.Position().XY(), {1, 1});
  return Spanned(camera->WorldToScreen(world.Min()).XY(), camera->WorldToScreen(world.Max()).XY());
}

static Rect WindowOf(const Mask& mask) {
  SceneObject& object = mask.Object();
  const Rect seen = mask.Visible(RectTransform::Of(object).LocalRect());
  const Ref<Canvas> canvas = Canvas::Around(object);
  return Spanned(canvas->ToScreen(object.ToWorld(seen.Min())), canvas->ToScreen(object.ToWorld(seen.Max())));
}

std::optional<Rect> VisibleAreaOf(SceneObject& object) {
  if (!IsShown(object)) return {};
  // Grown a little first, so that a line without height or breadth still has an area and is not
  // taken for hidden.
  Rect area = AreaOf(object).Grown(0.5f).Common(WholeScreen());
  for (const auto& mask : object.FindAllAbove<Mask>()) {
    if (mask->IsActive()) area = area.Common(WindowOf(*mask));
  }
  if (area.width <= 0 || area.height <= 0) return {};
  return area;
}

std::optional<Vector2> PlaceToTouch(SceneObject& object) {
  const std::optional<Rect> area = VisibleAreaOf(object);
  // Tests one point, the middle of the part that is in view. An object scrolled half out of its
  // list can thus still be touched, while one covered just at that point cannot.
  if (!area || EventSystem::InTheWayOf(object, area->Center())) return {};
  return area->Center();
}

std::vector<Ref<SceneObject>> ShownWithWords(std::string_view words) {
  std::vector<std::string> wanted = Translated(words);
  wanted.emplace_back(words);
  std::vector<Ref<SceneObject>> same, containing;
  for (const auto& text : Scenes::FindAll<Text>()) {
    const std::string shown = WordsOf(*text);
    const bool contains = std::ranges::any_of(wanted, [&](const auto& one) { return shown.contains(one); });
    if (!text->IsActive() || !contains || !IsShown(text->Object())) continue;
    (std::ranges::find(wanted, shown) != wanted.end() ? same : containing).push_back(text->Object());
  }
  // Exact matches go first, so a search for "Go" offers "Go" before "Go on".
  same.insert(same.end(), containing.begin(), containing.end());
  return same;
}

std::vector<Ref<SceneObject>> ShownWithName(std::string_view path) {
  const std::string_view name = path.substr(path.rfind('/') + 1);
  // The slash in front makes the path match whole names only: "Box/OK" fits "UI/Box/OK" but not
  // "UI/MyBox/OK".
  const std::string end = "/" + std::string(path);
  std::vector<Ref<SceneObject>> found;
  const auto search = [&](this const auto& self, SceneObject& object) -> void {
    // An inactive object hides all below it, so its children are not searched. One that is merely
    // transparent fails IsShown, yet its children still get their turn.
    if (!object.IsActive()) return;
    if (object.Name() == name && ("/" + object.PathText()).ends_with(end) && IsShown(object)) {
      found.push_back(object);
    }
    for (const Ptr<SceneObject>& child : object.Children()) self(*child);
  };
  for (const Ptr<Scene>& scene : Scenes::All()) {
    for (const Ptr<SceneObject>& root : scene->Roots()) search(*root);
  }
  return found;
}

std::vector<std::string> ReachableButtons() {
  std::vector<std::string> paths;
  for (const auto& control : Scenes::FindAll<Selectable>()) {
    if (PlaceToTouch(control->Object())) paths.push_back(control->Object().PathText());
  }
  return paths;
}

std::string DescribeScreen() {
  std::vector<std::string> words;
  for (const auto& text : Scenes::FindAll<Text>()) {
    if (IsSeen(*text) && !WordsOf(*text).empty()) words.push_back(WordsOf(*text));
  }
  const auto lastTwo = [](const std::string& path) {
    // "UI/Shop/Buttons/Ok" becomes "Buttons/Ok"; a path with fewer than two slashes stays whole.
    return path.substr(path.rfind('/', path.rfind('/') - 1) + 1);
  };
  return Format("\n  words: {}\n  buttons: {}", Joined(words, " | "),
                Joined(ReachableButtons(), " | ", lastTwo));
}

std::vector<std::string> ControlsOutside(const SceneObject& root) {
  constexpr float hair = 4;
  std::vector<std::string> outside;
  const Rect screen = WholeScreen().Grown(hair);
  for (const auto& control : root.FindAllBelow<Selectable>()) {
    SceneObject& object = control->Object();
    const Rect area = AreaOf(object);
    const bool isCurtain = area.width >= screen.width || area.height >= screen.height;
    // Stricter than the check in Blemishes: both corners must lie inside, with 4 to spare for
    // rounding, and it need not be possible to touch the control.
    const bool isInside = screen.Contains(area.Min()) && screen.Contains(area.Max());
    if (!isInside && !isCurtain && IsShown(object) && !object.FindAbove<Mask>())
      outside.push_back(Format("{} at {:.0f}, {:.0f}", object.PathText(), area.Center().x, area.Center().y));
  }
  return outside;
}

static bool IsForDevelopers(const SceneObject& object) {
  return object.PathText().starts_with("DebugCanvas/");
}

std::vector<std::string> Blemishes() {
  std::vector<std::string> found;
  const auto note = [&](const Component& where, std::string what) {
    found.push_back(Format("{}: {}", where.Object().PathText(), what));
  };
  for (const auto& text : Scenes::FindAll<Text>()) {
    if (!IsSeen(*text)) continue;
    if (!IsForDevelopers(text->Object()) && ShowsKey(*text))
      note(*text, Format("shows the key \"{}\"", WordsOf(*text)));
    const bool isWritten(text->Object().FindAbove<InputField>());  // and may be longer than its line
    if (!isWritten && IsCutOff(*text)) note(*text, Format("has no room for \"{}\"", WordsOf(*text)));
  }
  // A price is a blemish only while no money is taken and no note on the screen says so.
  if (Vestra::TakesNoMoney() && ShownWithName("NoMoney").empty()) {
    for (const Ref<SceneObject>& price : ShownWithWords("$"))
      if (VisibleAreaOf(*price) && !IsForDevelopers(*price))
        found.push_back(price->PathText() + ": seems to cost money");
  }
  for (const auto& image : Scenes::FindAll<Image>()) {
    // IsStandIn is false without a sprite, so the name is read only where there is one.
    if (IsStandIn(image->GetSprite()) && IsSeen(*image))
      note(*image, "lacks the picture " + image->GetSprite()->Name());
  }
  for (const auto& drawn : Scenes::FindAll<SpriteRenderer>()) {
    // Pictures in the world count wherever they are, even beyond the camera's view, while those on
    // a canvas must be seen.
    if (IsStandIn(drawn->GetSprite()) && drawn->IsActive())
      note(*drawn, "lacks the picture " + drawn->GetSprite()->Name());
  }
  for (const auto& button : Scenes::FindAll<Button>()) {
    if (!VisibleAreaOf(button->Object())) continue;
    if (IsBlank(*button)) note(*button, "has an empty label");
    if (StandsOverTheEdge(button->Object())) {
      const Vector2 middle = AreaOf(button->Object()).Center();
      note(*button, Format("lies outside the screen, at {:.0f}, {:.0f}", middle.x, middle.y));
    }
  }
  return found;
}

}  // namespace Journeys
