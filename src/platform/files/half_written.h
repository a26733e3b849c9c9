#pragma once

namespace platform {

// For tests: called on the thread that writes, each time half of a new file lies beside the old one.
void WatchHalfWrittenFiles(void (*watcher)());

}  // namespace platform
