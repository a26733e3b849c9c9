/*
 * Plays short scenes with popups and looks at what is left: the stack from bottom to top, the
 * state of the views, the locks, the published messages and the logged errors. Diary turns
 * messages into text, so that one comparison checks their kind, view and order. Question adds a
 * popup with two answers, clicked by the names of its children. Run lets time pass where a
 * movement has to end first.
 */
#include "platform/stream/broker.h"
#include "ui/popups/dialog_popups.h"
#include "ui/testing.h"

using namespace platform;
using namespace Vestra;

namespace {

// Writes "+A " for a push, "-A " for a pop and "* " for a stack update, in the order in which they
// arrive.
struct Diary {
  explicit Diary(Counted& owner) {
    Receive<UIViewPush>().Subscribe(owner,
                                    [this](const UIViewPush& m) { text += "+" + m.View->ViewName() + " "; });
    Receive<UIViewPop>().Subscribe(owner,
                                   [this](const UIViewPop& m) { text += "-" + m.View->ViewName() + " "; });
    Receive<UIViewStackUpdate>().Subscribe(owner, [this] { text += "* "; });
  }
  // Empties the text too, so the next check sees only what came after this one.
  std::string Take() { return std::exchange(text, {}); }
  std::string text;
};

}  // namespace

TEST_CASE_FIXTURE(PopupStage, "popups: a newer one hides the one below, which comes back") {
  Diary diary(*container);
  UIView& a = Open("A");
  CHECK(a.IsShowing());  // the first one moves in
  Run(0.4f);
  UIView& b = Open("B");
  CHECK(b.IsVisible());
  CHECK(a.IsHidden());
  CHECK(Stack() == "A B ");
  b.Object().Find<BasePopup>()->Hide();
  CHECK(b.IsHidden());
  CHECK(a.IsVisible());
  CHECK(&a.Object() == UIViewController::Instance->UI().Children().back());
  // A was hidden and shown again without an entry of its own. Its Pop found B on top and returned,
  // and its Push found A itself on top.
  CHECK(diary.Take() == "+A +B -B ");

  Open("A");  // it is there already
  CHECK(diary.Take().empty());
  a.Object().Find<BasePopup>()->Hide();
  // The last popup moves out, while B above was hidden at once. The stack is empty already,
  // because the pop comes when the hide starts.
  CHECK(a.IsHiding());
  CHECK(views->IsEmpty());
  a.Object().Find<BasePopup>()->Hide();
  CHECK(TakeErrors().size() == 1);
  CHECK(!UIViewController::ShowView("Nowhere"));
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(PopupStage, "popups: the shop stays in sight, and a mail always moves in") {
  UIView& shop = Open("Shop");
  Run(0.4f);
  UIView& a = Open("A");
  // Shop is one of the names in CheckCantHide, so Push leaves it on the screen below A.
  CHECK(shop.IsVisible());
  a.Object().Find<BasePopup>()->Hide();
  CHECK(shop.IsVisible());
  // It lies over the shop and still moves in, where B in the case before was there at once.
  CHECK(Open("DetailedMail").IsShowing());
  shop.Hide();  // it closes for good, though it is not the top
  CHECK(Stack() == "DetailedMail ");
}

TEST_CASE_FIXTURE(PopupStage, "popups: the back key closes the top, unless that refuses") {
  // Nothing is on the stack, so the key is left to others.
  CHECK_FALSE(views->PopLastByBackButton());
  UIView& a = Open("A");
  UIView& b = Open("B");
  const auto top = b.Object().Find<BasePopup>();
  top->SetBackButton(false);
  // True although B stays: a popup that refuses still uses up the key, and A below isn't closed in
  // its place.
  CHECK(views->PopLastByBackButton());
  CHECK(Stack() == "A B ");
  top->SetBackButton(true);
  CHECK(views->PopLastByBackButton());
  // With two on the stack B goes at once. A, then alone, moves out, hence IsHiding below.
  CHECK(b.IsHidden());
  CHECK(views->PopLastByBackButton());
  CHECK(a.IsHiding());
  CHECK(Stack().empty());
}

TEST_CASE_FIXTURE(PopupStage, "popups: closing all of them, one from the middle, and the lock on the map") {
  const auto locks = InteractableController::Instance;
  UIView& a = Open("A");
  CHECK_FALSE(locks->IsInteractablePanAndZoom());
  Open("B");
  Open("Shop");
  a.Object().Find<BasePopup>()->HideForce();
  CHECK(Stack() == "B Shop ");
  CHECK(TakeErrors().size() == 1);  // it was hidden below the others
  Diary diary(*container);
  views->HideAll();
  // One update and no pops: HideAll empties the stack before it hides, so no view finds itself on
  // top when its Pop runs.
  CHECK(diary.Take() == "* ");
  CHECK(locks->IsInteractablePanAndZoom());
  CHECK(UIView::FindVisible("Shop")->IsHiding());
}

TEST_CASE_FIXTURE(PopupStage, "popups: waits speak at the start of a show or hide, and end with the scene") {
  // A isn't on the screen, so there is nothing to wait for.
  CHECK(views->WaitUntilHide("A").IsDone());
  Task<> shown = views->WaitUntilShow("A"), allHidden = views->WaitUntilHideAll();
  UIView& a = Open("A");
  CHECK(shown.IsDone());
  Task<> hidden = views->WaitUntilHide("A");
  CHECK_FALSE(hidden.IsDone());
  a.Hide();
  CHECK(hidden.IsDone());
  // A was the only one on the stack, so its pop ends both waits: the one for A and the one for
  // all.
  CHECK(allHidden.IsDone());
  Task<> never = views->WaitUntilShowForce("A");
  container->Dispose();
  // The end of the scene drops the wait; it doesn't count as a show.
  CHECK_FALSE(never.IsDone());
}

TEST_CASE("popups: locks count, and a scope releases its own once") {
  World world;
  const auto locks = New<InteractableController>();
  std::vector<bool> told;
  // The subscriber is told the present value at once, which is the first true in the list below.
  locks->InteractableUI().Subscribe(locks, [&](bool free) { told.push_back(free); });
  {
    auto first = locks->LockUI();
    // The one lock moves along. The count goes 1 here, 2 with the next line, 1 after the first
    // Dispose, stays 1 after the second, and is 0 at the end.
    auto second = std::move(first);
    locks->SetInteractableUI(false);
    second.Dispose();
    second.Dispose();
    CHECK_FALSE(locks->IsInteractableUI());
    locks->SetInteractableUI(true);
  }
  // Only changes are told, so the step from 1 to 2 isn't. The check stands after the scope to
  // cover both destructors: one more release would make the count -1 and add a false.
  CHECK(told == std::vector{true, false, true});
}

namespace {

struct Question : PopupStage {
  // Makes the popup at the first call and finds the same one later, which lets a case put a second
  // question to it.
  RequestPopup& Popup() { return *UIViewController::GetView<RequestPopup>("Request"); }
  void Click(std::string_view path) {
    UIViewController::Instance->GetView("Request")->Object().FindChild(path)->Find<Button>()->Click();
  }
  // A button and its label share a child: "Yes" is both _buttonOK and _textOK, "No" both _buttonNO
  // and _textCancel.
  GivenContent request{"templates/UI/View/View - Request.json",
                       R"({"RectTransform": {}, "UIView": {}, "Vestra::RequestPopup": {"_buttonOK": "Yes",
                       "_buttonNO": "No", "_textMsg": "Text", "_textTitle": "Title", "_textOK": "Yes",
                       "_textCancel": "No"}, "/Yes": {"Text": {}, "Button": {}}, "/No": {"Text": {}, "Button": {}},
                       "/Text": {"Text": {}}, "/Title": {"Text": {}}})"};
};

}  // namespace

