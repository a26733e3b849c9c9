/*
 * Lets the player hold a map object to choose how its parts look, and ends a look when its time is
 * over. A press hands the object to ChangeObjectController, while saved choices and previews enter
 * through ShowChoice, which puts the look on and starts its countdown. TryChange by index is the
 * step they share: it switches every look off before it puts one on. currentIndex is the state
 * that the changing, finishing and celebrating steps have in common. OnWake has to run before
 * looks are changed, because it creates the facades through which the sprites are set.
 */
#include "lobby/map/changeables/changeable_press_interaction_obj.h"

#include "core/resources/atlas_config.h"
#include "core/time/time_util.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/full_dialogue_view.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/changeables/flower_garden_objects.h"
#include "lobby/map/map_controller.h"
#include "merge/presses.h"
#include "merge/quests/custom_quest_controller.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "scene/game_time.h"
#include "scene/pools/ui_pools_manager.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChangeablePressInteractionObj) {
  BASE(PressInteractionObj);
  FIELDS(mapArea, index, dataType, Go_CanChangeables, changeableChildDatas);
}
DESCRIBE(ChangeablePressCollider) {
  BASE(PressInteractionObj);
  FIELDS(_changeablePressInteractionObj);
}

namespace {

bool HasLook(const ChangeableChildData& child, int look) {
  // A look of -1 stands for the template and is refused here, so callers need no check of their
  // own.
  return look >= 0 && look < std::ssize(child.imageDatas);
}

// None for a look that stays.
std::optional<DateTime> EndOf(const Ref<GDEChangeableObjectData>& row, const ChangeableObjData& choice) {
  const int look = choice.ImageIndex;
  // A duration of 0 means that the look stays, and so does an index outside the list of durations.
  if (!row || look < 0 || look >= std::ssize(row->ItemDurations) || row->ItemDurations[look] == 0) return {};
  // A look saved at 10:00 with a duration of 24 ends at 10:00 the next day. The time counts from
  // the saving, not from when the object was loaded.
  return choice.SaveTime + TimeSpan::Hours(row->ItemDurations[look]);
}

Ref<GDEChangeableObjectData> KindOf(const ChangeableObjData& choice) {
  return GDEDataManager::Get<GDEChangeableObjectData>(choice.DataKey);
}

}  // namespace

// When it wakes, not when it starts: one that an order has not uncovered yet gets its saved look all the
// same.
void ChangeablePressInteractionObj::OnWake() {
  pressDuration = ChangeablePressDuration;
  SwitchAllOff(true);
  // Each part gets a facade, even one without a renderer, so that facade i always belongs to
  // changeableChildDatas[i]. The loops below rely on this.
  for (const ChangeableChildData& child : changeableChildDatas)
    _changeableChildFacades.emplace_back(child.spriteRenderer);
}

// Area and index together identify the object: the saved choice, the tutorial check, the quest and
// the published message all use this pair.
void ChangeablePressInteractionObj::Init_Template(std::string _mapArea, int _index) {
  mapArea = std::move(_mapArea);
  index = _index;
}

// --- Looks

bool ChangeablePressInteractionObj::HasImageIdx(int _index) const {
  // Only the first part is asked. Parts with fewer looks than the first are caught later by
  // ImageOf.
  return !changeableChildDatas.empty() && HasLook(changeableChildDatas.front(), _index);
}

ChangeableChildImageData* ChangeablePressInteractionObj::ImageOf(std::size_t child, int look) {
  if (child >= changeableChildDatas.size()) {
    AppUtils::Error(Format("ChangeablePressInteractionObj ChildDatas TryChange Failed {} <= {}",
                           changeableChildDatas.size(), child));
    return nullptr;
  }
  ChangeableChildData& part = changeableChildDatas[child];
  if (HasLook(part, look)) return &part.imageDatas[look];
  AppUtils::Error(Format("ChangeablePressInteractionObj ChildImageDatas TryChange Failed {} <= {}",
                         part.imageDatas.size(), look));
  return nullptr;
}

