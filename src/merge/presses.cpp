#include "merge/presses.h"

#include "core/widgets/bubbleup_notice.h"
#include "merge/city_link.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "scene/localized_text.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using platform::Vector3;

// Who quits while he types also leaves the field, and by then there are no sounds.
void PlaySfx(SFX sound) {
  if (const auto sounds = GameSoundController::Instance) sounds->PlaySfx(sound);
}

void CountPress(BoardPress category) { TheSave().AppEventData->AddMissionGameDailyData(category); }

void CountPress(LobbyPress category) { TheSave().AppEventData->AddLobbyDailyData(category); }

void ShowToast(std::string_view term) {
  constexpr Vector3 belowTheOrders = {0, -360, 0};  // which it would hide, and the counters above them
  const auto views = UIViewController::Instance;
  const bool isOverWindow = (views && !views->IsEmpty()) || CityLink::IsAnyWindowOpen();
  BubbleupNoticeView::Toast(AppUtils::I2Format(term), isOverWindow ? Vector3() : belowTheOrders);
}

}  // namespace Vestra