TEST_CASE_FIXTURE(Question, "popups: a question forgets the answers of the one before") {
  std::string told;
  const auto say = [&](std::string word) {
    return Callback<>(container, [&told, word] { told += word + " "; });
  };
  Popup().DialogForget("finished text", "Dialog_OK", "Dialog_OK", "Text_Cancel", say("old"));
  Popup().DialogForgetNo("Really?", "Dialog_OK", "Dialog_OK", "Text_Cancel", say("yes"), say("no"));
  CHECK(Popup().Object().FindChild("Text")->Find<Text>()->GetText() == "Really?");
  Click("No");
  // The second question came before any answer to the first, so "old" is never told.
  CHECK(told == "no ");
  CHECK(views->IsEmpty());
  Run(0.4f);
  Popup().DialogForget("Again?", "Dialog_OK", "Dialog_OK", "Text_Cancel", say("once"));
  Click("Yes");
  Click("Yes");
  // The second Yes falls into the fading and adds nothing.
  CHECK(told == "no once ");
}

TEST_CASE_FIXTURE(Question, "popups: a question that fades away takes no further answer") {
  int yes = 0, no = 0;
  const Callback<> onYes(container, [&] { ++yes; }), onNo(container, [&] { ++no; });
  Popup().DialogForgetNo("Buy?", "Dialog_OK", "Dialog_OK", "Text_Cancel", onYes, onNo);
  for (const char* button : {"Yes", "Yes", "No"}) Click(button);
  Run(0.4f);
  Popup().DialogForget("Buy?", "Dialog_OK", "Dialog_OK", "Text_Cancel", onYes);
  // The back key closes the question without an answer: neither callback runs, and the clicks that
  // follow come too late.
  views->PopLastByBackButton();
  for (const char* button : {"Yes", "No"}) Click(button);
  CHECK(yes == 1);
  CHECK(no == 0);
}

TEST_CASE_FIXTURE(PopupStage, "popups: one that takes no part in the stack is closed by its button too") {
  const GivenContent loose("templates/UI/View/View - Loose.json",
                           R"({"UIView": {}, "BasePopup": {"_useStack": false}})");
  UIView& view = Open("Loose");
  // With _useStack off the view is on the screen but never pushed, so closing can't rely on a pop.
  CHECK(views->IsEmpty());
  view.Object().Find<BasePopup>()->Close();
  CHECK(view.IsHiding());
}

TEST_CASE_FIXTURE(PopupStage,
                  "popups: who waits for all of them also waits for a reward that left the stack") {
  const GivenContent given("templates/UI/View/View - GetReward.json", R"({"UIView": {}, "BasePopup": {}})");
  Task<> allHidden = views->WaitUntilHideAll();
  UIView& a = Open("A");
  UIView& reward = Open("GetReward");
  // The reward leaves the stack but stays on the screen. That makes A the top, so that the next
  // line really pops it and publishes the message.
  views->Remove(reward);
  views->Pop(a);
  CHECK_FALSE(allHidden.IsDone());
  // Back on the stack, or its hide would find no entry to pop, publish nothing and leave the wait
  // open.
  views->Push(reward);
  reward.Hide();
  CHECK(allHidden.IsDone());
}
