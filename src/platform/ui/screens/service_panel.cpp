/*
 * Builds two overlays in code: the short notices of the device, and the panel with a question of a
 * service. AskPerson ties the questions of a script to Ask, which makes a layer and calls Show,
 * and Show adds a button for each choice on offer. A click or the back key ends in Choose, which
 * removes the panel and gives the index to the question. The layers stand in the persistent scene
 * under a very high canvas order.
 */
#include "platform/ui/screens/service_panel.h"

#include "platform/device/device.h"
#include "platform/draw/text/reading.h"
#include "platform/input/input.h"
#include "platform/scenes/scene.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/graphics/theme.h"
#include "platform/ui/input/button.h"

namespace platform {

namespace {

constexpr int aboveEverything = 30'000;
constexpr float width = 860, head = 340, foot = 30, choiceHeight = 130, choiceStep = 160;

Color NamedColor(std::string_view name) {
  // Black remains for a name that the theme does not know.
  Color color = Color::Black;
  Theme::FindColor(name, color);
  return color;
}

SceneObject& AddBox(SceneObject& parent, std::string name, Vector2 size, float y) {
  SceneObject& box = SceneObject::Make(std::move(name), &parent);
  RectTransform& rect = RectTransform::Of(box);
  rect.SetSizeDelta(size);
  rect.SetAnchoredPosition({0, y});
  return box;
}

// A canvas of its own, which no scene of the games takes with it.
SceneObject& MakeLayer(std::string name) {
  // The result of RectTransform::Of is not used: the call is there for the rectangle that it gives
  // to a new object.
  SceneObject& layer = SceneObject::Make(std::move(name));
  layer.MoveTo(Scenes::Persistent());
  RectTransform::Of(layer);
  layer.Add<Canvas>().SetOrder(aboveEverything);
  return layer;
}

Text& AddText(SceneObject& parent, std::string name, const std::string& words, float size, float y,
              float height) {
  Text& text = AddBox(parent, std::move(name), {width - 80, height}, y).Add<Text>();
  text.SetText(words);
  text.SetFontSize(size);
  text.SetAlign(Align::Center);
  text.SetWrap(true);
  text.SetColor(NamedColor("ink"));
  // Touches pass through the words to the button beneath them.
  text.SetTouchTarget(false);
  return text;
}

}  // namespace

void ShowToasts(Device& device) {
  constexpr float leastSeconds = 2.5f, place = -620, height = 150;
  device.ToastShown.Add(&device, [](const std::string& words) {
    static Ref<SceneObject> shown;
    // One static reference serves all notices, so a new one replaces the last instead of lying
    // over it.
    if (shown) shown->Destroy();
    SceneObject& layer = MakeLayer("Toast");
    shown = layer;
    Image& strip = AddBox(layer, "Strip", {width, height}, place).Add<Image>();
    strip.SetLook("card");
    strip.SetColor(NamedColor("ink"));
    strip.SetTouchTarget(false);
    AddText(strip.Object(), "Text", words, 40, 0, height).SetColor(NamedColor("onDark"));
    // The layer owns the timer, so a notice that is replaced early takes its timer along, and the
    // captured reference is not used later.
    InSeconds(SecondsToRead(words, leastSeconds), &layer, [&layer] { layer.Destroy(); });
  });
}

void ServicePanel::AskPerson(ServiceScript& script, For person) {
  script.Asked.Add(&script, [person](const Ptr<ServiceQuestion>& question) { Ask(question, person); });
}

void ServicePanel::Ask(Ptr<ServiceQuestion> question, For person) {
  MakeLayer("Service panel").Add<ServicePanel>().Show(std::move(question), person);
}

// Returns indices into the choices, not places on the panel, as some may be left out. If the
// outcomes are success, a network failure and "UserCancelled", players get 0 and 2, developers 0,
// 1 and 2. Decline takes the last one for players, so at least one must remain.
std::vector<int> ServicePanel::Offered(For person) const {
  std::vector<int> offered;
  for (int i = 0; i < static_cast<int>(question_->choices.size()); ++i) {
    const Outcome& outcome = question_->choices[static_cast<std::size_t>(i)].outcome;
    const bool isMishap = !outcome.IsOk() && outcome.reason != "UserCancelled";
    if (!isMishap || person == For::Developers) offered.push_back(i);
  }
  return offered;
}

void ServicePanel::Show(Ptr<ServiceQuestion> question, For person) {
  question_ = std::move(question);
  SceneObject& veil = AddBox(Object(), "Veil", {}, 0);  // takes the touches meant for the game
  RectTransform::Of(veil).FillParent();
  veil.Add<Image>().SetColor(NamedColor("veil"));

  const std::vector<int> offered = Offered(person);
  // Two choices give 340 + 320 + 30 = 690. The first is then centred at 345 - 340 - 65 = -60 and
  // the second at -220.
  const float height = head + static_cast<float>(offered.size()) * choiceStep + foot;
  SceneObject& panel = AddBox(veil, "Panel", {width, height}, 0);
  panel.Add<Image>().SetLook("panel");
  AddText(panel, "Title", question_->title, 56, height / 2 - 90, 80);
  AddText(panel, "Text", question_->text, 40, height / 2 - 210, 130);
  float y = height / 2 - head - choiceHeight / 2;
  for (const int index : offered) {
    AddChoice(panel, index, y);
    y -= choiceStep;
  }
  // While the panel stands, the back key comes here and the usual listeners do not hear it.
  Input::OnBackInstead().Add(this, &ServicePanel::Decline);
}

// The last thing that players are offered is to go without.
void ServicePanel::Decline() { Choose(Offered(For::Players).back()); }

void ServicePanel::AddChoice(SceneObject& panel, int index, float y) {
  const std::string& words = question_->choices[static_cast<std::size_t>(index)].text;
  SceneObject& object = AddBox(panel, Format("Choice{}", index), {width - 160, choiceHeight}, y);
  object.Add<Image>().SetLook(index == 0 ? "honey" : "cream");
  Button& button = object.Add<Button>();
  button.OnClick.Add(this, [this, index] { Choose(index); });
  AddText(object, "Label", words, 44, 0, choiceHeight);
  // Only the first choice has to wait; refusing is possible at once. The panel owns the task, so
  // closing it early ends the wait.
  if (index == 0 && question_->secondsToWait > 0) Delay(button, question_->secondsToWait).OwnedBy(this);
}

Task<> ServicePanel::Delay(Ref<Button> button, float seconds) {
  button->SetInteractable(false);
  // Unscaled time goes on while the game is paused. The button may be gone afterwards, hence the
  // check.
  co_await UnscaledSeconds(seconds);
  if (button) button->SetInteractable(true);
}

// Relies on Destroy taking effect later, since question_ is still read after it. The panel is
// given up before the answer goes out, as the answer may set off whatever comes next.
void ServicePanel::Choose(int index) {
  Object().Destroy();
  question_->Choose(index);
}

}  // namespace platform
