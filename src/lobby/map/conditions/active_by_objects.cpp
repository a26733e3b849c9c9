/*
 * Switches garden objects on and off, at once or with a fade, as their conditions come to hold or
 * fail. OnStart waits for the save, or for the map with the zoom kinds, and then calls Initialize,
 * where each subclass subscribes to the signals that can change its answer. The answer goes to
 * SetObject, SetAtOnce or FadeIn. These share fadeTimer and cut a switch still pending there, so
 * the latest request wins.
 */
#include "lobby/map/conditions/active_by_objects.h"

#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/map_controller.h"
#include "lobby/map/placeable_child_facade.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "scene/stage/scene_messages.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ActiveByObj) {
  BASE(Component);
  FIELDS(onOff, initOnOff, isFaded, bothSide);
}
DESCRIBE(ActiveByQuestObj) {
  BASE(ActiveByObj);
  FIELDS(QuestDatas);
}
DESCRIBE(ActiveByQuestMultiConditionObj) {
  BASE(ActiveByQuestObj);
  FIELDS(QuestDatas_Or);
}
DESCRIBE(ActiveByMapAdditionalObj) {
  BASE(ActiveByObj);
  FIELDS(mapAdditionalDatas, mapAdditionalDatasOr);
}
DESCRIBE(ActiveByQuestAndMapAdditionalObj) {
  BASE(ActiveByObj);
  FIELDS(mapAdditionalDatas, QuestDatas);
}
DESCRIBE(ActiveByPurchaseObj) {
  BASE(ActiveByObj);
  FIELDS(purchaseDatas);
}
DESCRIBE(ActiveByPurchaseWithQuestObj) {
  BASE(ActiveByPurchaseObj);
  FIELDS(QuestDatas);
}
DESCRIBE(ActiveByChangeableObj) {
  BASE(ActiveByObj);
  FIELDS(dataType);
}
DESCRIBE(ActiveByTimeObj) {
  BASE(ActiveByObj);
  FIELDS(timeDatas);
}
DESCRIBE(ActiveByZoomObj) {
  BASE(ActiveByObj);
  FIELDS(ZoomDatas);
}
DESCRIBE(ActiveByZoomWithQuestObj) {
  BASE(ActiveByZoomObj);
  FIELDS(QuestDatas);
}
DESCRIBE(ActiveByDialogueObj) {
  BASE(ActiveByObj);
  FIELDS(line);
}

// Serves both the sprite tween and the timer in SetObject, so the object switches just as the fade
// ends.
static constexpr float fadeSeconds = 1;

// --- All of them

void ActiveByObj::OnStart() {
  // Gathered before the next line can switch the object off, since this search, unlike the one for
  // the zoom, does not ask for inactive sprites. Without isFaded the list stays empty and the
  // sprite loops do nothing.
  if (isFaded) _spriteRenderers = Object().FindAllBelow<SpriteRenderer>();
  Object().SetActive(initOnOff);
  InitializeWithSave().OwnedBy(this);
}

Task<> ActiveByObj::InitializeWithSave() {
  co_await UserData::WaitUntilInstance();
  Initialize();
}

void ActiveByObj::StartFade(bool on) {
  for (const Ref<SpriteRenderer>& sprite : _spriteRenderers) {
    if (!sprite || !Fades(*sprite)) continue;
    // An earlier fade may still be pulling the sprite the other way.
    StopTweens(sprite);
    FadeTo(*sprite, on ? 1 : 0, fadeSeconds);
  }
}

void ActiveByObj::SetAtOnce(bool on) {
  // Without this, a fade-out begun at 0 s would still switch the object off at 1 s, even if it was
  // called back at 0.5 s.
  if (fadeTimer) fadeTimer->Cut();
  if (on) ShowSprites();
  Object().SetActive(on);
}

