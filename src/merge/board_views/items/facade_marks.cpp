/*
 * Draws the states of a board item: icon, parcel, lock, bubble, chest prompts, waiting ring,
 * pulsing marks, boosters and order badges. When a view gets an item, ItemFacade::OnSpawned calls
 * Initialize on its parts, which set their objects from the saved data or subscribe to the item's
 * streams. The subscriptions are tied to _facade->Use(), which ItemFacade::Dispose unties after
 * the HandlerDispose calls. Views are pooled and serve one item after another, so whatever an
 * earlier item switched on, scaled or shifted has to be reset in Initialize or HandlerDispose.
 */
#include "merge/board_views/items/facade_marks.h"

#include "core/collections/seeded_random.h"
#include "core/constants/environment.h"
#include "core/resources/atlas_config.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_activation.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/items/item_quest_notice.h"
#include "merge/board_views/board/in_out_effect.h"
#include "platform/draw/world/particles.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/effects.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MonoFacadeIcon) { BASE(FacadePart); }
DESCRIBE(MonoFacadeVisible) {
  BASE(FacadePart);
  FIELDS(_imageIcon);
}
DESCRIBE(MonoFacadeLock) {
  BASE(FacadePart);
  FIELDS(_goIcon, _spriteLock);
}
DESCRIBE(MonoFacadeBubble) {
  BASE(FacadePart);
  FIELDS(_bubble, _content);
}
DESCRIBE(MonoFacadeChest) {
  BASE(FacadePart);
  FIELDS(_goPossibleOpen, _goPossibleTab);
}
DESCRIBE(MonoFacadeTimer) {
  BASE(FacadePart);
  FIELDS(_image);
}
DESCRIBE(MonoFacadeTimeChange) { BASE(FacadePart); }
DESCRIBE(PulsingMark) {
  BASE(FacadePart);
  FIELDS(_transformScale, _particle);
}
DESCRIBE(MonoFacadeEnergy) {
  BASE(PulsingMark);
  FIELDS(_goIconEnergy);
}
DESCRIBE(MonoFacadeSelfReachingProductEffect) { BASE(PulsingMark); }
DESCRIBE(MonoFacadeSpeedUpAd) {
  BASE(FacadePart);
  FIELDS(_target);
}
DESCRIBE(MonoFacadeActiveBooster) {
  BASE(FacadePart);
  FIELDS(_boosterDict);
}
DESCRIBE(MonoFacadeApplyBooster) {
  BASE(FacadePart);
  FIELDS(_animator, _go);
}
DESCRIBE(MonoFacadeQuestNotice) {
  BASE(FacadePart);
  FIELDS(main, guildBingo, questBG);
}

// --- The item itself

void MonoFacadeIcon::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  // The scale is written for unbubbled items too, since the pooled view may still have 0.8 from
  // the last one.
  SetIcon(item.ItemType(), item.ItemLocal->InsideBubble ? 0.8f : 1);
}

void MonoFacadeIcon::SetIcon(ItemType itemType, float scale) {
  Object().Find<Image>()->SetSprite(AtlasConfig::Instance->GetItemIcon(itemType));
  Object().SetLocalScale(Vector3::One * scale);
}

void MonoFacadeVisible::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  const MergeItemLocal& saved = *item.ItemLocal;
  const bool isPacked = saved.Visibility == ItemVisibility::HiddenWithVisibleInside;
  // A stored item shows its icon whatever its area or packing. An unpacked item in a locked area
  // shows neither icon nor parcel: isVisible and isPacked are both false.
  const bool isVisible = saved.Stored || (!isPacked && item.IsUnlockArea());
  _imageIcon->SetEnabled(isVisible || GlobalVars::BoardEditor);
  Object().SetActive(!isVisible && isPacked);
  if (!isPacked) return;
  Image& cover = *Object().Find<Image>();
  // The look comes from the item's saved seed and not from a fresh draw, so the same seed gives
  // the same parcel each time the view is built.
  const int look = Random::RandomSeedTools::Next(saved.RandomSeed(), 1, 4);
  cover.SetSprite(AtlasConfig::Instance->GetSprite(AtlasType::AtlasMissionGame,
                                                   Format("yin_he_kejiande_limian_{}", look)));
  cover.SetAlpha(GlobalVars::BoardEditor ? 0.75f : 1);
}

