#pragma once

#include "platform/loop/task.h"

namespace Ostrel {

// Frees the memory of pictures that nobody shows any more, some moments after closed windows and cleared
// maps.
class AssetDestroyer {
 public:
  static void UnloadUnusedAssets();  // as long as the main scene is there
  // The same for those who wait for its end. While one runs, another does nothing.
  static platform::Task<> UnloadUnusedAssetsRoutine();

 private:
  static inline bool unloading = false;
};

}  // namespace Ostrel
