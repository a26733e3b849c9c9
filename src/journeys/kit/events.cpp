/*
 * Marks the notices and opening dialogues of the lobby's events as known in a save, and gets a
 * player past a conversation on the screen.
 */
#include "journeys/kit/events.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"

namespace Journeys {

using namespace Vestra;

void KnowsTheEvents(UserData& save) {
  const platform::DateTime forGood(2999, 1, 1);
  for (const auto& event : LobbyEventController::GetAllEventDatas()) {
    save.LobbyEventLocal->SetPassDialogue(event->Key, 1);
    save.FirstViewTime.Set(event->NoticeName, forGood);
  }
  // These views are marked by their own names, besides the NoticeName of each event.
  for (const char* view : {"HalloweenPoint", "HalloweenEnd", "SummerCalendar", "ChristmasCalendar"})
    save.FirstViewTime.Set(view, forGood);
}

void HearsItOut(Player& player) {
  player.Taps("Skip");
  // Goes on only once the controller reports no dialogue in progress, so the next step does not
  // meet the conversation.
  player.WaitsUntil("the conversation is over", [] { return !DialogueController::IsProgress(); });
}

}  // namespace Journeys