void MonoFacadeLock::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  const bool isLocked = item.ItemLocal->Lock && item.ItemLocal->Visibility == ItemVisibility::Visible;
  Object().Find<Image>()->SetSprite(_spriteLock);
  Object().SetActive(isLocked);
  // Set in both directions, because the icon may still be grey from a locked item that used this
  // view before.
  _goIcon->Find<GreyEffect>()->SetEnabled(isLocked);
}

void MonoFacadeBubble::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  _bubble->SetActive(item.ItemLocal->InsideBubble);
  if (!item.ItemLocal->InsideBubble) return;
  // Both loops are endless and end only when they are stopped, which HandlerDispose does through
  // the owner given in For(*this).
  for (const auto& floating : {_bubble, _content})
    MoveLocalYTo(*floating, 10, 1).Eased(Ease::InOutSine).Repeated(kEndless, Loop::ThereAndBack).For(*this);
}

void MonoFacadeBubble::HandlerDispose() {
  StopTweens(*this);
  // A stopped loop leaves its object anywhere between its start and 10, and the next bubble would
  // float from there.
  for (const auto& floating : {_bubble, _content}) floating->SetLocalPosition({});
}

// --- Chests and producers

void MonoFacadeChest::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  // Both prompts go off before the early return, or an item that is no chest could show those of
  // the chest before it.
  _goPossibleOpen->SetActive(false);
  _goPossibleTab->SetActive(false);
  const auto chest = item.TryResolve<ItemChest>();
  if (!chest || !item.PossibleMove()) return;
  // The open prompt depends on two sources. If another chest begins to open while this one is
  // NotOpen, only the second stream fires, and the prompt has to go.
  Merge(chest->ChestState().Values().Signal(), _chestManager->OpeningChest().Changes().Signal())
      .Subscribe(_facade->Use(), [this, chest] {
        _goPossibleOpen->SetActive(chest->ChestState().Get() == ChestState::NotOpen &&
                                   !_chestManager->OpeningChest().Get());
        _goPossibleTab->SetActive(chest->ChestState().Get() == ChestState::Opened);
      });
}

void MonoFacadeTimer::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  item.ObservableActiveProgress().OnlyChanges().Subscribe(_facade->Use(),
                                                          [this](bool waits) { Show(waits); });
}

void MonoFacadeTimer::Show(bool show) {
  // Comes before either branch, so that growing, breathing and shrinking never run on the ring
  // together.
  StopTweens(Object());
  if (!show) {
    if (Object().IsSwitchedOn())
      ScaleTo(Object(), 0, 0.15f).Late().OnCompleted(this, [this] { Object().SetActive(false); });
    return;
  }
  Object().SetActive(true);
  Object().SetLocalScale({});
  // After growing in, the ring breathes between 1 and 1.2, two seconds each way, until Show or
  // HandlerDispose stops it.
  ScaleTo(Object(), 1, 0.15f).Late().OnCompleted(this, [this] {
    ScaleTo(Object(), 1.2f, 2).Late().Repeated(kEndless, Loop::ThereAndBack);
  });
}

void MonoFacadeTimer::OnFixedStep() {
  // Without active progress the fill stays as it was, so the ring keeps its last fill while it
  // shrinks away.
  if (const auto waiting = _facade->Item()->ActiveProgress()) _image->SetFillAmount(waiting->Progress.Get());
}

void MonoFacadeTimer::HandlerDispose() {
  StopTweens(Object());
  // Switched off at once, without the shrinking of Show, as the view goes back to the pool right
  // after.
  Object().SetActive(false);
}

void MonoFacadeTimeChange::Initialize(ItemContent&, const ItemSpawnInfo&) { Object().SetActive(false); }

