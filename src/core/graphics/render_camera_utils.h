#pragma once

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace platform {
class Camera;
class Text;
class Texture;
}  // namespace platform

namespace Ostrel {

enum class Direction;

// The sign of a city, as it stands on the map.
class RenderText final : public platform::Component {
 public:
  static void Describe(platform::Description<RenderText>);
  platform::Ref<platform::Text> Population, CityName;
};

// Makes a picture of the sign, in one of its two directions, and keeps it in a file.
class RenderCameraUtils final : public platform::Component {
 public:
  static void Describe(platform::Description<RenderCameraUtils>);

  // Told when the file has been written. One that is there already stays, and tells nobody, unless it is to
  // be made anew. The text is kept under the key in the preferences.
  void RedrawTexture(std::string fileName, bool rerender, std::string text, std::string pText, Direction dir,
                     std::string key, Vestra::Callback<> callback);

  void DirectionSet(Direction dir);

 private:
  void OnWake() override;
  platform::Task<> WaitFrameForRender(std::string fileName, std::string text, std::string pText,
                                      Direction dir, std::string key, Vestra::Callback<> callback);

  platform::Ref<platform::Camera> Cam2Rener;
  platform::Ref<RenderText> Field_sw, Field_se;
};

}  // namespace Ostrel
