#pragma once

#include "merge/board_views/panel/selection_buttons.h"
#include "merge/shop/lobby_column_button.h"

namespace Vestra {

// In the lobby, while the bingo runs.
class GuildBingoButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<GuildBingoButton>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override;
};

// Below the board, for an item that the bingo asks for.
class SelectItemBingoButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<SelectItemBingoButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;

  platform::Ref<platform::Text> _textGuildPoint;
};

}  // namespace Vestra