// The last time that it went, they may have faded away.
void ActiveByObj::ShowSprites() {
  for (const Ref<SpriteRenderer>& sprite : _spriteRenderers) {
    if (!sprite || !Fades(*sprite)) continue;
    StopTweens(sprite);
    sprite->SetAlpha(1);
  }
}

void ActiveByObj::SetObject(bool on) {
  if (!isFaded) return SetAtOnce(on);
  StartFade(on);
  if (fadeTimer) fadeTimer->Cut();
  fadeTimer = InSeconds(fadeSeconds, this, [this, on] { Object().SetActive(on); });
}

void ActiveByObj::FadeIn() {
  if (fadeTimer) fadeTimer->Cut();
  // On before the fade, so that it can be seen; SetObject(true) with isFaded switches on only
  // after it.
  Object().SetActive(true);
  StartFade(true);
}

// --- By orders and by the garden's own values

void ActiveByQuestObj::Initialize() {
  const bool holds = AllHold(QuestDatas);
  if (holds) SetAtOnce(onOff);
  // A one-way object whose condition already holds is finished and needs no subscription. If the
  // condition does not hold yet, initOnOff stands until an order changes.
  if (holds && !bothSide) return;
  ActiveByQuestData::Changes().Subscribe(this, [this] {
    if (AllHold(QuestDatas)) return SetObject(onOff);
    // Going back is immediate, even with isFaded.
    if (bothSide) SetAtOnce(!onOff);
  });
}

void ActiveByQuestMultiConditionObj::Initialize() {
  ActiveByQuestData::Changes().Subscribe(this, &ActiveByQuestMultiConditionObj::ActiveObject);
}

void ActiveByQuestMultiConditionObj::ActiveObject() {
  if (AllHold(QuestDatas) || AllHold(QuestDatas_Or)) {
    // The same object may also carry a zoom condition. While the zoom alone keeps it hidden, an
    // order must not bring it out, so the switch is left to the zoom.
    const auto zoom = Object().Find<ActiveByZoomWithQuestObj>();
    if (!zoom || !zoom->ZoomFailed()) SetObject(onOff);
  } else if (bothSide) {
    SetObject(!onOff);
  }
}

void ActiveByMapAdditionalObj::Initialize() {
  // StartWith sends one signal on subscribing, so the values are also checked now and not just at
  // their next change.
  ActiveByMapAdditionalData::Changes().StartWith(Nothing()).Subscribe(
      this, &ActiveByMapAdditionalObj::ActiveObject);
}

void ActiveByMapAdditionalObj::ActiveObject() {
  // An empty second list is left out on purpose: it would count as holding and make the first list
  // meaningless.
  if (AllHold(mapAdditionalDatas) || (!mapAdditionalDatasOr.empty() && AllHold(mapAdditionalDatasOr)))
    return SetObject(onOff);
  if (bothSide) SetAtOnce(!onOff);
}

void ActiveByQuestAndMapAdditionalObj::Initialize() {
  // Comparing with onOff covers both directions. With onOff false, both lists holding gives true
  // == false, so the object goes; if either fails, false == false brings it back.
  Merge(ActiveByMapAdditionalData::Changes(), ActiveByQuestData::Changes())
      .StartWith(Nothing())
      .Subscribe(this, [this] { SetObject((AllHold(mapAdditionalDatas) && AllHold(QuestDatas)) == onOff); });
}

// --- By the shop

void ActiveByPurchaseObj::Initialize() {
  ActiveObject();
  // Looks one frame after the message, so that what its other receivers do in the same frame is
  // already counted. Purchases of keys that are not listed are ignored.
  Receive<PurchasedMsg>().DelayFrames(1).Subscribe(this, [this](const PurchasedMsg& purchase) {
    if (std::ranges::count(purchaseDatas, purchase.ShopKey, &ActiveByPurchaseData::shopKey) > 0)
      ActiveObject();
  });
}

