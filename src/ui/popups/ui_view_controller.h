#pragma once

#include "core/reactive/disposables.h"
#include "platform/container/container.h"
#include "platform/loop/task.h"
#include "platform/stream/collections.h"
#include "platform/ui/canvas.h"
#include "platform/ui/ui_view.h"
#include "ui/popups/view_arguments.h"

namespace Vestra {

class InteractableController;

struct UIViewPush {  // the stack has a new top
  platform::Ref<platform::UIView> View;
};
struct UIViewPop {  // it lost its top, and the view below is on the screen again
  platform::Ref<platform::UIView> View;
};
struct UIViewStackUpdate {};  // views were taken from the stack without being shown or hidden

// Opens the popups of the merge game by their names and stacks them: a newer one hides the one below, which
// comes back when the newer one closes. Each is made once, from the template "UI/View/View - NAME", and
// stays.
class UIViewController final : public platform::Counted {
 public:
  static inline platform::Ref<UIViewController> Instance;
  UIViewController();

  // --- For everybody. Without a manager there is no view.

  // The new or known view, on the screen; the popup on it has got the values. Empty without such a template.
  template <class... Values>
  static platform::Ref<platform::UIView> ShowView(std::string_view name, const Values&... values) {
    return ShowWith(name, ViewArguments::Of(values...));
  }
  template <class T, class... Values>
  static platform::Ref<T> ShowView(std::string_view name, const Values&... values) {
    return On<T>(ShowWith(name, ViewArguments::Of(values...)));
  }
  // Does not show it, but a new one shows itself in the next frame.
  template <class T>
  static platform::Ref<T> GetView(std::string_view name, bool instantiateShow = true) {
    return On<T>(Instance ? Instance->FindOrCreate(name, instantiateShow) : nullptr);
  }
  // Only one that was made before.
  template <class T>
  static platform::Ref<T> CheckView(std::string_view name) {
    return On<T>(Instance ? Instance->GetView(name) : nullptr);
  }
  static bool CheckView(std::string_view name) { return VisibleContainsName(name); }
  static bool CheckViewGuild() { return CheckView("Guild") || CheckView("GuildInfo"); }
  static bool CheckLastView(std::string_view name);

  // --- The views

  platform::Ref<platform::UIView> GetView(std::string_view name) const;
  platform::Ref<platform::UIView> CreateView(std::string_view name, bool instantiateShow);
  platform::SceneObject& UI() const { return _uiCanvas->Object(); }
  static bool VisibleContainsName(std::string_view name) {
    return static_cast<bool>(platform::UIView::FindVisible(name));
  }
  static bool CheckCantHide(std::string_view name);     // stays on the screen below a newer one
  static bool CheckCantInstant(std::string_view name);  // moves in and out over others too

  // --- The stack

  void Push(platform::UIView& view);  // popups call this when their show starts,
  void Pop(platform::UIView& view);   // and this when their hide starts
  bool Contains(const platform::UIView& view) const;
  bool ContainsName(std::string_view name) const;
  void Remove(const platform::UIView& view);
  platform::Ref<platform::UIView> GetLastOrDefault() const;
  bool IsEmpty() const { return _stack.IsEmpty(); }
  int GetStackCount() const { return static_cast<int>(_stack.Size()); }
  const std::vector<platform::Ref<platform::UIView>>& AllStack() const { return _stack.Get(); }

  // Nothing is shown or hidden by these.
  void ClearStack();
  void ClearStack(std::string_view name);
  void ClearStackExcept(std::string_view name);
  void ClearStackCategory(std::string_view category);

  void HideAll();
  void HideAllExcept(std::string_view name);
  void HideAllCategory(std::string_view category);
  void HideUntil(std::string_view name);  // those that came after it

  // True: the back key was for the popups.
  bool PopLastByBackButton();

  // --- Waits. They speak when a show or hide begins, and end silently with the scene.

  platform::Task<> WaitUntilShow(std::string name);
  platform::Task<> WaitUntilShowForce(std::string name);  // the next time
  platform::Task<> WaitUntilHide(std::string name);
  platform::Task<> WaitUntilHideForce(std::string name);
  // The next time that a popup leaves an empty stack, and no reward is being shown.
  platform::Task<> WaitUntilHideAll(int delayFrame = 0);

 private:
  template <class T>
  static platform::Ref<T> On(const platform::Ref<platform::UIView>& view) {
    return view ? view->Object().Find<T>() : nullptr;
  }
  static platform::Ref<platform::UIView> ShowWith(std::string_view name, const ViewArguments& arguments);
  platform::Ref<platform::UIView> FindOrCreate(std::string_view name, bool instantiateShow);
  template <class Test>
  void RemoveWhere(Test test);

  platform::Need<InteractableController> interactable_;
  platform::Need<SceneDisposable> _disposable;
  platform::Need<platform::Container> _container;
  platform::Need<platform::Canvas> _uiCanvas{"ViewCanvas"};
  platform::ReactiveList<platform::Ref<platform::UIView>> _stack;  // the top is the last
};

}  // namespace Vestra
