/*
 * Decides which parts of the top bar are visible and plays the change from one set to the next.
 * Push and Pop keep a set per key and pass one to SetView, which switches the places at once and
 * leaves the parts to Apply in the next frame. There, copies fade out where parts stood while the
 * parts themselves go or come in again.
 */
#include "ui/screens/top_hud_controller.h"

#include <array>

#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TopHudController) {
  BASE(Component);
  FIELDS(_topUIView, _topUIView_Sub, _topUIPos, _topRectTransform);
}

namespace {
constexpr std::array parts = {TopUIType::Level, TopUIType::Energy, TopUIType::Coin, TopUIType::Jewel,
                              TopUIType::Shop};
constexpr float heightOfBar = -97.5f;  // its middle, below the edge of the screen
}  // namespace

void TopHudController::OnInjected() {
  if (!Object().Find<RectTransform>()) return;
  Instance = *this;
  if (_topRectTransform) {
    _topRectTransform->SetAnchoredPosition({_topRectTransform->AnchoredPosition().x, heightOfBar});
  }
  _screenController->ScreenState().Subscribe(this, [this](ScreenState screen) {
    const bool isOnBoard = screen == ScreenState::MissionGame;
    // It fades on behind the curtain, and would come to light over the town's own bar.
    if (const auto group = Object().Find<CanvasGroup>()) group->SetAlpha(isOnBoard ? 1 : 0);
    SetView(isOnBoard ? TopUIType::All : TopUIType::Empty, false);
  });
}

void TopHudController::Push(const std::string& key, TopUIType type) {
  uiStack[key] = type;
  SetView(type, true);
}

void TopHudController::Pop(const std::string& key) {
  const bool wasThere = uiStack.erase(key) > 0;
  const auto windows = Ostrel::WindowManager::Instance;
  // An open window outranks the stack: the bar stays empty even if other keys remain.
  if (windows && windows->IsAnyWindowOpen()) return SetView(TopUIType::Empty, true);
  if (uiStack.empty()) return SetView(TopUIType::All, true);
  if (wasThere) SetView(std::prev(uiStack.end())->second, false);
}

// Hide and Show use one key, so several Hide calls are undone by a single Show; the duration is
// ignored.
void TopHudController::Hide(float) { Push("TopUI", TopUIType::Empty); }
void TopHudController::Show(float) { Pop("TopUI"); }

void TopHudController::SetView(TopUIType type, bool hasDelay) {
  if (_screenController->ScreenState().Get() == ScreenState::Lobby) type = TopUIType::Empty;
  // A change still waiting for its frame is dropped, so the last of several calls is the one
  // applied.
  if (frameObserve) frameObserve->Cut();
  for (const TopUIType part : parts) {
    _topUIView_Sub.at(part)->OnOff(false);
    _topUIPos.at(part)->OnOff(Has(type, part));
  }
  frameObserve = InNextFrame(this, [this, type, hasDelay] { Apply(type, hasDelay); });
}

void TopHudController::Apply(TopUIType type, bool hasDelay) {
  const bool showsAny = type != TopUIType::Empty;
  for (const TopUIType part : parts) {
    // The copies look at currentUIType, which must hold the previous set until they have started.
    // Going from All (62) to Coin and Shop (8 + 32 = 40), five copies fade, Level, Energy and
    // Jewel vanish at once, and Coin and Shop come in anew.
    if (showsAny) FadeGhost(part).OwnedBy(this);
  }
  for (const TopUIType part : parts) {
    const bool stays = Has(type, part);
    _topUIView.at(part)->ShowY(stays, showsAny, hasDelay && stays);
  }
  currentUIType = type;
}

Task<> TopHudController::FadeGhost(TopUIType part) {
  const Ref<TopHudView> ghost = _topUIView_Sub.at(part);
  if (!Has(currentUIType, part) || !ghost) co_return;
  ghost->OnOff(true);
  ghost->ShowY(false, false, false);
  co_await Seconds(HideDuration * 1.5f);
  if (ghost) ghost->OnOff(false);
}

}  // namespace Vestra