// With fromInit false, the usual parts that return when a look goes off bounce and raise dust.
void ChangeablePressInteractionObj::SwitchAllOff(bool fromInit) {
  for (ChangeableChildData& child : changeableChildDatas) {
    for (ChangeableChildImageData& look : child.imageDatas)
      look.ObjectOnOff(child, false, {.fromInit = fromInit});
  }
}

void ChangeablePressInteractionObj::TryChange(int _index, bool fromInit, ChangeableType forceChangeableType,
                                              bool showEffect, std::string forceKey) {
  currentIndex = _index;
  // Everything goes off before the new look goes on, since an object shared by two looks would
  // otherwise be hidden again. It happens without effects even when fromInit is false, so that
  // only the new look bounces.
  SwitchAllOff(true);
  SetCanChangeables(false);
  const LookSwitch how{fromInit, forceChangeableType, std::move(forceKey)};
  for (std::size_t i = 0; i < _changeableChildFacades.size(); ++i) {
    ChangeableChildImageData* const look = ImageOf(i, _index);
    if (!look) return;
    // The animated way lets objects come and go by their own effects; the other switches them at
    // once. The sprite itself changes at once in both.
    if (showEffect) {
      look->ObjectOnOffAsync(changeableChildDatas[i], true, how, false);
    } else {
      look->ObjectOnOff(changeableChildDatas[i], true, how);
    }
    _changeableChildFacades[i].Change(look->image, look->localPos);
  }
}

void ChangeablePressInteractionObj::TryChange(const ChangeableObjData& data, bool showEffect) {
  ShowChoice(data, showEffect, false);
}

void ChangeablePressInteractionObj::TryPreview(const ChangeableObjData& data, bool showEffect) {
  ShowChoice(data, showEffect, true);
}

void ChangeablePressInteractionObj::ShowChoice(const ChangeableObjData& data, bool showEffect,
                                               bool isPreview) {
  // A choice without a key hides the sprites of the parts, and nothing more is done for it.
  SetAppear(!data.DataKey.empty());
  if (data.DataKey.empty()) return;
  // A saved index is checked first, so one that no longer exists leaves the present look alone. A
  // preview goes ahead unchecked and passes its key on as forceKey.
  if (isPreview || HasImageIdx(data.ImageIndex))
    TryChange(data.ImageIndex, true, ChangeableType::Flowers_0, showEffect, isPreview ? data.DataKey : "");
  SetCanChangeables(false);
  StartTimer(KindOf(data), data);
}

void ChangeablePressInteractionObj::Rollback(bool fromInit) {
  currentIndex = -1;
  SwitchAllOff(fromInit);
  for (const ChangeableChildFacade& facade : _changeableChildFacades) facade.Rollback();
  // The sprite is read after the facades have rolled back, so this asks whether the template
  // itself is empty. If it is, the markers show that the place waits for a choice.
  const auto first = _changeableChildFacades.empty() ? nullptr : _changeableChildFacades.front().Renderer();
  SetCanChangeables((first && !first->GetSprite()) || dataType == ChangeableType::BotanicalGarden_Plant_0);
}

void ChangeablePressInteractionObj::TryChangeAfter(int _index, std::string_view spriteKey) {
  // This sets currentIndex to -1, which is also what the message at the end reports: a worn look
  // no longer counts as a chosen one. It may turn the markers on as well, so they are hidden right
  // after it.
  Rollback(true);
  SetCanChangeables(false);
  SetAppear(true);
  for (std::size_t i = 0; i < _changeableChildFacades.size(); ++i) {
    const ChangeableChildImageData* const look = ImageOf(i, _index);
    if (!look) return;
    // The look's own worn sprite goes before the one from the atlas. If neither exists the method
    // ends there, and no message is published.
    const Ptr<Sprite> worn =
        look->spriteAfter ? look->spriteAfter : AtlasConfig::Instance->GetLobbyObject(spriteKey);
    if (!worn)
      return AppUtils::Error(Format("ChangeablePressInteractionObj TryChange Failed {} is null", spriteKey));
    _changeableChildFacades[i].Change(worn, look->localPos);
  }
  Publish(ChangeLobbyObjectMsg{mapArea, index, std::string(NameOf(dataType)), currentIndex});
}

