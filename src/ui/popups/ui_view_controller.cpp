/*
 * Makes popup views from templates, finds them again by name, and keeps the order in which they
 * cover each other. Showing a popup leads to Push and hiding it to Pop; these in turn hide or show
 * the neighbour below, whose own calls come back here while the first one is still running. So the
 * stack is changed before a neighbour is touched. Closing many views at once empties their places
 * first, so that nothing is brought back. The waits listen to the messages that Push and Pop
 * publish.
 */
#include "ui/popups/ui_view_controller.h"

#include <algorithm>
#include <array>

#include "core/helpers/debug.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "ui/popups/base_popup.h"
#include "ui/popups/interactable_controller.h"

namespace Vestra {

using namespace platform;

UIViewController::UIViewController() {
  Instance = *this;
  // Each false takes a lock and each true releases one, so repeats must not get through. Sizes 1,
  // 2, 1, 0 give false, false, false, true, and OnlyChanges leaves one false and one true.
  _stack.SizeChanges()
      .Map([](int size) { return size == 0; })
      .OnlyChanges()
      .Subscribe(_disposable, [this](bool isFree) { interactable_->SetInteractablePanAndZoom(isFree); });
}

bool UIViewController::CheckCantHide(std::string_view name) {
  static constexpr std::array names = {"Shop",
                                       "Quest",
                                       "InduceRating",
                                       "MailBox",
                                       "FriendsManaging",
                                       "Language",
                                       "FlowerBoardQuest",
                                       "EventCityManFailed",
                                       "SeasonStep",
                                       "SummerPiggyBank",
                                       "PiggyBank"};
  // The listed names must match whole, while "EventPass_" may stand anywhere in the name.
  return std::ranges::find(names, name) != names.end() || name.find("EventPass_") != name.npos;
}

bool UIViewController::CheckCantInstant(std::string_view name) { return name == "DetailedMail"; }

// --- The views

Ref<UIView> UIViewController::GetView(std::string_view name) const {
  for (const Ptr<SceneObject>& child : UI().Children()) {
    if (const auto view = child->Find<UIView>(); view && view->ViewName() == name) return view;
  }
  return {};
}

Ref<UIView> UIViewController::CreateView(std::string_view name, bool instantiateShow) {
  const Ptr<Template> original = Template::Load("UI/View/View - " + std::string(name));
  if (!original) {
    Debug::LogError("not found ui view prefab " + std::string(name));
    return {};
  }
  const Ref<UIView> view = _container->Instantiate(original->Root(), &UI()).Find<UIView>();
  if (view && instantiateShow) view->SetStartBehaviour(ViewStart::Show);
  return view;
}

Ref<UIView> UIViewController::FindOrCreate(std::string_view name, bool instantiateShow) {
  const Ref<UIView> view = GetView(name);
  return view ? view : CreateView(name, instantiateShow);
}

Ref<UIView> UIViewController::ShowWith(std::string_view name, const ViewArguments& arguments) {
  const Ref<UIView> view = Instance ? Instance->FindOrCreate(name, true) : nullptr;
  if (!view) return {};
  // Only a BasePopup can take the arguments; for a plain view they are dropped.
  if (const auto popup = view->Object().Find<BasePopup>()) {
    popup->Show(false, arguments);
  } else {
    view->Show();
  }
  return view;
}

// --- The stack

void UIViewController::Push(UIView& view) {
  // Read before the view is added, since afterwards the view itself would be the last.
  const Ref<UIView> top = GetLastOrDefault();
  // A view that Pop brings back ends here, so its return publishes no push.
  if (top == &view) return;
  // A view further down isn't added twice. With A, B on the stack and A shown again, B is hidden
  // below while still the top, so its Pop takes it off and A is the top.
  if (!Contains(view)) {
    _stack.Add(view);
    Publish(UIViewPush{view});
  }
  // Comes after the adding: the old top is then no longer the last, and the Pop from its hide
  // leaves it on the stack to return later.
  if (top && !CheckCantHide(top->ViewName())) top->Hide(true);
}

// Who was hidden below another one is not the top, and stays on the stack. But those that stay on the screen
// there close only for good.
void UIViewController::Pop(UIView& view) {
  if (GetLastOrDefault() != &view) {
    if (CheckCantHide(view.ViewName())) Remove(view);
    return;
  }
  // Off the stack before the one below is shown, so that one finds itself on top in Push.
  _stack.RemoveAt(_stack.Size() - 1);
  const Ref<UIView> top = GetLastOrDefault();
  if (top && !CheckCantHide(top->ViewName())) top->Show(true);
  // Told last: listeners find the shorter stack, with the view below already asked to show.
  Publish(UIViewPop{view});
}

Ref<UIView> UIViewController::GetLastOrDefault() const {
  return _stack.IsEmpty() ? nullptr : _stack[_stack.Size() - 1];
}

bool UIViewController::CheckLastView(std::string_view name) {
  const Ref<UIView> top = Instance ? Instance->GetLastOrDefault() : nullptr;
  return top && top->ViewName() == name;
}

bool UIViewController::Contains(const UIView& view) const {
  return std::ranges::any_of(_stack, [&](const Ref<UIView>& other) { return other == &view; });
}

bool UIViewController::ContainsName(std::string_view name) const {
  return std::ranges::any_of(_stack, [&](const Ref<UIView>& view) { return view->ViewName() == name; });
}

template <class Test>
void UIViewController::RemoveWhere(Test test) {
  // From the end, so that a removal moves only entries that were tested already. The size is asked
  // again because RemoveAt tells its listeners, and these could shorten the stack.
  for (std::size_t i = _stack.Size(); i-- > 0;) {
    if (i < _stack.Size() && test(*_stack[i])) _stack.RemoveAt(i);
  }
}

// Publishes nothing, unlike the ClearStack methods.
void UIViewController::Remove(const UIView& view) {
  RemoveWhere([&](const UIView& other) { return &other == &view; });
}

void UIViewController::ClearStack() {
  _stack.Clear();
  Publish(UIViewStackUpdate());
}

void UIViewController::ClearStack(std::string_view name) {
  RemoveWhere([name](const UIView& view) { return view.ViewName() == name; });
  Publish(UIViewStackUpdate());
}

void UIViewController::ClearStackExcept(std::string_view name) {
  RemoveWhere([name](const UIView& view) { return view.ViewName() != name; });
  Publish(UIViewStackUpdate());
}

void UIViewController::ClearStackCategory(std::string_view category) {
  RemoveWhere([category](const UIView& view) { return view.Category() == category; });
  Publish(UIViewStackUpdate());
}

namespace {

template <class Test>
void HideVisible(Test test) {
  // Goes through a copy, since hiding can change the list of visible views during the loop.
  for (const Ref<UIView>& view : std::vector(UIView::VisibleViews())) {
    if (view && test(*view)) view->Hide();
  }
}

}  // namespace

void UIViewController::HideAll() {
  // Must come before the hiding. With the stack still full, the Pop of the top would show the view
  // below again.
  ClearStack();
  if (VisibleContainsName(DialogueController::ViewName)) DialogueController::BreakOff();
  HideVisible([](const UIView&) { return true; });
}

void UIViewController::HideAllExcept(std::string_view name) {
  // The named view keeps its place on the stack if it had one.
  ClearStackExcept(name);
  HideVisible([name](const UIView& view) { return view.ViewName() != name; });
}

void UIViewController::HideAllCategory(std::string_view category) {
  ClearStackCategory(category);
  HideVisible([category](const UIView& view) { return view.Category() == category; });
}

void UIViewController::HideUntil(std::string_view name) {
  const std::vector visible = UIView::VisibleViews();
  // From the newest back: with A, B, C visible and "A" given, C and B close. If no visible view
  // has the name, all of them close.
  for (auto view = visible.rbegin(); view != visible.rend(); ++view) {
    if (!*view) continue;
    const std::string passed = (*view)->ViewName();
    if (passed == name) return;
    // Taken off first, so that the hide doesn't bring back the one below.
    ClearStack(passed);
    (*view)->Hide();
  }
}

bool UIViewController::PopLastByBackButton() {
  const Ref<UIView> top = GetLastOrDefault();
  if (!top) return false;
  const auto popup = top->Object().Find<BasePopup>();
  // A refusal still counts as handled, so the key goes no further.
  if (popup && (!popup->UseBackButton() || !popup->CanHide())) return true;
  // At once if another popup lies below to take its place; the last one moves out, and so does a
  // view that CheckCantInstant names.
  top->Hide(_stack.Size() > 1 && !CheckCantInstant(top->ViewName()));
  return true;
}

// --- Waits

namespace {

// The filter lives on after this call, so it owns its copy of the name.
template <class Message>
NextValue<Message> NextOfView(std::string name) {
  return NextOf(Receive<Message>().Filter([name = std::move(name)](const Message& message) {
    return message.View && message.View->ViewName() == name;
  }));
}

}  // namespace

Task<> UIViewController::WaitUntilShowForce(std::string name) {
  // Ties the wait to the scene: when that ends, the task is dropped without being done.
  const auto tied = co_await EndWith(Ptr<Counted>(_disposable));
  co_await NextOfView<UIViewPush>(name);
}

Task<> UIViewController::WaitUntilShow(std::string name) {
  // Visible is enough, on the stack or not; then the task is done at once.
  if (!CheckView(name)) co_await WaitUntilShowForce(name);
}

Task<> UIViewController::WaitUntilHideForce(std::string name) {
  const auto tied = co_await EndWith(Ptr<Counted>(_disposable));
  // This message comes from Pop, which publishes it only for the view on top.
  co_await NextOfView<UIViewPop>(name);
}

Task<> UIViewController::WaitUntilHide(std::string name) {
  if (CheckView(name)) co_await WaitUntilHideForce(name);
}

Task<> UIViewController::WaitUntilHideAll(int delayFrame) {
  const auto tied = co_await EndWith(Ptr<Counted>(_disposable));
  const auto isClear = [this](const UIViewPop& pop) {
    // A popup still counts as shown while its own pop is told.
    const auto reward = CheckView<BasePopup>("GetReward");
    // An empty stack isn't enough: a reward that was taken off it may still be on the screen. Then
    // the pop of another view doesn't count, but the reward's own does.
    return IsEmpty() && !(reward && reward->IsShown() && pop.View != &reward->GetView());
  };
  // The delay stands before the filter, so the stack is judged as it is after those frames. A
  // popup that opened meanwhile keeps the wait going until a later pop.
  co_await NextOf(Receive<UIViewPop>().DelayFrames(delayFrame).Filter(isClear));
}

}  // namespace Vestra