void PulsingMark::PulseWhile(const Stream<bool>& isReady) {
  isReady.Subscribe(_facade->Use(), [this](bool is) { Object().SetActive(is); });
  // The clock runs whether the mark is ready or not; Pulse itself skips the beats on which the
  // mark is off or the item lies in the bag.
  Every(4, 0).Subscribe(_facade->Use(), [this] { Pulse(); });
}

void PulsingMark::Pulse() {
  if (!IsActive() || _facade->Item()->ItemLocal->Stored) return;
  StopTweens(*this);
  _transformScale->SetLocalScale(Vector3::One);
  // Six legs of 0.35 seconds make three swellings in 2.1 seconds. The even count ends at scale 1,
  // well before the next beat at 4 seconds.
  ScaleTo(*_transformScale, 1.05f, 0.35f).Repeated(6, Loop::ThereAndBack).For(*this);
  if (_particle) _particle->Restart();
}

void PulsingMark::HandlerDispose() {
  StopTweens(*this);
  _transformScale->SetLocalScale(Vector3::One);
  Object().SetActive(false);
}

void MonoFacadeEnergy::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  // The shared HandlerDispose does not touch this icon, so it is reset here, ahead of the early
  // return.
  _goIconEnergy->SetActive(false);
  const auto tap = item.TryResolve<IItemTap>();
  if (!tap || !tap->CostsEnergy()) return;
  // For the items excluded here the icon stays off, yet the mark still shows and pulses through
  // PulseWhile.
  if (!DataItem::IsFlowerGardenFixedItem(item.ItemType()))
    tap->PossibleTap.Subscribe(_facade->Use(), [this](bool possible) { _goIconEnergy->SetActive(possible); });
  PulseWhile(tap->PossibleTap.Values());
}

void MonoFacadeSelfReachingProductEffect::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  // An empty ActiveProgress maps to true, so the mark shows just while no progress is running.
  if (const auto producer = item.TryResolve<ItemSelfReachingProduct>())
    PulseWhile(producer->ActiveProgress.Values().Map(std::logical_not()));
}

void MonoFacadeSpeedUpAd::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  // Hidden directly and not through Out(), so a new item doesn't start with the last one's leaving
  // animation.
  _target->Object().SetActive(false);
  item.ObservablePossibleSpeedUpAd().OnlyChanges().Subscribe(
      _facade->Use(), [this](bool possible) { possible ? _target->In() : _target->Out(); });
}

// --- Boosters

void MonoFacadeActiveBooster::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  const auto effect = _boosterDict.find(item.ItemType());
  if (!item.Booster || effect == _boosterDict.end()) return;
  // First() lets one true value through, so one effect at most is made per item. It stays until
  // HandlerDispose, even if the booster stops being active.
  item.Booster->ObservableActive.Values().First(std::identity()).Subscribe(_facade->Use(), [this, effect] {
    _goEffect = Instantiate(*effect->second, &Object());
  });
}

void MonoFacadeActiveBooster::HandlerDispose() {
  // Emptying the field first makes this harmless for items that had no effect, and keeps the next
  // item from destroying an old one again.
  if (const auto effect = std::exchange(_goEffect, nullptr)) effect->Destroy();
}

void MonoFacadeApplyBooster::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  item.ObservableApply.Subscribe(_facade->Use(), [this](bool applies) {
    _animator->SetEnabled(applies);
    _go->SetActive(applies);
    // A disabled animator no longer changes the scale, so it is put back by hand.
    if (!applies) _animator->Object().SetLocalScale(Vector3::One);
  });
}

// --- Orders

void MonoFacadeQuestNotice::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  const ItemQuestNotice notice(item);
  for (const auto& [badge, isDue] : {std::pair(main, notice.Notice),
                                     {guildBingo, notice.GuildBingoNotice},
                                     {questBG, notice.SingleItemNotice}}) {
    badge->SetActive(false);
    // Each badge follows its own stream. Values that arrive while the item is stored are ignored,
    // so an item that starts out in the bag shows no badge there.
    isDue.Subscribe(_facade->Use(), [this, badge](bool is) {
      if (!_facade->Item()->ItemLocal->Stored) badge->SetActive(is);
    });
  }
}

}  // namespace Vestra