void ChangeablePressInteractionObj::SetAppear(bool onOff) {
  for (const ChangeableChildFacade& facade : _changeableChildFacades) {
    facade.SetOnOff(onOff);
    if (onOff) facade.SetAlpha(1);
  }
}

// Where several looks share the decoration's kind, its place in that kind tells them apart.
int ChangeablePressInteractionObj::GetChangeableIndex(std::string_view lobbyObject,
                                                      ChangeableType& changeableType) const {
  changeableType = ChangeableType::Flowers_0;
  int found = -1, placeInKind = 0;
  for (int look = 0; HasImageIdx(look); ++look) {
    for (const auto& more : changeableChildDatas.front().imageDatas[look].additionalDatas) {
      const auto row = more.GetChangeableObjectData();
      if (!row) continue;
      const auto place = std::ranges::find(row->NeedLobbyObjects, lobbyObject);
      if (place == row->NeedLobbyObjects.end()) continue;
      // A second look with the same decoration means that the look number says nothing. If all
      // four looks need a kind listing a, b, c and d, then c is first met at look 0 with place 2,
      // and look 1 makes the result 2. Had only look 1 matched, the result would be 1.
      if (found != -1) return placeInKind;
      found = look;
      placeInKind = static_cast<int>(place - row->NeedLobbyObjects.begin());
      changeableType = more.changeableType;
      // One match is enough for a look; going on could take the same look for a second one.
      break;
    }
  }
  return found;
}

// --- How long a look lasts

bool ChangeablePressInteractionObj::IsExpired(const Ref<ChangeableObjData>& _changeableObj) {
  // A missing choice or one without an end is never expired. A look counts as expired from the
  // exact moment of its end.
  const auto end = _changeableObj ? EndOf(KindOf(*_changeableObj), *_changeableObj) : std::nullopt;
  return end && *end <= AppUtils::GetGameTime();
}

void ChangeablePressInteractionObj::StopTimer() {
  if (countdown_) countdown_->Cut();
}

void ChangeablePressInteractionObj::StartTimer(const Ref<GDEChangeableObjectData>& _currentData,
                                               const ChangeableObjData& _changeableObj) {
  // There is one countdown per object, so the old one is cut even when the new look stays for
  // good.
  StopTimer();
  const std::optional<DateTime> endTime = EndOf(_currentData, _changeableObj);
  if (!endTime) return;
  const int look = _changeableObj.ImageIndex;
  // A look that ran out before this call wears off at once, without the closing effect that the
  // countdown spawns. The row can be used here because EndOf gives no end without one.
  if (*endTime <= AppUtils::GetGameTime()) return WearOff(*_currentData, look);
  // Each tick compares the end with the game time, and the first one past it ends the look. The
  // row is captured by its reference along with the look, so a later change of currentIndex does
  // not alter what wears off.
  countdown_ = TimeUtil::IntervalRemainTime()
                   .First([endTime](Nothing) { return *endTime < AppUtils::GetGameTime(); })
                   .Subscribe(this, [this, row = _currentData, look] {
                     const std::string endFX = ChangeObjectController::GetAfterFX(*row, look);
                     if (!endFX.empty()) UIPoolsManager::Instance->Spawn(endFX, true, &Object());
                     WearOff(*row, look);
                   });
}

void ChangeablePressInteractionObj::WearOff(const GDEChangeableObjectData& row, int look) {
  // A change still going on for this object is cancelled before the worn sprite goes on.
  if (const auto changes = ChangeObjectController::Instance) changes->CancelChangeOf(*this);
  TryChangeAfter(look, ChangeObjectController::GetAfterImage(row, look));
  const int afterQuest = ChangeObjectController::GetAfterCustomQuest(row, look);
  const Ref<CustomQuestController> quests = CustomQuestController::Instance;
  // The task belongs to the quest controller, not to this object. A quest number of 0 means that
  // none follows.
  if (afterQuest != 0) quests->OpenQuest({afterQuest, mapArea, index}).OwnedBy(quests);
}

