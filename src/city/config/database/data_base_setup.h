#pragma once

namespace Ostrel {

// Where the tables of the configuration come from.
struct DataBaseSetup {
  // From the content servers, even when the developer's options ask for the files of this machine.
  static inline bool UseServerConfigs = true;
  static inline bool UseUpdateByTables = false;   // the cache does not count
  static inline bool UseExtractToSource = false;  // unpacks the archive to the files of developers
};

}  // namespace Ostrel
