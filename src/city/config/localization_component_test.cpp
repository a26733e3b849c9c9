/*
 * Checks that a label follows its source while it is active, that a text which fits is not
 * reported, and that Arabic is shaped for drawing while the widget keeps the source text.
 */
#include "city/config/localization_component.h"

#include "platform/device/services.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"
#include "platform/ui/rect_transform.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "a text of the city shows its source whenever it is on the screen") {
  Localization::UpdateDictionaryExt({{"English", JsonObject{{"#TEA", "Tea é"}, {"#CUPS", "[n] cups"}}}});
  const Finally back([] { Localization::UpdateDictionaryExt({}); });
  const auto services = New<Services>();
  SceneObject& object = SceneObject::Make("Label");
  object.Add<RectTransform>().SetSizeDelta({400, 100});
  const Ref<Text> text = object.Add<Text>();
  const Ref<LocalizationComponent> label = object.Add<LocalizationComponent>();
  // A label without a source shows this mark as soon as it is added.
  CHECK(text->GetText() == "#NO_TAG");
  label->SetAsLangKey("#TEA");
  CHECK(text->GetText() == "Tea é");
  label->ToUpper();
  CHECK(text->GetText() == "TEA É");
  // A new source also drops the capitals, so "cups" is small again.
  label->Set({"#CUPS", 3});
  CHECK(text->GetText() == "3 cups");

  object.SetActive(false);
  label->SetAsFunc([] { return std::string("made"); });
  CHECK(text->GetText() == "3 cups");
  object.SetActive(true);
  CHECK(text->GetText() == "made");
  // The check for cropped texts waits for a frame after the setting, so the journal means
  // something only once these frames have passed.
  Frame();
  Frame();
  CHECK(services->script->TakeJournal().empty());
}

TEST_CASE_FIXTURE(World, "an Arabic text is shown joined and turned round") {
  SceneObject& object = SceneObject::Make();
  object.Add<RectTransform>().SetSizeDelta({400, 100});
  auto& text = object.Add<ArabicText>();
  text.SetText("سلام 12");
  CHECK(text.GetText() == "سلام 12");
  // The layout gets the shaped letters, while GetText above still returns what was set.
  CHECK(text.Layout().Text() == ShapeArabic("سلام 12"));
  text.SetText("plain");
  CHECK(text.Layout().Text() == "plain");
}
