/*
 * Draws where the player stands in a pass: the bar with its texts, the timer, the marks of single
 * steps, and the buttons that open the pass's views. The bar turns the steps and experience of its
 * PassSource into a share and a text, and all its modes end in Show(), which moves the slider.
 * Most of the rest are switches that are worked out afresh in Redraw(), while the timer goes by
 * its own tick.
 */
#include "lobby/passes/widgets/progress_views.h"

#include "core/time/time_util.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "scene/text_binding.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PassSliderView) {
  BASE(PassWidget);
  FIELDS(_passSliderType, _textExp, _txtLevel, _txtNextLevel, _levelIcon, _isCurrentLevel, _showMaxEXP,
         _showsLastSpan, _targetStep, _stretch);
}
DESCRIBE(PassTimerView) {
  BASE(Component);
  FIELDS(_textTimer, _goEnable, _goOver);
}
DESCRIBE(PassRedBadget) {
  BASE(PassWidget);
  FIELDS(_goTarget);
}
DESCRIBE(PassVipOnOff) {
  BASE(PassWidget);
  FIELDS(_goOnVip, _goOffVip);
}
DESCRIBE(ScalerPassStepEffectView) {
  BASE(PassWidget);
  FIELDS(_currentStep, _valueBeforeScaler, _valueCurrentScaler, _valueAfterScaler);
}
DESCRIBE(PassStepEffectText) {
  BASE(PassWidget);
  FIELDS(_currentStep, _goBeforeStep, _goCurrentStep, _goAfterStep, _colBeforeStep, _colCurrentStep,
         _colAfterStep);
}
DESCRIBE(PassViewButton) {
  BASE(Component);
  FIELDS(_opens);
}

// --- The bar

void PassSliderView::SetTargetStep(int step) {
  // Without this a reused row would glide from the share of its former step to that of the new
  // one.
  if (std::exchange(_targetStep, step) != step) isPlaced_ = false;  // a row that was another step's before
  Redraw(Pass());
}

void PassSliderView::Redraw(const PassSource& pass) {
  const int reached = pass.Track().reachedStep;
  // The exchange stores the new step and hands back the old one. On the first draw that is 0,
  // which looks like progress, so isPlaced_ must also be set before the bar plays its filling.
  const bool isNewStep = std::exchange(reached_, reached) < reached;
  const bool isOfOneStep = _passSliderType == PassSliderType::Default && _targetStep < 0;
  if (isNewStep && isOfOneStep && isPlaced_) {
    FillUp().WhileActive(this);
  } else {
    ShowProgress(pass);
  }
}

// A step that is reached is seen full before the next one begins.
Task<> PassSliderView::FillUp() {
  const Ref<Slider> slider = Object().Find<Slider>();
  // A glide still under way would pull the slider against this one.
  StopTweens(slider);
  co_await SlideTo(*slider, 1, 0.3f).Ended();
  // The pass is asked again here, since more may have been gained during the 0.3 seconds.
  ShowProgress(Pass());
}

void PassSliderView::ShowProgress(const PassSource& pass) {
  const int reached = pass.Track().reachedStep, top = pass.MaxStep();
  if (_txtLevel) _txtLevel->SetText(std::to_string(reached));
  if (_txtNextLevel) _txtNextLevel->SetText(std::to_string(std::min(reached + 1, top)));
  if (_levelIcon) _levelIcon->Show(_isCurrentLevel ? reached : reached + 1, reached, top);

  if (_passSliderType == PassSliderType::Full) return ShowWhole(pass);
  const auto waiting = _passSliderType == PassSliderType::NextReward ? pass.NextToTake() : std::nullopt;
  // A gift waiting on step 3 starts the span at step 2. If step 5 is already reached, the gain is
  // more than that span and the bar stands full. With no gift waiting, the span starts at the step
  // reached, as in the default mode.
  ShowStep(pass, waiting ? waiting->step - 1 : reached);
}

void PassSliderView::ShowWhole(const PassSource& pass) {
  const int reached = pass.Track().reachedStep, top = pass.MaxStep();
  // Four steps reached of 10 and half of the next make 4.5 / 10, a bar at 0.45, however much
  // experience each step costs. At the top the empty span counts as a whole share, giving 11 / 10,
  // which Show() cuts to 1.
  const float steps = reached + pass.Between(reached, reached + 1).Share();
  Show(steps / std::max(top, 1), Format("{} / {}", pass.Exp(), pass.NeedXP(top)));
}

