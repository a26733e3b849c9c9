#pragma once

#include "platform/object/enum.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// For a player who wants to be asked before diamonds are spent: the caller asks, nobody does, or a window
// does.
ENUM(PayConfirmType, Default, IgnoreConfirm, WindowMode);
// It chooses the picture of that window.
ENUM(PaymentPurpose, Ticket, Quest, Shop, Bingo, Material, Energy, Coins, Expansion, Water);

// StartTutor: the player has left the window of missing things, perhaps to be shown where they come from.
ENUM(PayResult, Success, NotEnough, Cancelled, NeedConfirm, StartTutor);
ENUM(CanPayResult, EnoughResources, NotEnough, NotEnoughStartTutor);
ENUM(BuyResult, Success, Cancelled, NotForSale, LimitReached, NotEnough, NeedConfirm, NotImplemented);

// For a price that stands in the tables, whatever happens while he makes up his mind.
inline platform::SignalStream PriceAlwaysHolds() { return platform::Silent(); }

struct PayData {
  PayConfirmType ConfirmType = PayConfirmType::WindowMode;
  PaymentPurpose Purpose = PaymentPurpose::Quest;
  // The price holds no longer, or there is nothing left to pay for: its questions close, and he keeps what he
  // has. It has no default, so that nobody forgets it.
  platform::SignalStream CancelObservable;
  bool ShowMsg = true;  // what was spent rises from the pointer
  bool Buy = true;      // what is missing is offered
  bool Pay = true;      // else it is only checked and confirmed
};

}  // namespace Ostrel
