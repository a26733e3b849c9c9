#include "journeys/kit/strikes.h"

#include <filesystem>
#include <mutex>

#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/half_written.h"
#include "platform/net/wire/network_thread.h"
#include "platform/text/texts.h"

namespace Journeys {

using namespace platform;

namespace {

std::mutex lock;  // two threads write files
std::vector<std::string> copies;
int made = 0;

void CopyFiles() {
  const std::lock_guard guard(lock);
  const std::string home = Folders().home;
  copies.push_back(Format("{}_struck_{}", home, ++made));
  std::filesystem::copy(home, copies.back(), std::filesystem::copy_options::recursive);
}

}  // namespace

Strikes::Strikes() {
  internal::FinishNetworkDeeds();
  copies.clear();
  WatchHalfWrittenFiles(CopyFiles);
}
Strikes::~Strikes() { WatchHalfWrittenFiles(nullptr); }

std::vector<std::string> Strikes::TakeCopies() {
  internal::FinishNetworkDeeds();
  WatchHalfWrittenFiles(nullptr);
  CopyFiles();
  return std::exchange(copies, {});
}

void IsKilledWith(Player& player, const std::string& copy) {
  internal::FinishNetworkDeeds();
  DeleteFolder(Folders().home);
  std::filesystem::copy(copy, Folders().home, std::filesystem::copy_options::recursive);
  player.IsKilled();
}

}  // namespace Journeys
