/*
 * Describes the cell and the window by name, which lets a screen be written from their fields and
 * lets its buttons call the three operations.
 */
#include "platform/ui/screens/sample_screen.h"

#include "platform/object/described.h"

namespace platform {

DESCRIBE(HelperCell) {
  BASE(ListCell);
  FIELDS(Img_Photo, Text_Name, Text_Help, Btn_Thank);
}
DESCRIBE(FlowerOrderWindow) {
  BASE(Component);
  FIELDS(Img_Photo, Img_Plant, Img_GardenBench, Text_Title, Text_Description, Text_Reward, Text_Level,
         Text_TimeLeft, Text_Tickets, _progress, _remindMe, Helpers, helper);
  OPERATIONS(Skip, Deliver, OnClose);
}

}  // namespace platform
