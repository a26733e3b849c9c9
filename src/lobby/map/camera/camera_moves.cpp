#include "lobby/map/camera/camera_moves.h"

#include "lobby/map/camera/camera_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "scene/stage/scene_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CameraFollowObj) {
  BASE(Component);
  FIELDS(_cameraManager);
}
DESCRIBE(CameraMoveObj) {
  BASE(Component);
  FIELDS(offset);
  OPERATIONS(MoveToHere);
}
DESCRIBE(CameraMoveByDialogueObj) {
  BASE(CameraMoveObj);
  FIELDS(line);
}

void CameraMoveByDialogueObj::OnStart() {
  Receive<DialoguePassed>()
      .First([line = line](const DialoguePassed& passed) { return line.Is(passed); })
      .Subscribe(this, [this] { MoveToHere(); });
}

}  // namespace Vestra
