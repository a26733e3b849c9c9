#pragma once

#include "core/results/singletons.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

class PingCanvas;
class WindowManager;

// The root of all that the city shows above its map.
class UIController final : public Vestra::SingletonBehaviour<UIController> {
 public:
  static void Describe(platform::Description<UIController>);

  void Init();

  platform::SceneObject& UI() const { return ui->Object(); }  // of windows, hints and panels
  platform::SceneObject& LoadingScreen() const { return loadingScreen->Object(); }
  platform::SceneObject& BundleLoadLayer() const { return bundleLoadLayer->Object(); }
  platform::Ref<Ostrel::PingCanvas> PingCanvas;
  platform::Ref<Ostrel::WindowManager> WindowManager;
  platform::Ref<platform::Canvas> Canvas;

  platform::Vector2 Size() const { return size_; }    // of the canvas,
  platform::Vector2 Scale() const { return scale_; }  // as they were at the start

  // Nothing opens any more then.
  static bool IsApplicationQuitting();

 private:
  platform::Ref<platform::RectTransform> ui, loadingScreen, bundleLoadLayer;
  platform::Vector2 size_, scale_;
};

}  // namespace Ostrel
