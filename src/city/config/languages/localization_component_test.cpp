/*
 * Checks on widgets in a test scene how a label takes its text from a key, a key with values or a
 * function, how a text too long for its box reaches analytics, and how Arabic is drawn. The first
 * two cases change static state, the dictionary and the reporting switches, and a Finally puts it
 * back even when a check throws. Widgets are built by hand or read from a template.
 */
#include "city/config/languages/localization_component.h"

#include "platform/device/services.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"
#include "platform/ui/layout/rect_transform.h"
#include "telemetry/city/analytics.h"
#include "telemetry/crashlytics_helper.h"

using namespace platform;
using namespace Ostrel;
using Vestra::CrashlyticsHelper;

TEST_CASE_FIXTURE(World, "a text of the city shows its source whenever it is on the screen") {
  Localization::UpdateDictionaryExt({{"English", JsonObject{{"#TEA", "Tea é"}, {"#CUPS", "[n] cups"}}}});
  const Finally back([] { Localization::UpdateDictionaryExt({}); });
  SceneObject& object = SceneObject::Make("Label");
  object.Add<RectTransform>().SetSizeDelta({400, 100});
  const Ref<Text> text = object.Add<Text>();
  const Ref<LocalizationComponent> label = object.Add<LocalizationComponent>();
  CHECK(text->GetText() == "#NO_TAG");
  label->SetAsLangKey("#TEA");
  CHECK(text->GetText() == "Tea é");
  // The transform works on the finished text and reaches beyond ASCII: é becomes É.
  label->ToUpper();
  CHECK(text->GetText() == "TEA É");
  label->Set({"#CUPS", 3});
  CHECK(text->GetText() == "3 cups");

  // A label that is switched off takes the new source but leaves the widget alone, so "3 cups"
  // stays until the object is switched on again.
  object.SetActive(false);
  label->SetAsFunc([] { return std::string("made"); });
  CHECK(text->GetText() == "3 cups");
  object.SetActive(true);
  CHECK(text->GetText() == "made");
}

TEST_CASE_FIXTURE(World, "a text that is cut off is reported once, and one that fits never") {
  const auto services = New<Services>();
  Analytics::DeveloperOption = CrashlyticsHelper::FirebaseEnabled = true;
  const Finally back([] { Analytics::DeveloperOption = CrashlyticsHelper::FirebaseEnabled = false; });
  Problems problems;
  SceneObject& object = Instantiate(*Template::Read(
      R"({"RectTransform": {"size": [300, 60]}, "Text": {"cut": true}, "LocalizationComponent": {}})",
      "Label", problems));
  // The label looks at its layout a frame after the text was set, hence the run before the journal
  // is taken.
  const auto reportsOf = [&](std::string text) {
    object.Find<LocalizationComponent>()->SetAsFunc([text] { return text; });
    Run(1);
    return services->script->TakeJournal();
  };
  CHECK(reportsOf("Café").empty());
  const auto reports = reportsOf("Café au lait for everybody in town");
  REQUIRE(reports.size() == 1);
  CHECK(reports[0].contains("cropped_text"));
  // Without a key the report names the text by its first ten letters, here "Café au la". The é
  // counts as one letter although it takes two bytes in UTF-8.
  CHECK_MESSAGE((reports[0].contains("Café au la") && !reports[0].contains("lai")), reports[0]);
}

TEST_CASE_FIXTURE(World, "an Arabic text is shown joined and turned round") {
  SceneObject& object = SceneObject::Make();
  object.Add<RectTransform>().SetSizeDelta({400, 100});
  auto& text = object.Add<ArabicText>();
  text.SetText("سلام 12");
  CHECK(text.GetText() == "سلام 12");
  CHECK(text.Layout().Text() == ShapeArabic("سلام 12"));
  text.SetText("plain");
  CHECK(text.Layout().Text() == "plain");
}
