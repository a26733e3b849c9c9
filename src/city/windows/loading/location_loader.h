/*
 * Declares the loading screen for journeys, which adds a destination and a city's owner to the
 * common one. Init has to run before SetLocation, which may replace the destination text that Init
 * writes.
 */
#pragma once

#include "city/windows/loading/loader_behaviour.h"

namespace platform {
class Image;
}

namespace Ostrel {

class AvatarBehaviour;
class LoadableSprite;

// The screen of a journey: where it goes, and whose city that is.
class LocationLoader final : public LoaderBehaviour {
 public:
  static void Describe(platform::Description<LocationLoader>);

  void Init(LoaderType type) override;
  void SetLocation(const std::string& locationId);
  void OnHomeClick();

 private:
  // Shared by both directions of travel; an empty name hides its field.
  void ShowOwner(platform::Ptr<LoadableSprite> face, const std::string& name, const std::string& city,
                 int level);

  platform::Ref<platform::Text> destinationField, playerNameField, cityNameField, levelField;
  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::SceneObject> homeButton;
  platform::Ref<platform::Image> image;
};

}  // namespace Ostrel
