#pragma once

#include "core/results/singletons.h"
#include "platform/loop/task.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

class DefHud;
class HudBase;
class PingCanvas;
class RenderCameraUtils;
class UIScreenShotMaker;
class WindowManager;

// The root of all that the city shows above its map.
class UIController final : public Vestra::SingletonBehaviour<UIController> {
 public:
  static void Describe(platform::Description<UIController>);

  void Init();

  platform::SceneObject& UI() const { return ui->Object(); }  // of the HUD, windows, hints and panels
  platform::SceneObject& ActionTooltips() const { return actionTooltips->Object(); }  // below all those
  platform::SceneObject& LoadingScreen() const { return loadingScreen->Object(); }
  platform::SceneObject& UIERROR() const { return errors->Object(); }  // above the windows
  platform::SceneObject& BundleLoadLayer() const { return bundleLoadLayer->Object(); }
  static platform::SceneObject& FrontUI();  // this one's UI, or that of the merge game while a board is shown
  platform::Ref<Ostrel::PingCanvas> PingCanvas;
  platform::Ref<Ostrel::WindowManager> WindowManager;
  platform::Ref<Ostrel::UIScreenShotMaker> UIScreenShotMaker;
  platform::Ref<Ostrel::RenderCameraUtils> RenderCameraUtils;
  platform::Ref<platform::Canvas> Canvas;
  platform::Ref<platform::CanvasGroup> CanvasGroup;

  // --- The HUD
  platform::Task<> LoadHud(std::string location,
                           bool isFriend);             // the old one stays until the new one stands
  platform::Ref<HudBase> Hud() const { return hud_; }  // empty before the first location
  DefHud& ProfileHud() const;                          // raises anywhere but in the player's own city
  bool IsFriend() const { return isFriend_; }
  platform::Event<HudBase&> OnHudLoad;

  // --- The canvas, as it is now
  platform::Vector2 Size() const { return Canvas->Size(); }
  platform::Vector2 Scale() const { return Canvas->Object().Scale().XY(); }
  platform::Vector3 MakeTransformFromMousePosition(platform::Vector2 v) const;  // a position for its objects
  platform::Vector3 MakeRectTransformFromMousePosition(
      platform::Vector2 v) const;  // in its own units, from its middle

  // Or the city has gone. Nothing opens any more then.
  static bool IsApplicationQuitting();

 private:
  void SetHud(HudBase& hud);

  platform::Ref<platform::RectTransform> ui, actionTooltips, loadingScreen, bundleLoadLayer, errors;
  platform::Ref<HudBase> hud_;
  bool isFriend_ = false;
};

}  // namespace Ostrel
