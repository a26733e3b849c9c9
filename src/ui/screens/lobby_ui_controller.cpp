#include "ui/screens/lobby_ui_controller.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "ui/game_messages.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyUIController) {
  BASE(Component);
  FIELDS(_verticalLayoutGroup, _verticalLayoutGroupLeft);
}

namespace {
constexpr float ColumnsHideDuration = 0.3f;
}

void LobbyUIController::OnInjected() {
  Instance = *this;
  for (const auto& column : {_verticalLayoutGroup, _verticalLayoutGroupLeft}) {
    if (column) column->SetEnabled(true);
  }
  _lobbyButtons = Object().FindAllBelow<LobbyHUDButton>(Inactive::Include);
  _canvasGroup = Object().Find<CanvasGroup>();
  Show(LobbyBtnType::Default, 0);
}

// Beyond the edge of the screen on its own side.
void LobbyUIController::Slide(LobbyHUDButton& button, float duration) const {
  const float away = RectTransform::In(Object())->Width() / 2 + button.Width();
  const float x = button.HideType() == LobbyHideType::Right ? away : -away;
  button.Hide({x, button.InitPos().y}, duration);
}

void LobbyUIController::Show(LobbyBtnType btnType, float duration) {
  isPutAside_ = false;
  for (const Ref<LobbyHUDButton>& button : std::vector(_lobbyButtons)) {
    if (!button) continue;
    if (button->GetLobbyBtnType() == btnType) {
      button->Show(duration);
    } else {
      Slide(*button, duration);
    }
  }
  _currentBtnType = btnType;
}

void LobbyUIController::Hide(float duration) {
  isPutAside_ = true;
  SlideAllAway(duration);
}

void LobbyUIController::GiveBack() {
  isPutAside_ = false;
  if (uiStack.empty()) Show(LobbyBtnType::Default, 0);
}

void LobbyUIController::SlideAllAway(float duration) {
  for (const Ref<LobbyHUDButton>& button : std::vector(_lobbyButtons)) {
    if (button) Slide(*button, duration);
  }
  _currentBtnType = LobbyBtnType::Default;
}

void LobbyUIController::ShowCanvas(bool show) {
  _canvasGroup->SetAlpha(show ? 1 : 0);
  _canvasGroup->SetBlocksTouches(show);
  _canvasGroup->SetInteractable(show);
}

void LobbyUIController::Push(const std::string& key, LobbyBtnType btnType) {
  if (timer) timer->Cut();
  if (btnType == LobbyBtnType::SelectShow) {
    if (_currentBtnType != LobbyBtnType::SelectShow) Show(LobbyBtnType::SelectShow, 0);
  } else if (uiStack.empty()) {
    SlideAllAway(ColumnsHideDuration);
  }
  uiStack[key] = btnType;
  Tell();
}

void LobbyUIController::Pop(const std::string& key) {
  if (timer) timer->Cut();
  uiStack.erase(key);
  if (uiStack.empty()) {
    timer = InSeconds(TopHudController::ShowDelay, this, [this] {
      if (!isPutAside_) Show(LobbyBtnType::Default, 0);
    });
  } else if (_currentBtnType == LobbyBtnType::SelectShow &&
             std::prev(uiStack.end())->second != LobbyBtnType::SelectShow) {
    SlideAllAway(ColumnsHideDuration);
  }
  Tell();
}

void LobbyUIController::Test_Pop() {
  if (!uiStack.empty()) Pop(std::string(std::prev(uiStack.end())->first));
}

void LobbyUIController::Tell() const { Publish(LobbyUIChangedMsg{GetCount()}); }

Task<> LobbyUIController::WaitUntilShow() {
  const auto tied = co_await EndWith(Ptr<Counted>(*this));
  if (uiStack.empty()) co_return;
  co_await NextOf(Receive<LobbyUIChangedMsg>().Filter([this](const auto&) { return uiStack.empty(); }));
}

void LobbyUIController::AddLobbyHUDButton(const Ref<LobbyHUDButton>& button) {
  if (!button) return;
  if (std::ranges::find(_lobbyButtons, button) == _lobbyButtons.end()) _lobbyButtons.push_back(button);
  if (IsAway()) Slide(*button, 0);
}

void LobbyUIController::RemoveLobbyHUDButton(const Ref<LobbyHUDButton>& button) {
  std::erase(_lobbyButtons, button);
}

void LobbyUIController::UpdateMissionGameBtnPos() { FindPlacesAnew().OwnedBy(this); }

Task<> LobbyUIController::FindPlacesAnew() {
  if (_verticalLayoutGroup) MarkLayout(_verticalLayoutGroup->Object());
  RebuildLayout();
  co_await NextFrame();
  for (const Ref<LobbyHUDButton>& button : std::vector(_lobbyButtons)) {
    if (!button) continue;
    const auto type = button->GetLobbyBtnTutorialType();
    if (type == LobbyBtnTutorialType::EventBtn || type == LobbyBtnTutorialType::MissionGameBtn) {
      button->UpdateInitPos();
    }
  }
}

}  // namespace Vestra
