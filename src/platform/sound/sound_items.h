#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/enum.h"
#include "platform/scenes/component.h"
#include "platform/sound/voice.h"

namespace platform {

struct SoundItem {
  static void Describe(Description<SoundItem>);

  std::vector<std::string> clips;  // one of them at a time; without any, the clip of the item's own name
  float gain = 1;
  bool loop = false;
  std::string group;
};

// Sounds by their text id, which counts letter by letter. One object carries it from the start of the game
// on.
class SoundItems final : public Component {
 public:
  static void Describe(Description<SoundItems>);
  static Ref<SoundItems> Instance();  // empty until it has been made

  // Also an id that stands in no list, when there is a clip of that name.
  bool Has(std::string_view id) const;
  void Prepare(std::string_view id) const;  // it will sound soon, and shall not hold up the frame
  void Play(std::string_view id);           // once more over what already sounds; an unknown id is silent
  bool IsPlaying(std::string_view id) const;
  void Stop(std::string_view id);  // all soundings of it

 private:
  struct Playing {
    std::string id;
    Ptr<Voice> voice;
  };

  void OnWake() override;
  void OnDestroy() override;

  std::map<std::string, SoundItem, std::less<>> items;  // those of content/sound_items.json stand before them
  std::vector<Playing> playing_;
};

}  // namespace platform
