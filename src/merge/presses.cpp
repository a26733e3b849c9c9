#include "merge/presses.h"

#include "core/widgets/bubbleup_notice.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "scene/localized_text.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

void PlaySfx(SFX sound) { GameSoundController::Instance->PlaySfx(sound); }

void CountPress(BoardPress category) { UserData::Instance->AppEventData->AddMissionGameDailyData(category); }

void CountPress(LobbyPress category) { UserData::Instance->AppEventData->AddLobbyDailyData(category); }

void ShowToast(std::string_view term) { BubbleupNoticeView::Toast(AppUtils::I2Format(term)); }

}  // namespace Vestra
