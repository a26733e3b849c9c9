/*
 * Turns a tap on a pass row into a move to the board or popup of that pass. The shared base closes
 * the open popups first and calls the row's own OnClickShow a frame later, where two of the rows
 * still check that their pass is running.
 */
#include "lobby/passes/pass_quest_cells.h"

#include "lobby/passes/event_pass_views.h"
#include "merge/board_views/panel/board_buttons.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PassQuestCell) {
  BASE(QuestListCell);
  FIELDS(_buttonShow);
}
DESCRIBE(OpenSeasonScrollerCellItemView) { BASE(PassQuestCell); }
DESCRIBE(LobbyEventPassQuestCellItemView) { BASE(PassQuestCell); }
DESCRIBE(PeriodicalEventScrollerCellItemView) { BASE(PassQuestCell); }

void PassQuestCell::OnWake() {
  OnPassTap(*this, _buttonShow, {this, [this] {
                                   UIViewController::Instance->HideAll();
                                   // The wait keeps HideAll apart from the popup that OnClickShow
                                   // may open, which could otherwise be hidden with the rest.
                                   InNextFrame(this, [this] { OnClickShow(); });
                                 }});
}

void OpenSeasonScrollerCellItemView::OnClickShow() {
  if (PassSource::Of(*this).IsRunning()) ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::Season);
}

bool LobbyEventPassQuestCellItemView::CanShow(const QuestGroup& group) const {
  const auto* pass = group.First().As<LobbyEventPassProgressVisible>();
  // The type alone would match the row of another lobby event, so the keys must agree too. The
  // source is looked up after the type has matched.
  return pass && pass->EventKey == Object().Find<LobbyEventPassSource>()->Key();
}

void LobbyEventPassQuestCellItemView::OnClickShow() {
  const PassSource& pass = PassSource::Of(*this);
  // If the pass is no longer running, the tap has closed the popups and opens nothing.
  if (pass.IsRunning()) UIViewController::ShowView(pass.PopupName());
}

void PeriodicalEventScrollerCellItemView::OnClickShow() {
  ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::FlowerGarden);
}

}  // namespace Vestra
