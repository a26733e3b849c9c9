/*
 * Checks the exact markup of counters, the pace of a text that is written letter by letter, and
 * the light of a blinking image. Run moves the time of a simulated world on, and the last case
 * draws into a texture and measures its middle pixel.
 */
#include "core/widgets/city_texts.h"

#include "platform/draw/draw_list.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "counters show whether there is enough") {
  Text& field = SceneObject::Make().Add<Text>();
  OutlineEffect& outline = field.Object().Add<OutlineEffect>();
  const Color before = outline.GetColor();
  const auto shown = [&](int count, bool shallCheck, bool canBeOver) {
    Utils::SetCounterColorsWithOutline(field, count, 5, shallCheck, canBeOver);
    return field.GetText();
  };
  CHECK(shown(3, false, false) == "<color=#FF6464> 3</color>/5");
  CHECK(outline.GetColor() == before);
  // The same count turns green, although 3 is below 5, because a check is wanted.
  CHECK(shown(3, true, false) == "<color=#c6e745> 3/5</color>");
  CHECK(outline.GetColor() == Color::Hex(0x4C6600));
  CHECK(shown(7, false, false) == "<color=#c6e745> 5/5</color>");
  CHECK(shown(7, false, true) == "<color=#c6e745> 7/5</color>");
}

TEST_CASE_FIXTURE(World, "a text is written letter by letter until somebody has seen enough") {
  Text& field = SceneObject::Make().Add<Text>();
  field.SetColor(Color::Hex(0xFF8000));
  const auto write = [&](std::string text, Ptr<Vestra::RequestResult<>> request = {}) {
    return Utils::ShowTextCoroutine(field, std::move(text), 0.1f, request);
  };
  CHECK(write("").IsDone());
  // The first letter takes two bytes in UTF-8, so steps must go by letters. It stands there before
  // any time has passed.
  const Task<bool> whole = write("Ёlk");
  CHECK(field.GetText() == "<color=#FF8000FF>Ё</color><color=#00000000>lk</color>");
  // Letters come at 0, 0.1 and 0.2 s, so two are there now. The task ends only after the wait that
  // follows the last one.
  Run(0.15f);
  CHECK(field.GetText() == "<color=#FF8000FF>Ёl</color><color=#00000000>k</color>");
  CHECK_FALSE(whole.IsDone());
  Run(0.3f);
  CHECK(whole.IsDone());

  const std::string turned = ShapeArabic("دار");  // of three bytes each
  const Task<bool> arabic = write(turned);
  // The text is revealed from its end: the edge went from 9 to 6, and the last three bytes show
  // first.
  CHECK(field.GetText() == Format("<color=#00000000>{}</color><color=#FF8000FF>{}</color>",
                                  turned.substr(0, 6), turned.substr(6)));

  const auto seen = New<Vestra::RequestResult<>>();
  const Task<bool> part = write("abc", seen);
  // The request is done during the wait after a. The loop writes b before it asks, so ab remains.
  seen->OnResult();
  Run(0.15f);
  CHECK(part.IsDone());
  CHECK(field.GetText() == "<color=#FF8000FF>ab</color><color=#00000000>c</color>");
}

TEST_CASE_FIXTURE(World, "a blinking button is drawn brighter and comes back") {
  Image& image = SceneObject::Make().Add<Image>();
  image.SetLook("leaf");
  const auto brightness = [&] {
    DrawList list;
    image.Draw(list, {0, 0, 100, 100});
    const Ptr<Texture> screen = New<Texture>(100, 100);
    CurrentGraphics().Draw(screen->Target(), list.Content());
    return screen->Pixels().ColorAt(50, 50).Brightness();
  };
  const float usual = brightness();
  const Tween blinking = Utils::MakeBlinkingImage(image);
  for (int round = 0; round < 3; ++round) {
    // Half a second leads to the brightest point and another half back, so both samples fall on
    // turning points.
    Run(0.5f);
    CHECK(brightness() > usual + 0.1f);
    Run(0.5f);
    CHECK(brightness() < usual + 0.05f);
  }
  // The tween repeats without end, so destroying the object has to stop it.
  image.Object().DestroyNow();
  Frame();
  CHECK_FALSE(blinking.IsActive());
}
