#include "lobby/map/marks/marks.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/marks/quest_arrow_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/board_messages.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/presses.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "ui/popups/interactable_controller.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MapArrow) {
  BASE(InteractionObj);
  FIELDS(Obj_Star, Obj_RedDot, animator);
  OPERATIONS(OnDespawn);
}
DESCRIBE(QuestArrow) {
  BASE(MapArrow);
  FIELDS(Obj_DefaultStar, Obj_LevelStar, addedLocalPosY);
}
DESCRIBE(EventEntranceArrow) { BASE(MapArrow); }
DESCRIBE(SpeechBubbleMark) {
  BASE(Component);
  FIELDS(Text_Speech);
}

// --- Both arrows

void MapArrow::SetRedDot(bool on) {
  Obj_Star->SetActive(!on);
  Obj_RedDot->SetActive(on);
}

void MapArrow::StartOpened() {
  animator->SetTrigger("Show");
  SetRedDot(false);
}

void MapArrow::StartDespawn() {
  animator->SetTrigger("Hide");
  Init_OnDespawn();
}

void MapArrow::Init_OnDespawn() {
  if (_disposable) _disposable->Cut();
  onClicked = {};
}

void MapArrow::OnDespawn() { SceneGame::Instance()->gamePools->Despawn(Object()); }

bool MapArrow::CheckCantClick() const {
  return !InteractableController::Instance->IsInteractableUI() || !onClick;
}

bool MapArrow::CheckCantClickFunc() const {
  return !InteractableController::Instance->IsInteractableUI() ||
         !ColliderTouchController::IsPointerOnGarden() || !UIViewController::Instance->IsEmpty() ||
         UIViewController::CheckView(ChangeObjectController::ViewName);
}

void MapArrow::OnClicked() {
  PlayClick();
  onClicked();
  onClick = false;
}

// --- That of an order

void QuestArrow::Init(const Stream<bool>& observableNotice, int Id, Callback<> onClick) {
  if (std::exchange(_needToDespawn, false)) StartOpened();  // it was about to go
  QuestId = Id;
  onClicked = std::move(onClick);
  _disposable = observableNotice.Subscribe(this, &QuestArrow::SetRedDot);
  Publish(QuestArrowSpawned());
  Object().SetLocalPosition(Object().LocalPosition() + Vector3(0, addedLocalPosY, 0));
}

void QuestArrow::SetRedDot(bool on) {
  order = on ? 1 : 0;
  IsComplete = on;
  MapArrow::SetRedDot(on);
}

void QuestArrow::SetLevelLock(bool on) const {
  Obj_DefaultStar->SetActive(!on);
  Obj_LevelStar->SetActive(on);
}

void QuestArrow::StartOpened() {
  MapArrow::StartOpened();
  _needToDespawn = false;
}

void QuestArrow::StartDespawn() {
  MapArrow::StartDespawn();
  _needToDespawn = true;
  if (!Object().IsActive()) OnDespawn();  // its order was handed in on a board
}

void QuestArrow::OnDespawn() {
  _needToDespawn = false;
  MapArrow::OnDespawn();
  SceneGame::Instance()->questMarkManager->RemoveQuestArrow(key);
}

// Its "Hide" will never end.
void QuestArrow::OnDisable() {
  MapArrow::OnDisable();
  InNextFrame(this, [this] {
    if (_needToDespawn) OnDespawn();
  });
}

// --- That of an event

void EventEntranceArrow::Init(std::string eventKey, Callback<> onClick) {
  SetKey(std::move(eventKey));
  onClicked = {this, [this, onClick] {
                 Enter();
                 onClick();
               }};
  _disposable = TheSave().EventDataLocal->EndTime.Subscribe(
      this, [this](DateTime endTime) { StartTimer(endTime - AppUtils::GetGameTime()); });
}

void EventEntranceArrow::Enter() const {
  if (TheSave().EventDataLocal->IsProgress())
    return ButtonMoveToMissionGame::OnClicked(LocalEventController::GetBoardIdent(key));
  if (!TheSave().EventDataLocal->EventKey.Get().empty()) LocalEventController::Instance->ShowEventEndPopup();
}

void EventEntranceArrow::StartTimer(TimeSpan span) {
  if (end_) end_->Cut();
  end_ = InSeconds(static_cast<float>(span.TotalSeconds()), this, [this] { ShowState(); });
}

void EventEntranceArrow::ShowState() { SetRedDot(!TheSave().EventDataLocal->IsProgress()); }

void EventEntranceArrow::StartOpened() {
  MapArrow::StartOpened();
  ShowState();
}

void EventEntranceArrow::OnDespawn() {
  MapArrow::OnDespawn();
  SceneGame::Instance()->questMarkManager->RemoveEventEntranceArrow(key);
}

// --- A few words

void SpeechBubbleMark::SetText(std::string text, float leftTime, Callback<> onComplete) {
  _textWriter->StartWriter(*Text_Speech, std::move(text), TheDialogues().TextSpeed,
                           {this, [this, leftTime, onComplete] { LeaveIn(leftTime, onComplete); }});
}

void SpeechBubbleMark::SetText_Force(std::string text, float leftTime, Callback<> onComplete) {
  _textWriter->Init();
  Text_Speech->SetText(std::move(text));
  LeaveIn(leftTime, std::move(onComplete));
}

void SpeechBubbleMark::LeaveIn(float seconds, Callback<> onComplete) {
  InSeconds(seconds, this, [this, onComplete] {
    SceneGame::Instance()->gamePools->Despawn(Object());
    onComplete();
  });
}

}  // namespace Vestra