// --- While the player chooses

void ChangeablePressInteractionObj::SetCanChangeables(bool onOff) { SwitchAll(Go_CanChangeables, onOff); }

void ChangeablePressInteractionObj::FinishChanged() {
  for (const ChangeableChildFacade& facade : _changeableChildFacades) facade.Flash();
  // For the template, currentIndex is -1, so look 0 is used with false: the parts that this look
  // had hidden, and that are back now, flash instead.
  const int look = std::max(currentIndex, 0);
  for (const ChangeableChildData& child : changeableChildDatas) {
    if (HasLook(child, look)) child.imageDatas[look].ChangeFinished(currentIndex >= 0);
  }
  SetCanChangeables(false);
  if (currentIndex >= 0) Celebrate(currentIndex).OwnedBy(this);
}

// The whole area does, and some looks bring along something of their own for a while.
Task<> ChangeablePressInteractionObj::Celebrate(int look) {
  const Ref<MapController> map = MapController::Instance;
  // The effect of the area is not waited for; it runs beside the look's own.
  if (const auto feast = map ? map->GetChangeableShowAppearEffect(mapArea, index) : nullptr)
    feast->Play().OwnedBy(feast);
  if (!HaveAppearEffect(look)) co_return;
  co_await ShowAppearEffect(look, true);
  // This has to be read before the effect is ended, because ending it puts the look back on and
  // overwrites currentIndex. If look 2 was celebrated and the player has moved on to 0,
  // currentIndex turns to 2 for a moment and the code below returns it to 0.
  const int shown = currentIndex;  // the player may be trying another one by now
  co_await ShowAppearEffect(look, false);
  if (shown == -1) {
    Rollback(true);
  } else if (shown != look) {
    TryChange(shown, true);
  }
}

void ChangeablePressInteractionObj::SetChangeableItemOff() {
  for (const ChangeableChildFacade& facade : _changeableChildFacades) facade.ResetScale();
  SetCanChangeables(true);
}

void ChangeablePressInteractionObj::TryChangeFX(int _index, bool isDefault) {
  for (std::size_t i = 0; i < _changeableChildFacades.size(); ++i) {
    const ChangeableChildData& child = changeableChildDatas.at(i);
    if (isDefault) {
      _changeableChildFacades[i].Bounce({});
    } else if (HasLook(child, _index)) {
      // The sprite now stands at the height of the look, so the bounce must end there and not at
      // the height of the template.
      _changeableChildFacades[i].Bounce(child.imageDatas[_index].localPos.y);
    }
  }
}

void ChangeablePressInteractionObj::TryFlash(int _index) {
  for (std::size_t i = 0; i < _changeableChildFacades.size(); ++i) {
    const ChangeableChildImageData* const look = ImageOf(i, _index);
    if (!look) return;
    look->TryFlash();
  }
}

void ChangeablePressInteractionObj::TryFlashLoop(int _index, bool onOff) {
  // Loops are stopped in all looks first, so that the one the player left does not go on flashing
  // beside the new one.
  for (const ChangeableChildData& child : changeableChildDatas) {
    for (const ChangeableChildImageData& look : child.imageDatas) look.TryFlashLoop(false);
  }
  for (std::size_t i = 0; i < _changeableChildFacades.size(); ++i) {
    const ChangeableChildImageData* const look = ImageOf(i, _index);
    if (!look) return;
    look->TryFlashLoop(onOff);
  }
}

bool ChangeablePressInteractionObj::HaveAppearEffect(int _index) const {
  return std::ranges::any_of(changeableChildDatas, [&](const ChangeableChildData& child) {
    if (!HasLook(child, _index)) return false;
    const auto& effect = child.imageDatas[_index].appearFXData;
    // An effect with two empty lists counts as none, so Celebrate does not wait for it.
    return effect && effect->HaveEffect();
  });
}

