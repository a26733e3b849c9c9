/*
 * Answers the questions of services for a person. A film becomes a short scene that chooses the
 * first answer when it ends, a purchase gets new words, and everything else goes to the service
 * panel unchanged.
 */
#include "ui/screens/intermission.h"

#include "platform/input/input.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/screens/service_panel.h"
#include "scene/chance.h"
#include "scene/localized_text.h"
#include "ui/screens/no_money_note.h"

namespace Vestra {

using namespace platform;

namespace {

// Replaces words only; the answers behind the choices stay. The question needs at least two
// choices, because at() throws otherwise.
void TellOfNoMoney(ServiceQuestion& purchase) {
  purchase.title = AppUtils::I2Format("Store_Title");
  purchase.text = AppUtils::I2Format("Store_NoMoney");
  purchase.choices.at(0).text = AppUtils::I2Format("Store_Take");
  purchase.choices.at(1).text = AppUtils::I2Format("Store_Leave");
}

}  // namespace

void AskPerson(ServiceScript& script, bool isDeveloper) {
  if (isDeveloper) return ServicePanel::AskPerson(script, ServicePanel::For::Developers);
  script.Asked.Add(&script, [](const Ptr<ServiceQuestion>& question) {
    if (question->call == "ads.show") return Intermission::Show(question);
    if (question->call == "store.buy" && TakesNoMoney()) TellOfNoMoney(*question);
    ServicePanel::Ask(question);
  });
}

DESCRIBE(Intermission) {
  BASE(Component);
  FIELD(scenes);
  OPERATIONS(End);
}

void Intermission::Show(Ptr<ServiceQuestion> film) {
  SceneObject& screen = Instantiate(*Template::Load("UI/Intermission"));
  // A change of scene must not remove the screen while the question still waits for its answer.
  screen.SurviveLoads();
  Intermission& scene = *screen.Find<Intermission>();
  scene.film_ = std::move(film);
  scene.Play().OwnedBy(scene);
}

Task<> Intermission::Play() {
  constexpr float seconds = 4;
  AppUtils::RandomItem(scenes)->SetActive(true);
  Input::OnBackInstead().Add(this, &Intermission::End);
  // Unscaled, so the scene also ends while game time stands still.
  co_await UnscaledSeconds(seconds);
  End();
}

void Intermission::End() {
  Object().Destroy();
  // The same first choice whether the time ran out or the player cut it short, so both pay.
  film_->Choose(0);
}

}  // namespace Vestra
