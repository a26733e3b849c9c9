/*
 * Tries the title's popups, cards and texts on their templates. Title sets up a canvas with a
 * profile on it; Open puts a template below that canvas and runs one frame, so that its components
 * have started before a test touches them. Run lets time pass for fades and waits. The language is
 * shared beyond a single test, so whoever changes it must set it back.
 */
#include "ui/title/title_popups.h"
#include "city/profile/profile_controller.h"
#include "platform/content/terms.h"
#include "platform/device/services.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/ui_view.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/testing.h"
#include "ui/title/save_choice.h"
#include "ui/title/title_views.h"

using namespace platform;
using namespace Vestra;

namespace {

struct Title : SaveWorld {
  Title() {
    Canvas::SetScreen({1080, 1920});
    canvas.Add<RectTransform>();
    canvas.Add<Canvas>();
    // The number that a closed account shows as long as the player has no id.
    canvas.Add<Ostrel::ProfileController>().MergeUdid = "device-1";
  }
  SceneObject& Open(std::string_view path) {
    SceneObject& object = Instantiate(*Template::Load(path), &canvas);
    object.SetActive(true);
    Frame();
    return object;
  }
  static void Click(const SceneObject& object, std::string_view path) {
    object.FindChild(path)->Find<Button>()->Click();
  }
  SceneObject& canvas = SceneObject::Make("Canvas");
};

// Takes everything by value: the coroutine goes on after the call has returned, and references to
// temporaries would then point nowhere. All copies of the completion speak of the same result, so
// the test sees what is set here.
Task<> Choose(Ref<UserProfileSelectPopup> popup, Ptr<UserData> device, Ptr<UserData> cloud,
              Completion<Ptr<UserData>> chosen) {
  chosen.Set(co_await popup->ShowFirst(device, cloud));
}

}  // namespace

TEST_CASE_FIXTURE(Title, "an update can be put off, unless it must be") {
  SceneObject& object = Open("Title/Update");
  UpdateTitlePopup& popup = *object.Find<UpdateTitlePopup>();
  popup.Show(false);
  Run(1);
  // Shares the property of this show, because the next Show puts another in its place.
  const Property<bool> hidden = popup.IsHiden().Share();
  Click(object, "Panel/No");
  CHECK(hidden.Get());
  CHECK(object.Find<UIView>()->IsHiding());

  // The earlier closing must not show through, and both ways out must be gone.
  popup.Show(true);
  CHECK_FALSE(popup.IsHiden().Get());
  CHECK_FALSE(object.FindChild("Panel/No")->IsActive());
  CHECK_FALSE(object.FindChild("Panel/Close")->IsActive());
}

TEST_CASE_FIXTURE(Title, "a closed account shows the number that the support needs") {
  SceneObject& object = Open("Title/Banned");
  BannedTitlePopup& popup = *object.Find<BannedTitlePopup>();
  const auto shown = [&] { return object.FindChild("Panel/Number")->Find<Text>()->GetText(); };
  popup.Show();
  CHECK(shown() == "IMEI: device-1");
  // The text does not follow the id by itself; RefreshInfo has to fetch it.
  UidController::Instance->SetId("player-7");
  popup.RefreshInfo();
  CHECK(shown() == "UID: player-7");
}

TEST_CASE_FIXTURE(Title, "the player chooses between a new game and the cloud's") {
  // Both saves are made the same way, so the check at the end asks which object came back, not
  // what it holds.
  const auto device = UserProfileSaveController::InitUserData(),
             cloud = UserProfileSaveController::InitUserData();
  SceneObject& object = Open("Title/SaveChoice");
  const Completion<Ptr<UserData>> chosen;
  Choose(*object.Find<UserProfileSelectPopup>(), device, cloud, chosen).OwnedBy(Process());
  Run(1);
  const Ref<Button> select = object.FindChild("Panel/Content/Select")->Find<Button>();
  CHECK_FALSE(select->IsInteractable());
  CHECK(object.FindChild("Panel/Content/Device/NewGame")->IsActive());
  CHECK_FALSE(object.FindChild("Panel/Content/Cloud/NewGame")->IsActive());

  Click(object, "Panel/Content/Cloud");
  CHECK(select->IsInteractable());
  // Chosen asks the cloud's card first. Getting the device's save therefore also proves that this
  // click switched the cloud's card off.
  Click(object, "Panel/Content/Device");  // in place of the other
  select->Click();
  // One second covers the two pauses of 0.2 and 0.5 seconds before the popup returns.
  Run(1);
  REQUIRE(chosen.IsSet());
  // The result can only be awaited, which takes a coroutine; this counted object carries it back
  // to the test.
  struct Taken : Counted {
    Ptr<UserData> save;
  };
  const auto taken = New<Taken>();
  // Captures nothing: parameters are copied into the coroutine's frame, while captures would stay
  // behind in the lambda.
  const auto take = [](Completion<Ptr<UserData>> from, Ptr<Taken> to) -> Task<> { to->save = co_await from; };
  take(chosen, taken).OwnedBy(Process());
  CHECK(taken->save == device);
  CHECK_FALSE(object.Find<UIView>()->IsVisible());
}

TEST_CASE_FIXTURE(Title, "each save tells when it was played, as the language writes it") {
  // Brings English back however the test ends.
  const Finally back([] { Terms::SetLanguage("English"); });
  const auto save = UserProfileSaveController::InitUserData();
  UserProfileView& card = *Open("Title/SaveCard").Find<UserProfileView>();
  // A new save has no last deed, so the card falls back on DateTimeSave, the one value changed
  // here.
  const auto shown = [&](std::string_view language, int hour) {
    Terms::SetLanguage(language);
    save->DateTimeSave = DateTime(2024, 1, 31, hour, 5);
    card.SetData(save);
    return card.Object().FindChild("Date")->Find<Text>()->GetText();
  };
  // Midnight is the edge of the twelve-hour clock: hour 0 must read 12, and hour 16 must read 4
  // PM.
  CHECK(shown("English", 0) == "1/31/2024 12:05 AM");
  CHECK(shown("English", 16) == "1/31/2024 4:05 PM");
  CHECK(shown("German", 4) == "31.01.2024 04:05");
  CHECK(shown("German", 16) == "31.01.2024 16:05");
  CHECK(shown("Arabic", 4) == "31/1/2024 04:05");
  CHECK(shown("Arabic", 16) == "31/1/2024 16:05");
}

// The template leaves out _interval, so the default of 2 seconds holds: the texts change after
// about 2 and 4 seconds, and the remaining ticks must change nothing.
TEST_CASE_FIXTURE(Title, "the texts of the title follow each other, and the last one stays") {
  Terms::Add(R"({"English": {"Tip_A": "a", "Tip_B": "b", "Tip_C": "c"}})");
  const GivenContent tips("templates/Tips.json", R"({"RectTransform": {}, "Text": {},
                                                     "TextLoad": {"_terms": ["Tip_A", "Tip_B", "Tip_C"]}})");
  const Text& text = *Open("Tips").Find<Text>();
  std::string seen = text.GetText();
  for (int second = 0; second < 10; ++second) {
    Run(1);
    // Adds a text only when it differs from the end of what was seen. Starting over would give
    // "abca".
    if (!seen.ends_with(text.GetText())) seen += text.GetText();
  }
  CHECK(seen == "abc");
  // The last text must not have been faded out by a later tick.
  CHECK(text.GetColor().a == 1);
}
