#pragma once

#include "lobby/passes/widgets/step_views.h"
#include "merge/shop/offers/offer_popups.h"

namespace Vestra {

class TextWriter;

// The steps of a pass. It opens with a SeasonStepGuideViewType among its values, or with none. With one, a
// guide hands the player all that he has not taken; after the event he can't leave before that.
class PassPopup : public BasePopup {
 public:
  static void Describe(platform::Description<PassPopup>);
  using Guide = SeasonStepGuideViewType;

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void Show(int step);  // with this one first
  bool CanHide() override { return _tutorialType != Guide::AfterEvent; }

 protected:
  void Construct() override;
  void OnStartHide() override;
  PassSource& Pass() const { return PassSource::Of(*this); }
  PassStepsView& Steps() const { return *_controller; }

  // The moments of the guide, in their order.
  virtual void OnGuideBegins(const UnreceivedPassRewards& gifts);
  virtual void OnReceiveAll() {}
  virtual platform::Task<> OnGuideEnds(Guide lastWords);

 private:
  void OnFinishedShow() override;
  void Say(Guide words);
  std::string_view TermOf(Guide words) const;
  platform::Task<> OnReceiveAllButtonClicked();
  platform::Task<> StartReceiveAllRewardsFX();

  platform::Ref<PassStepsView> _controller;
  platform::Ref<platform::Button> _buttonBottom, _btnReceiveAll;
  ObjectRef _goGuide;
  TextRef _textDesc;

  Guide _tutorialType = Guide::None, words_ = Guide::None;
  std::vector<PassSlot> _getAllUnreceived;
  platform::Ptr<TextWriter> _textWriter;
};

// Sells the golden ticket of a pass, and leads back to its steps. It opens with true when the guide offers it
// after the event.
class PassPurchasePopup : public ShopItemPopupBase {
 public:
  static void Describe(platform::Description<PassPurchasePopup>);

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void OnPurchaseButtonClicked() final;

 protected:
  virtual void OnTooLate();  // asks whether he still wants it, if it would bring him anything

 private:
  void AfterPurchaseAction() override;
  void TestShowEffect() { AfterPurchaseAction(); }

  ObjectRef _goDefault, _goAfterEvent;
  std::string _termEventEnd;
  bool isAfterEvent = false;
};

}  // namespace Vestra
