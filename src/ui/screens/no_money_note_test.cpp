#include "ui/screens/no_money_note.h"

#include "core/constants/testing.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a window with a price says that nothing costs money, unless a real store is set") {
  const PublishedGame settings;
  bool isReal = false;
  SUBCASE("the program's own store") {}
  SUBCASE("a real one") {
    isReal = true;
    Settings::Changeable().ProductionEnv.PaymentUrl = "https://pay.example.org/";
  }
  SceneObject& window = Instantiate(*Template::Load("Stock/Window"));
  const Ref<SceneObject> note = window.FindChild("NoMoney");
  CHECK_FALSE(note->IsActive());
  for (int price = 0; price < 2; ++price)
    NoMoneyNote::ShowWith(*window.FindChild("Content")->Find<RectTransform>());
  CHECK(note->IsActive() != isReal);
  if (isReal) return;
  const Rect title = RectTransform::In(*window.FindChild("Title"))->RectIn(window);
  CHECK(title.Min().y >= RectTransform::In(*note)->RectIn(window).Max().y);
}
