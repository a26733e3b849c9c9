/*
 * Numbers each change of the city's purse, keeps it in a saved list, sends it to the server and
 * adds it to the local profile. The answer takes it off the list again. What an earlier run left
 * is compared with the numbers that the server knows, and is then dropped or sent once more under
 * its old run and number.
 */
#include "savedata/player/purse_local.h"

#include "city/economy/currency_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/wire_values.h"
#include "city/profile/profile_controller.h"
#include "platform/device/service_memory.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;
using Ostrel::ProfileController;
using Ostrel::TheProfile;

DESCRIBE(PurseChangeLocal) { FIELDS(Run, Number, Type, Count); }
DESCRIBE(PurseLocal) { FIELDS(Unbooked); }

void PurseLocal::Change(Ostrel::AwardType type, int count) {
  // Refuses before a number is used up or anything is listed.
  const auto city = ProfileController::Instance;
  if (!city || !city->CurrencyManager)
    Raise("the city's player is not known yet: {} {} can't be added", count, NameOf(type));
  if (run_.empty()) run_ = NewGuid();
  const auto change = New<PurseChangeLocal>();
  change->Run = run_;
  change->Number = ++lastNumber_;
  change->Type = type;
  change->Count = count;
  // Listed before it is sent, so that OnBooked finds it whenever the answer comes.
  Unbooked.Add(change);
  Send(*change);
}

void PurseLocal::Send(const PurseChangeLocal& change) {
  if (Known) Known->Set(change.Run, change.Number);
  const JsonObject question{
      {"type", NameOf(change.Type)}, {"count", change.Count}, {"run", change.Run}, {"number", change.Number}};
  const Callback<JsonObject> answered(this, [this, sent = Ptr(change)] { OnBooked(*sent); });
  // The server hears first: a level that this reaches pays rewards, which come after it there too.
  Ostrel::NetworkController::Instance->SendRequest(
      Ostrel::NetworkRequests::Ask(Ostrel::NetworkRequetsSimple::Merge, question, answered));
  TheProfile().AddResource(*New<Ostrel::Resource>(change.Type, change.Count));
}

void PurseLocal::OnBooked(const PurseChangeLocal& change) {
  for (std::size_t i = Unbooked.Size(); i-- > 0;) {
    if (&*Unbooked[i] == &change) Unbooked.RemoveAt(i);
  }
}

void PurseLocal::Resume() {
  // Has to come first, since the loop below dereferences every entry.
  DropEmpty(Unbooked);
  // A server that doesn't look at the numbers may have booked the change already: it must not come twice.
  for (const Ptr<PurseChangeLocal>& change : std::vector(Unbooked.begin(), Unbooked.end())) {
    // The loop runs over a copy because OnBooked takes entries out of Unbooked meanwhile.
    if (change->Run == run_) continue;
    // Relies on rising numbers within a run: with 3 known, 4 and then 5 are both sent, but after 5
    // a 4 would pass for booked.
    if (!Known || change->Number <= Known->GetInt(change->Run, 0)) {
      OnBooked(*change);
    } else {
      Send(*change);
    }
  }
}

}  // namespace Vestra
