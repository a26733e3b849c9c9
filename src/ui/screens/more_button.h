#pragma once

#include <vector>

#include "platform/ui/layout/rect_transform.h"

namespace platform {
class Text;
}

namespace Vestra {

// Keeps columns of buttons from covering the map: only the first few of each show, and beside the town as
// many as have room. A tap brings the others, until something covers the map or another column is opened.
// While somebody points at one of them, its column shows by itself. The disc stands behind the first few and
// stays there: a second tap meets it again.
class MoreButton final : public platform::Component {
 public:
  static void Describe(platform::Description<MoreButton>);

  void Toggle();
  static bool CloseOpen();  // for the back key; false: none was open
  bool Hides(const platform::SceneObject& button) const;

 private:
  void OnWake() override;
  void OnLateUpdate() override;
  bool IsPointedAt(const platform::RectTransform& column) const;
  bool IsDiscInColumn() const { return most > 0; }
  float RoomFor(std::size_t index) const;
  int MostBesideTown() const;
  void LayOut(std::size_t index, std::vector<platform::Ref<platform::RectTransform>> shown, bool isCut,
              bool isAlone);
  void StandBehind(const platform::SceneObject& last);
  void KeepFirst();
  void Tell(int hidden, bool isOpen, bool callsForPlayer);

  std::vector<platform::Ref<platform::RectTransform>> columns;  // each cuts off what stands out of it
  std::vector<platform::Ref<platform::RectTransform>> below;    // groups whose buttons end the only column
  platform::Ref<platform::SceneObject> first;  // stays the first, whoever joins it; may be missing
  int most = 0;                                // of it on a phone; none: the disc alone
  platform::Ref<platform::SceneObject> disc, mark, label, cross;
  platform::Ref<platform::Text> count;

  static inline platform::Ref<MoreButton> open_;
  std::vector<platform::Rect> places_;  // of the columns when they are open; x and y are their anchored place
  // Where the first ones fill the room beside the town, the last ones take their place.
  bool isTurned_ = false, wasTurned_ = false;
};

}  // namespace Vestra
