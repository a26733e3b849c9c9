/*
 * Reads the services' memory when it is made and writes it back as JSON on Save. Changing a field
 * does not write anything by itself, so whoever changes one must call Save.
 */
#include "platform/device/service_memory.h"

#include <random>

#include "platform/data/encoding.h"
#include "platform/data/json.h"
#include "platform/files/safe_file.h"

namespace platform {

DESCRIBE(ServiceMemory::Purchase) { FIELDS(product, transaction, receipt); }
DESCRIBE(ServiceMemory::Property) { FIELDS(name, kind, value); }
DESCRIBE(ServiceMemory) { FIELDS(deviceId, purchases, accounts, hasSuperProperties, superProperties); }

ServiceMemory::ServiceMemory(std::string path) : path_(std::move(path)) {
  // A broken file must not lock the player out.
  if (!path_.empty()) ReadSafely(path_, [this](const std::string& text) { FromJson(text, *this); });
  // Still empty without a path, on a first start or after a file that could not be read. The new
  // id is saved at once, so the next start finds it.
  if (!deviceId.empty()) return;
  deviceId = NewGuid();
  Save();
}

void ServiceMemory::Save() const {
  if (!path_.empty()) KeepSafely(path_, ToJson(*this, JsonStyle::Indented));
}

std::string NewGuid() {
  std::random_device source;
  std::string bytes;
  while (bytes.size() < 16) bytes += static_cast<char>(source());
  // Marks the id as a version 4 UUID: the upper half of this byte becomes 4, so 0xab turns into
  // 0x4b.
  bytes[6] = static_cast<char>((bytes[6] & 0x0f) | 0x40);
  // Sets the top two bits to 10, the UUID variant: 0xff turns into 0xbf.
  bytes[8] = static_cast<char>((bytes[8] & 0x3f) | 0x80);
  std::string text = ToHex(bytes);
  // Each position counts the dashes already put in, so they must go in from left to right. 32
  // digits become 8-4-4-4-12.
  for (const std::size_t at : {8, 13, 18, 23}) text.insert(at, "-");
  return text;
}

}  // namespace platform
