/*
 * Shows how far the player has come in an event's shop, with a dot for goods within reach and a
 * bar with gifts for what was bought. The dot refreshes itself when points, their use or bought
 * decorations change. The bar is set at once by SetSlider or moved by UpdateSlider, and both read
 * their numbers from the event controller for the same event and group. SetSlider has to run
 * first, since it places the gifts and counts them in levelsShown_, on which their switching
 * depends.
 */
#include "lobby/events/shop/shop_progress.h"

#include "lobby/events/lobby_event_controller.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(RedDotLobbyEventShopView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _groupKey);
}
DESCRIBE(SliderLobbyEventShopView) {
  BASE(Component);
  FIELDS(_lobbyEventType, _groupKey, _updateOnEnable, _goRewardOnList, _goRewardOffList, _goEffectList,
         _goRewardPosList, _uiShiny, _textCount, _goComplete, _defaultSize, _maxLevelSize);
}

void RedDotLobbyEventShopView::OnWake() {
  const auto points = TheSave().LobbyEventLocal->GetEventPoint(LobbyEventKey(_lobbyEvent));
  // Signals that fall into the same frame are gathered, so a purchase that changes several of
  // these causes one refresh.
  Merge(points.Changes().Signal(), _lobbyEventManager->ObservableCanUseEventPoint().Signal(),
        Receive<PurchaseLobbyObjectMsg>().Signal())
      .GatherPerFrame()
      .Subscribe(this, &RedDotLobbyEventShopView::Refresh);
  Refresh();
}

void RedDotLobbyEventShopView::Refresh() {
  // The object that is switched is the dot's own, which is why the subscription is made in OnWake
  // and not each time it is enabled.
  Object().SetActive(_groupKey.empty()
                         ? _lobbyEventManager->HasPurchasableShop(_lobbyEvent)
                         : !_lobbyEventManager->GetPurchasableShopList(_lobbyEvent, _groupKey).empty());
}

Slider& SliderLobbyEventShopView::Bar() const { return *Object().Find<Slider>(); }

void SliderLobbyEventShopView::OnEnable() {
  // Without this flag the bar waits for its owner to call SetSlider.
  if (!_updateOnEnable) return;
  SetSlider();
  if (!_uiShiny) return;
  _uiShiny->Stop();
  _uiShiny->SetFactor(1);
}

void SliderLobbyEventShopView::SetSlider(LobbyEvent lobbyEvent) {
  _lobbyEventType = lobbyEvent;
  SetSlider();
}

void SliderLobbyEventShopView::SetSlider() {
  Bar().SetValue(_lobbyEventManager->GetShopRewardLevelRatio(_lobbyEventType, _groupKey));
  ShowIf(_goEffectList, false);
  SetText();
  // This sets levelsShown_, which SetRewardsOnOff reads right after.
  PlaceRewards();
  SetRewardsOnOff(false);
}

void SliderLobbyEventShopView::UpdateSlider() {
  // Effects left from an earlier purchase go off first, so that those seen afterwards belong to
  // gifts reached just now.
  ShowIf(_goEffectList, false);
  if (_uiShiny) _uiShiny->Play();
  SetText();
  // The text changes at once, but the gifts light up when the bar has arrived.
  SlideTo(Bar(), _lobbyEventManager->GetShopRewardLevelRatio(_lobbyEventType, _groupKey), 0.6f)
      .OnCompleted(this, [this] { SetRewardsOnOff(true); });
}

void SliderLobbyEventShopView::SetText() const {
  const auto [bought, needed] = _lobbyEventManager->GetShopRewardLevelCurrent(_lobbyEventType, _groupKey);
  // At 5 of 5 the mark replaces the count; without a mark the text stays and reads "5/5".
  const bool showsMark = _goComplete && bought >= needed;
  ShowIf(_goComplete, showsMark);
  ShowIf(_textCount, !showsMark);
  if (_textCount) _textCount->SetText(Format("{}/{}", bought, needed));
}

void SliderLobbyEventShopView::PlaceRewards() {
  // Stays zero on the early return below, and SetRewardsOnOff then hides every gift.
  levelsShown_ = 0;
  const int needed = _lobbyEventManager->GetShopRewardMaxLevel(_lobbyEventType, _groupKey);
  if (_goRewardPosList.size() != 2 || needed == 0) return;
  const auto levels = LobbyEventController::GetShopRewardLevelDatas(_lobbyEventType, _groupKey);
  // Levels beyond the number of icons get none.
  levelsShown_ = std::min(levels.size(), _goRewardOnList.size());
  for (std::size_t i = 0; i < levelsShown_; ++i) {
    // A level at 3 purchases out of 12 gives 0.25, a quarter of the way between the two ends. The
    // casts keep the division from being cut to 0.
    const float share = static_cast<float>(levels[i]->PurchaseCount) / static_cast<float>(needed);
    for (const ObjectRef& icon : {_goRewardOnList[i], _goRewardOffList.at(i)}) {
      // The larger size goes to the last level of the data, not to the last icon that is shown.
      RectTransform::Of(*icon).SetSize(i + 1 == levels.size() ? _maxLevelSize : _defaultSize);
      icon->SetLocalPosition(
          Lerp(_goRewardPosList[0]->LocalPosition(), _goRewardPosList[1]->LocalPosition(), share));
    }
  }
}

void SliderLobbyEventShopView::SetRewardsOnOff(bool withEffect) const {
  const int level = _lobbyEventManager->GetCurrentShopRewardLevel(_lobbyEventType, _groupKey);
  for (std::size_t i = 0; i < _goRewardOnList.size(); ++i) {
    // Level 2 lights the icons 0 and 1. The comparison heeds the sign, so a negative level would
    // light none.
    const bool isShown = i < levelsShown_, isOn = isShown && std::cmp_less(i, level);
    // This has to be asked before the icon is switched below, or a gift reached just now would
    // look like one that was already lit.
    if (withEffect && isOn && !_goRewardOnList[i]->IsSwitchedOn() && i < _goEffectList.size())
      _goEffectList[i]->SetActive(true);
    _goRewardOnList[i]->SetActive(isOn);
    _goRewardOffList.at(i)->SetActive(isShown && !isOn);
  }
}

}  // namespace Vestra
