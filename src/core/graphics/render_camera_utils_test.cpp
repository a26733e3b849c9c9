/*
 * Builds a small scene with a camera and two signs, and has the sign drawn three times in a row.
 * The first call finds no file and draws, the second finds it and merely turns the sign, and the
 * third is forced to draw again. The counter raised by the callback tells these cases apart.
 */
#include "core/graphics/render_camera_utils.h"

#include "city/entities/direction.h"
#include "platform/draw/bitmap.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "the sign of a city becomes a picture in a file") {
  Problems problems;
  // The camera starts inactive, as the drawing task switches it on and off itself.
  const Ptr<Template> file = Template::Read(R"({
    "RenderCameraUtils": {"Cam2Rener": "Eye", "Field_sw": "Board/Sw", "Field_se": "Board/Se"},
    "/Eye": {"active": false, "Camera": {"size": 100}},
    "/Board": {
      "RectTransform": {"size": [400, 200]}, "Canvas": {"space": "World"},
      "/Sw": {"RenderText": {"Population": "Board/Sw/People", "CityName": "Board/Sw/Name"},
              "/People": {"RectTransform": {}, "Text": {"size": 60}}, "/Name": {"RectTransform": {}, "Text": {"size": 60}}},
      "/Se": {"RenderText": {"Population": "Board/Se/People", "CityName": "Board/Se/Name"},
              "/People": {"RectTransform": {}, "Text": {"size": 60}}, "/Name": {"RectTransform": {}, "Text": {"size": 60}}}
    }
  })",
                                            "sign", problems);
  CHECK(problems.empty());
  SceneObject& object = Instantiate(*file);
  RenderCameraUtils& sign = *object.Find<RenderCameraUtils>();
  const std::string path = Folders().ownFiles + "/sign.png";
  int written = 0;
  // Drawing waits for the end of a frame, so the world runs for 0.1 seconds before the count is
  // read. The count is a running total, not that of one call.
  const auto redraw = [&](bool rerender, Direction dir) {
    sign.RedrawTexture(path, rerender, "Newtown", "120", dir, "sign", {sign, [&] { ++written; }});
    Run(0.1f);
    return written;
  };
  CHECK(redraw(false, Direction::se) == 1);
  CHECK(object.FindChild("Board/Sw")->IsActive());
  CHECK_FALSE(object.FindChild("Board/Se")->IsActive());
  CHECK_FALSE(object.FindChild("Eye")->IsActive());
  CHECK(Preferences().GetText("sign") == "Newtown");
  // Reading the file back shows that a real picture was written.
  const auto picture = Bitmap::Load(path);
  REQUIRE(picture);
  CHECK(picture->Drawn().width > 50);

  // The total stays 1 because the file exists, yet the se sign now shows.
  CHECK(redraw(false, Direction::sw) == 1);
  CHECK(object.FindChild("Board/Se")->IsActive());
  CHECK(redraw(true, Direction::sw) == 2);
}
