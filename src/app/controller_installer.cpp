#include "app/downloads/contents_download_controller.h"
#include "app/game_installer.h"
#include "backend/mail/mail_box_controller.h"
#include "merge/board/flower_garden_inventory_controller.h"
#include "ui/popups/back_button_controller.h"
#include "ui/popups/interactable_controller.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

// The managers of the merge game, in the order in which they are told of its start and its end. Who is not
// marked is made when somebody asks for him.
void ControllerInstaller::Install(platform::Container& container) {
  container.Bind<ContentsDownloadController>();
  container.Bind<FlowerGardenInventoryController>().AtOnce();  // the tables ask its Instance
  container.Bind<ScreenController>();
  container.Bind<InteractableController>();
  container.Bind<UIViewController>();
  container.Bind<GameSoundController>();
  container.Bind<MailBoxController>().AtOnce();
  container.Bind<BackButtonController>();
}

}  // namespace Vestra
