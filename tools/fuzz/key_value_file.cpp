#include "platform/files/key_value_file.h"

#include "fuzz.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"

// Whatever the file held, it can be used and written again.
FUZZ(bytes) {
  const std::string path = platform::Folders().home + "/values";
  platform::WriteFile(path, bytes);
  platform::KeyValueFile values(path);
  values.Set("a", 1);
  values.Flush();
  if (platform::KeyValueFile(path).GetInt("a") != 1) std::abort();
}
