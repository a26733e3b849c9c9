#pragma once

#include "city/promotions/promotion.h"
#include "city/windows/base_window.h"

namespace Ostrel {

class BaseTimer;
class LocalizationComponent;

// The window of a promotion: opening it starts one that is only shown. It has the promotion's title and
// countdown where its template has a place for them, and closes when the promotion ends.
class PromotionWindow : public BaseWindow, public IWindowFromData<platform::Ptr<Promotion>> {
 public:
  static void Describe(platform::Description<PromotionWindow>);

  using BaseWindow::Init;
  void Init(const platform::Ptr<Promotion>& data) final;
  static void Queue(std::string_view path, platform::Ptr<Promotion> promotion);  // unless it is there already

 protected:
  virtual void Fill() = 0;   // once; not for one that has ended while its window waited
  virtual void Refresh() {}  // after that, and at each change of its status that leaves the window open
  virtual bool StartsPromotion() const { return true; }
  virtual bool ClosesOnFailure() const { return true; }  // else it stays when the time has run out

  // Makes a picture from the "Content" folder of the promotion's kind; none when that has no such template.
  platform::Ref<platform::SceneObject> ShowContent(std::string_view name,
                                                   platform::SceneObject& parent) const;

  platform::Ptr<Promotion> promotion;
  platform::Ref<LocalizationComponent> title;  // shows the HeaderKey, when there is one
  platform::Ref<BaseTimer> timer;
  platform::Ref<platform::SceneObject> timerPanel;  // hidden while no time runs

 private:
  void OnPromotionStatusChanged();
};

}  // namespace Ostrel
