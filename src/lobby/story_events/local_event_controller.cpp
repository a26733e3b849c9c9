#include "lobby/story_events/local_event_controller.h"

#include "savedata/tables/rows/quests.h"

namespace Vestra {

namespace {

struct EventBoard {
  LocalEvent event;
  MergeBoardIdent board;
};
constexpr EventBoard eventBoards[] = {{LocalEvent::Lemon, MergeBoardIdent::LemonTree},
                                      {LocalEvent::CityMan, MergeBoardIdent::CityMan},
                                      {LocalEvent::Fortress, MergeBoardIdent::Fortress}};

}  // namespace

// TODO(story_events): none is on offer until they can be played
bool LocalEventController::IsOpenedEventOpenQuest(const GDEQuestData& row) { return row.Type != "EventOpen"; }

MergeBoardIdent LocalEventController::GetBoardIdent(std::string_view type) {
  for (const EventBoard& one : eventBoards) {
    if (platform::NameOf(one.event) == type) return one.board;
  }
  return MergeBoardIdent::Main;
}

std::string_view LocalEventController::GetEventKey(MergeBoardIdent board) {
  for (const EventBoard& one : eventBoards) {
    if (one.board == board) return platform::NameOf(one.event);
  }
  return {};
}

}  // namespace Vestra
