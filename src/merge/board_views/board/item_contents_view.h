#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/ui/input/button.h"

namespace Vestra {

class MergeBoardController;
class UserData;

// Offers one more row for its board, and on the main board does so by itself once a day.
class ItemContentsView final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemContentsView>);

  bool IsLevelUnlock() const;
  bool IsBuy() const;
  bool IsShow() const { return IsLevelUnlock() && !IsBuy(); }
  void OnClickBuy();

 private:
  void OnWake() override;
  void OnEnable() override;
  void Refresh();
  void OnRefreshState();
  platform::Task<> OfferRow();

  MergeBoardIdent _ident = MergeBoardIdent::Main;
  platform::Ref<platform::Button> _btnBuy;

  platform::Need<MergeBoardController> boardManager;
  platform::Need<UserData> _userData;
};

}  // namespace Vestra
