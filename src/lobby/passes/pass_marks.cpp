/*
 * Shows and hides the parts of two small pass marks. In the step mark both SetData calls end in
 * Show, which compares a step from the pass track or the caller with the one reached in the save;
 * the VIP mark turns a single flag into one of two objects.
 */
#include "lobby/passes/pass_marks.h"

#include "lobby/events/lobby_event_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyEventPassLevelIconVIew) {
  BASE(Component);
  FIELDS(_goCurrentStep, _goAfterUnlock, _goLock, _goZeros, _textSteps);
}
DESCRIBE(LobbyEventPassIsVipView) {
  BASE(Component);
  FIELDS(_goOnVip, _goOffVip);
}

void LobbyEventPassLevelIconVIew::SetData(const std::string& dataKey) const {
  // Without a track for this key the mark keeps whatever it showed before.
  if (const auto track = LobbyEventController::Instance->GetPassTrack(dataKey))
    SetData(dataKey, track->reachedStep);
}

void LobbyEventPassLevelIconVIew::SetData(const std::string& dataKey, int step) const {
  Show(step, TheSave().LobbyEventLocal->TryAddLobbyEventData(dataKey)->GetRewardPassStep(),
       LobbyEventController::GetMaxStep(dataKey));
}

void LobbyEventPassLevelIconVIew::Show(int step, int reachedStep, int maxStep) const {
  // For step 3 with 3 reached, both the current and the unlocked object show; for step 4 the lock
  // replaces them.
  ShowIf(_goCurrentStep, step == reachedStep);
  ShowIf(_goAfterUnlock, step <= reachedStep);
  ShowIf(_goLock, step > reachedStep);
  ShowIf(_goZeros, step == 0);
  ShowIf(_textSteps, step > 0);
  // With a maxStep of 5, step 5 keeps its number and step 6 reads MAX. Step 0 is written too, but
  // its labels are hidden.
  for (const TextRef& text : _textSteps) text->SetText(step > maxStep ? "MAX" : std::to_string(step));
}

void LobbyEventPassIsVipView::SetAllBelow(const SceneObject& root, bool isVip) {
  // Inactive marks are included, so one that is switched on later already has the right state.
  for (const auto& mark : root.FindAllBelow<LobbyEventPassIsVipView>(Inactive::Include)) mark->Show(isVip);
}

void LobbyEventPassIsVipView::SetData(const std::string& dataKey) const {
  Show(LobbyEventController::Instance->IsVip(dataKey));
}

void LobbyEventPassIsVipView::Show(bool isVip) const {
  ShowIf(_goOnVip, isVip);
  ShowIf(_goOffVip, !isVip);
}

}  // namespace Vestra
