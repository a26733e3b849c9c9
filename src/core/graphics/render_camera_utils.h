#pragma once

#include "platform/loop/task.h"
#include "platform/object/component.h"
#include "platform/object/enum.h"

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
  template <class Owner, class F>
  void RedrawTexture(std::string fileName, bool rerender, std::string text, std::string pText, Direction dir,
                     std::string key, Owner&& owner, F callback) {
    if (!rerender && IsThere(fileName)) return DirectionSet(dir);
    const platform::Ptr<Written> written = platform::New<Written>();
    written->event.Add(owner, std::move(callback));
    WaitFrameForRender(std::move(fileName), std::move(text), std::move(pText), dir, std::move(key), written)
        .OwnedBy(this);
  }

  void DirectionSet(Direction dir);

 private:
  struct Written final : platform::Counted {
    platform::Event<> event;
  };

  void OnWake() override;
  static bool IsThere(const std::string& fileName);
  platform::Task<> WaitFrameForRender(std::string fileName, std::string text, std::string pText,
                                      Direction dir, std::string key, platform::Ptr<Written> written);

  platform::Ref<platform::Camera> Cam2Rener;
  platform::Ref<RenderText> Field_sw, Field_se;
};

}  // namespace Ostrel
