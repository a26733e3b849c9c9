#pragma once

#include "lobby/events/event_widgets.h"
#include "lobby/events/pass_track.h"

namespace Vestra {

// The experience between two steps.
struct StepSpan {
  int gained = 0, size = 0;
  float Share() const { return size < 1 ? 1 : std::min(static_cast<float>(gained) / size, 1.0f); }
};

// Says which pass a popup, a button or a row is about. It stands on their root, and the widgets below look up
// to it: so one set of widgets serves all passes.
class PassSource : public platform::Component {
 public:
  static void Describe(platform::Description<PassSource>);
  static PassSource& Of(const platform::Component& widget);

  // --- Where the player stands
  virtual PassTrack Track() const = 0;
  virtual int Exp() const = 0;
  virtual int OpenStep() const { return Track().reachedStep; }  // the last one whose gifts are offered
  virtual platform::TimeSpan RemainTime() const = 0;
  virtual bool HasNews() const = 0;  // for a red dot
  int MaxStep() const;
  int NeedXP(int step) const;  // beyond the last step, that of the last
  StepSpan Between(int fromStep, int toStep) const;

  // --- Gifts
  bool CanTake(PassSlot slot) const { return slot.step <= OpenStep() && Track().CanReceive(slot); }
  std::optional<PassSlot> NextToTake() const;  // the lowest from step 1, that of a VIP first
  virtual void Accept(PassSlot slot) = 0;
  virtual UnreceivedPassRewards Unreceived() const = 0;
  virtual void Settle() = 0;  // pays them all, if the pass is over

  // --- The golden ticket, and the views
  virtual std::string ShopKey() const = 0;
  virtual bool IsRunning() const = 0;
  virtual bool SellsTicket() const;  // after its end only to who has gifts to expect of it
  virtual std::string PopupName() const = 0;
  virtual std::string PurchaseName() const = 0;
  virtual std::string HelpName() const = 0;
  void OfferTicket(bool isAfterEvent = false) const;

  // At most once a frame. While it is held, the widgets go on showing what was, and take no taps.
  platform::SignalStream Changes();
  void Hold(bool isHeld);
  bool IsHeld() const { return isHeld_.Get(); }
  platform::Event<> OnHeldGiftTapped;  // but for one that looks ready: the guide hands it out with all others

 protected:
  virtual platform::SignalStream Sources() const = 0;

 private:
  platform::Property<bool> isHeld_;
};

// Draws itself when it comes into view, and whenever its pass changes.
class PassWidget : public platform::Component {
 public:
  static void Describe(platform::Description<PassWidget>);

 protected:
  void OnEnable() override;
  virtual void Redraw(const PassSource& pass) = 0;
  PassSource& Pass() const { return PassSource::Of(*this); }
};

// With the click's sound, and once in a quarter of a second. The button may be missing.
void OnPassTap(platform::Counted& owner, const platform::Ref<platform::Button>& button, Callback<> action);

}  // namespace Vestra