void ActiveByPurchaseObj::ActiveObject() {
  if (Holds()) return SetObject(onOff);
  if (bothSide) SetObject(!onOff);
}

void ActiveByPurchaseWithQuestObj::Initialize() {
  // The base makes the first check through the virtual Holds, which already includes the orders
  // here; only their signals have to be added.
  ActiveByPurchaseObj::Initialize();
  ActiveByQuestData::Changes().Subscribe(this, [this] { ActiveObject(); });
}

bool ActiveByChangeableObj::CanChange() const {
  const Ref<ChangeObjectController> changes = ChangeObjectController::Instance;
  return changes && changes->GetChangeableCount(dataType) > 0;
}

void ActiveByChangeableObj::Initialize() {
  // Asks again at each added object until CanChange says yes, then switches once and stops
  // listening.
  Receive<AddLobbyObject>()
      .First([self = Ref(*this)](const AddLobbyObject&) { return self->CanChange(); })
      .Subscribe(this, [this] { SetAtOnce(onOff); });
}

// --- By the calendar and the zoom

void ActiveByTimeObj::Initialize() {
  TimeUtil::IntervalDay().StartWith(Nothing()).Subscribe(this, [this] {
    if (AllHold(timeDatas) == onOff) return FadeIn();
    SetObject(false);
  });
}

// Replaces the base start: initOnOff is not applied, and sprites on inactive objects are gathered
// too.
void ActiveByZoomObj::OnStart() {
  if (isFaded) _spriteRenderers = Object().FindAllBelow<SpriteRenderer>(Inactive::Include);
  InitializeWithMap().OwnedBy(this);
}

Task<> ActiveByZoomObj::InitializeWithMap() {
  co_await Until(MapController::IsInitialized);
  Initialize();
}

void ActiveByZoomObj::Initialize() {
  // The zoom value serves only as a signal; the conditions read the screen size themselves.
  CameraController::Instance->ZoomValue.Subscribe(this, &ActiveByZoomObj::OnZoomChanged);
}

void ActiveByZoomObj::OnZoomChanged() {
  const bool holds = AllHold(ZoomDatas), on = holds == onOff;
  // One-way objects ignore a condition that fails. With onOff set, a repeated answer is dropped so
  // that a moving zoom does not restart the fade. If "smaller than 5" must hold, both ways, sizes
  // 6, 4 and 3 give off, fade in and nothing. The empty currentOnOff equals neither answer, so the
  // first one passes.
  if ((!holds && !bothSide) || (onOff && currentOnOff == on)) return;
  currentOnOff = on;
  if (on) return FadeIn();
  SetObject(false);
}

// What an order has not brought yet must not come with the zoom.
bool ActiveByZoomWithQuestObj::Fades(const SpriteRenderer& sprite) const {
  const auto placed = sprite.Object().Find<PlaceableChildFacade>();
  return !placed || placed->CheckOnOff();
}

// --- By a dialogue

void ActiveByDialogueObj::Initialize() {
  // One switch for the line, and one more for going back.
  switchesLeft_ = bothSide ? 2 : 1;
  Receive<DialoguePassed>().Subscribe(this, &ActiveByDialogueObj::Hear);
}

void ActiveByDialogueObj::Hear(const DialoguePassed& passed) {
  // With onOff and bothSide set, the line matches and switches on, leaving one switch. The next
  // step does not match but finds the object on, so it switches off, leaving none. With a delay,
  // going back is possible only once the object has really switched.
  const bool matches = line.Is(passed), goesBack = bothSide && Object().IsSwitchedOn() == onOff;
  if (switchesLeft_ == 0 || !(matches || goesBack)) return;
  --switchesLeft_;
  const bool on = matches == onOff;
  if (line.delaySec == 0) return SetAtOnce(on);
  if (timer) timer->Cut();
  timer = InSeconds(line.delaySec, this, [this, on] { SetAtOnce(on); });
}

}  // namespace Vestra
