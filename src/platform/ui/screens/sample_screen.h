/*
 * Declares a sample window and the cell for its list, with references to several kinds of widget.
 * The operations do nothing but count their calls, so it can be seen whether a button reached its
 * method.
 */
#pragma once

#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {

// A screen for which nobody has written a template: Samples/FlowerOrder shows what becomes of its fields.
class HelperCell final : public ListCell {
 public:
  static void Describe(Description<HelperCell>);

  Ref<Image> Img_Photo;
  Ref<Text> Text_Name, Text_Help;
  Ref<Button> Btn_Thank;
};

class FlowerOrderWindow final : public Component {
 public:
  static void Describe(Description<FlowerOrderWindow>);

  void Skip() { ++skipped; }
  void Deliver() { ++delivered; }
  void OnClose() { ++closed; }
  // Raised by Skip, Deliver and OnClose. They are not among the described fields, so a screen
  // written from the description has no widgets for them.
  int skipped = 0, delivered = 0, closed = 0;

  Ref<Image> Img_Photo, Img_Plant, Img_GardenBench;
  Ref<Text> Text_Title, Text_Description, Text_Reward, Text_Level, Text_TimeLeft, Text_Tickets;
  Ref<Slider> _progress;
  Ref<Toggle> _remindMe;
  Ref<RecyclingList> Helpers;
  Ref<HelperCell> helper;
};

}  // namespace platform
