/*
 * Derives from the quests completed in a save which content keys must be on the device; the answer
 * is either "Brown" or nothing.
 */
#include "app/downloads/contents_download_controller.h"

#include <algorithm>

#include "app/downloads/addressable_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

namespace Vestra {

namespace {
constexpr int questOfBrown = 67999;  // then he lives in the lobby
}

std::vector<std::string> ContentsDownloadController::GetEssentialAssets(
    const platform::Ptr<UserData>& userData) {
  // Without a save nothing is essential, and the start scene then has nothing to fetch.
  if (!userData) return {};
  const auto& completed = userData->Quest->Completed;
  const bool isMissing = std::ranges::find(completed, questOfBrown) != completed.end() &&
                         AddressableController::Instance->NeedResourceDownload("Brown");
  return isMissing ? std::vector<std::string>{"Brown"} : std::vector<std::string>();
}

}  // namespace Vestra
