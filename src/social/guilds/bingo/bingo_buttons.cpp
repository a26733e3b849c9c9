/*
 * Gives two ways into the guild bingo: a lobby button tied to whether the event is enabled, and a
 * board button that shows the points an item would bring and opens the popup on the mission asking
 * for it.
 */
#include "social/guilds/bingo/bingo_buttons.h"

#include <algorithm>

#include "merge/board/items/item_content.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "social/guilds/bingo/bingo_popup.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildBingoButton) { BASE(LobbyColumnButton); }

void GuildBingoButton::Construct() {
  GuildBingo::IsEventEnabled().Subscribe(this, [this] { TrySetObject(); });
}

bool GuildBingoButton::CantEnable() { return !GuildBingo::Instance->IsBingoEnabled(); }
DateTime GuildBingoButton::GetEndTime() { return GuildBingo::Instance->BingoEndTime; }

void GuildBingoButton::OnButtonClicked() {
  int& tutorialStep = GuildBingo::Saved().tutorialStep;
  // Raises 0 to 1 and leaves 2 as it is. GuildBingoPopup still points at its tutorial button while
  // the step is 1.
  tutorialStep = std::max(tutorialStep, 1);
  PlayClick();
  GuildBingoPopup::Open();
}

DESCRIBE(SelectItemBingoButton) {
  BASE(SelectionButton);
  FIELDS(_textGuildPoint);
}

bool SelectItemBingoButton::Fits(ItemContent& item) const {
  return GuildBingo::Instance->IsQuestItem(item.ItemType()) && guide_->PossibleGuild() &&
         MergeItemLocalAssistant::IsNormal(*item.ItemLocal, ItemType::None);
}

void SelectItemBingoButton::Show(ItemContent& item) {
  Write(_textGuildPoint, Format("+{}", GuildBingo::Instance->GetQuestPoint(item.ItemType())));
}

void SelectItemBingoButton::Press(ItemContent& item) {
  PlayClick();
  CountPress(BoardPress::Bingo);
  GuildBingoPopup::Open(item.ItemType());
}

}  // namespace Vestra