void PassSliderView::ShowStep(const PassSource& pass, int step) {
  StepSpan span = pass.Between(step, _targetStep < 0 ? step + 1 : _targetStep);
  // No span is left at the top, or where the target needs no more than the step itself. The bar is
  // full then, and the text can only come from the span before: if the last step cost 150, it
  // reads "150 / 150".
  if (span.size < 1) {
    const int last = pass.Between(step - 1, step).size;
    return Show(1, _showsLastSpan && last > 0 ? Format("{} / {}", last, last) : "");
  }
  span.gained = _showMaxEXP ? pass.Exp() : std::min(span.gained, span.size);  // later steps may be reached
  Show(span.Share(), Format("{} / {}", span.gained, span.size));
}

void PassSliderView::Show(float share, std::string text) {
  const Ref<Slider> slider = Object().Find<Slider>();
  // With a stretch of 1.2, a share of 0.5 fills 0.6 of the slider, and anything from about 0.83 on
  // fills it all.
  const float filled = std::min(share * _stretch, 1.0f);
  StopTweens(slider);
  // The first value after the bar appears is set at once; OnDisable() clears the flag, so a bar
  // that comes back does not glide from an old value.
  if (std::exchange(isPlaced_, true)) {
    SlideTo(*slider, filled, 0.5f);
  } else {
    slider->SetValue(filled);
  }
  if (_textExp) _textExp->SetText(std::move(text));
}

// --- Small things

void PassTimerView::OnEnable() {
  // TimeLeft() is virtual and asked at each tick, so a derived timer can count something else than
  // the pass.
  TimeUtil::IntervalRemainTime().Subscribe(TiesWhileActive(),
                                           [self = Ref(*this)] { self->RemainTime(self->TimeLeft()); });
}

void PassTimerView::RemainTime(TimeSpan time) const {
  ShowIf(_goEnable, time > TimeSpan());
  ShowIf(_goOver, time <= TimeSpan());
  if (time > TimeSpan()) AppUtils::I2SetFont(_textTimer, TimeUtil::ToDayTimeString(time));
}

void PassVipOnOff::Redraw(const PassSource& pass) {
  // This goes by whether the ticket is on sale, not by who owns it: once a pass is over with no
  // step open, a player without the ticket sees _goOnVip too.
  ShowIf(_goOnVip, !pass.SellsTicket());
  ShowIf(_goOffVip, pass.SellsTicket());
}

void ScalerPassStepEffectView::Redraw(const PassSource& pass) {
  // With step 5 reached, the mark of step 3 is 2 behind the player and takes the "after" size.
  const int ahead = pass.Track().reachedStep - _currentStep;
  const float scale = ahead < 0 ? _valueBeforeScaler : ahead == 0 ? _valueCurrentScaler : _valueAfterScaler;
  Object().SetLocalScale(Vector3::One * scale);
}

void PassStepEffectText::Redraw(const PassSource& pass) {
  // For the mark of step 3 with step 5 reached, ahead is 2: _goBeforeStep is shown, but the text
  // takes _colAfterStep.
  const int ahead = pass.Track().reachedStep - _currentStep;
  ShowIf(_goAfterStep, ahead < 0);
  ShowIf(_goCurrentStep, ahead == 0);
  ShowIf(_goBeforeStep, ahead > 0);
  if (const auto text = Object().Find<Text>())
    text->SetColor(ahead < 0 ? _colBeforeStep : ahead == 0 ? _colCurrentStep : _colAfterStep);
}

void PassViewButton::OnWake() {
  OnPassTap(*this, Object().Find<Button>(), {this, [this] { Open(); }});
}

void PassViewButton::Open() const {
  const PassSource& pass = PassSource::Of(*this);
  if (pass.IsHeld()) return;
  // The purchase goes through OfferTicket() and not straight to its view, so that a ticket no
  // longer sold gives a toast.
  if (_opens == Target::Purchase) return pass.OfferTicket();
  UIViewController::ShowView(_opens == Target::Help ? pass.HelpName() : pass.PopupName());
}

}  // namespace Vestra