Task<> ChangeablePressInteractionObj::ShowAppearEffect(int _index, bool on) {
  float longest = 0;
  for (ChangeableChildData& child : changeableChildDatas) {
    if (!HasLook(child, _index) || !child.imageDatas[_index].appearFXData) continue;
    ChangeableChildAppearFXData& effect = *child.imageDatas[_index].appearFXData;
    if (on) {
      effect.Begin();
      // The parts run side by side, so the wait is the longest of their times: with 5 and 3
      // seconds it is 5. On the way off nothing is added, and the wait is 0.
      longest = std::max(longest, effect.appearTime);
    } else {
      effect.End();
    }
  }
  // Once the effects have given back what they hid, the look is put on again, this time with its
  // bounce.
  if (!on && HasImageIdx(_index)) TryChange(_index, false);
  co_await Seconds(longest);
}

void ChangeablePressInteractionObj::StartFade(ChangeableChildFacade& child, float from, float to,
                                              float duration, Callback<> onComplete) {
  // The older fade is killed before the alpha is set, or it would overwrite the starting value.
  // Without a renderer there is no tween, and onComplete is not called.
  child.colorTweener.Kill();
  child.SetAlpha(from);
  if (const auto sprite = child.Renderer())
    child.colorTweener = FadeTo(*sprite, to, duration).OnCompleted(this, [onComplete] { onComplete(); });
}

void ChangeablePressInteractionObj::DisappearComplete(const ChangeableChildFacade& child) {
  // The rollback restores sprite, place and scale but not the alpha, which a fade may have left at
  // 0; hence the next line.
  child.Rollback();
  child.SetAlpha(1);
}

// --- The finger

bool ChangeablePressInteractionObj::CheckTutorial() const {
  using Dialogues = DialogueController;
  const Ref<FullDialogueView> view = FullDialogueView::Instance;
  return mapArea == Dialogues::ChangeableTutorialMapArea && index == Dialogues::ChangeableTutorialObjIndex &&
         Dialogues::IsProgress() && view &&
         view->CheckCurrentDialogue(Dialogues::ChangeableTutorialGroup, Dialogues::ChangeableTutorialIndex);
}

bool ChangeablePressInteractionObj::InteractableFunc() const {
  // An expired look cannot be held, even if its countdown has not yet replaced it.
  return !IsExpired(TheSave().MapData->GetChangeable(mapArea, index));
}

bool ChangeablePressInteractionObj::IsDialogueProgress() const {
  // The tutorial line that asks for this object does not count as a dialogue in progress; other
  // dialogues do.
  return DialogueController::IsProgress() && !CheckTutorial();
}

bool ChangeablePressInteractionObj::IsCanChange() const {
  const Ref<ChangeObjectController> changes = ChangeObjectController::Instance;
  return changes && changes->GetChangeableCount(dataType) > 0;
}

void ChangeablePressInteractionObj::ChangeFailed() { ShowToast("ChangeObject_NoObject"); }

void ChangeablePressInteractionObj::OnPressed() {
  if (!ChangeObjectController::Instance) return;
  if (!CheckTutorial()) return ChangeObjectController::Instance->TryChange(*this, false);
  ChangeAfterTutorialLine().OwnedBy(this);
}

Task<> ChangeablePressInteractionObj::ChangeAfterTutorialLine() {
  const Ref<FullDialogueView> view = FullDialogueView::Instance;
  // The line is passed first, and the change begins only when the dialogue view has gone. The true
  // at the end marks it as coming from the tutorial.
  view->PassLine();
  co_await Until([&] { return !view->IsShown(); });
  ChangeObjectController::Instance->TryChange(*this, true);
}

void ChangeablePressCollider::OnClicked() {
  // The collider runs its own press timer; only the finished press is handed on to the object.
  PlayClick();
  StartTimerSoon();
}

}  // namespace Vestra
