/*
 * Gives the pass widgets their common ground: which pass they belong to, what its steps cost,
 * which gift comes next and when to draw again. A widget looks up the tree for its source, draws
 * itself when it is enabled, and then follows Changes() while it is active. Hold() silences that
 * stream, and letting go sounds it, so what changed meanwhile is drawn at once.
 */
#include "lobby/passes/widgets/pass_source.h"

#include "core/reactive/click_streams.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/event_tables.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PassSource) { BASE(Component); }
DESCRIBE(PassWidget) { BASE(Component); }

PassSource& PassSource::Of(const Component& widget) {
  const auto source = widget.Object().FindAbove<PassSource>(Inactive::Include);
  if (!source) Raise("{} belongs to no pass", widget.Object().PathText());
  return *source;
}

int PassSource::MaxStep() const {
  const std::string steps = Track().dataKey;
  return steps.empty() ? SeasonPassStepData::GetMaxStep() : LobbyEventPassStepData::GetMaxStep(steps);
}

int PassSource::NeedXP(int step) const {
  const std::string steps = Track().dataKey;
  step = std::clamp(step, 0, MaxStep());
  return steps.empty() ? SeasonPassStepData::GetData(step)->NeedXP
                       : LobbyEventPassStepData::GetData(steps, step)->NeedXP;
}

// With step 2 at 100 and step 3 at 250, an Exp() of 180 gives 80 of 150. At the top NeedXP()
// clamps both ends to one step, so the size is 0.
StepSpan PassSource::Between(int fromStep, int toStep) const {
  return {Exp() - NeedXP(fromStep), NeedXP(toStep) - NeedXP(fromStep)};
}

std::optional<PassSlot> PassSource::NextToTake() const {
  const auto open = Track().Open(1, OpenStep());
  if (open.empty()) return {};
  const int step = open.front().step;
  // The front slot lends only its step; the free gift is named when the VIP one can't be taken.
  return PassSlot{step, CanTake({step, true})};
}

bool PassSource::SellsTicket() const { return !Track().isVip && (IsRunning() || OpenStep() > 0); }

void PassSource::OfferTicket(bool isAfterEvent) const {
  if (!SellsTicket()) return ShowToast("Tooltip_EventEndDesc");
  if (!ShopKey().empty()) UIViewController::ShowView(PurchaseName(), isAfterEvent);
}

SignalStream PassSource::Changes() {
  // Whether it is held is asked after the frame's changes are gathered, so a change and a
  // Hold(true) in one frame draw nothing.
  return Merge(Sources(), isHeld_.Values().Signal()).GatherPerFrame().Filter([self = Ref(*this)](Nothing) {
    return self && !self->IsHeld();
  });
}

void PassSource::Hold(bool isHeld) { isHeld_.Set(isHeld); }

void PassWidget::OnEnable() {
  Redraw(Pass());
  Pass().Changes().Subscribe(TiesWhileActive(), [self = Ref(*this)] { self->Redraw(self->Pass()); });
}

void OnPassTap(Counted& owner, const Ref<Button>& button, Callback<> action) {
  if (button)
    UniRxAssistant::OnClickSoundAsObservable(*button, 0.25f).Subscribe(owner, [action] { action(); });
}

}  // namespace Vestra
