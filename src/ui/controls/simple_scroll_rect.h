#pragma once

#include "platform/ui/controls/page_view.h"

namespace Vestra {

// A page of a SimpleScrollRect.
class SimpleScrollItem : public platform::Component {
 public:
  static void Describe(platform::Description<SimpleScrollItem>);
  virtual void SetView() {}                     // it comes to rest in the view
  virtual bool IsAvailable() { return false; }  // takes part when the pages change by themselves
};

// Pages that the player swipes, and that go on by themselves after a while.
class SimpleScrollRect : public platform::Component {
 public:
  static void Describe(platform::Description<SimpleScrollRect>);

  void SetView(int index);  // at once; -1: the page stays
  void SetView_Scrolled(int index);
  void AssignElements();
  void StartChangeTimer();
  int GetNextIndex() const;  // -1: there is none
  void OnSelectionChange();

 protected:
  std::vector<platform::Ref<SimpleScrollItem>> _scrollItems;

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { StopChangeTimer(); }
  void StopChangeTimer();
  std::vector<int> Available() const;

  platform::Ref<platform::PageView> ScrollRect;
  float _changeTimerSec = 0;  // 0: never by themselves
  bool _assignElements = false;
  platform::Ptr<platform::Tie> _changeTimer;
  int currentIndex = 0;
  bool isAssigned = false;
};

}  // namespace Vestra
