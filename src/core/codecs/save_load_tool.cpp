/*
 * Stores texts by key in the shared save file, or packed with gzip in files of their own. Failed
 * writes come back as false.
 */
#include "core/codecs/save_load_tool.h"

#include "core/codecs/gzip_util.h"
#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

bool SaveLoadTool::SaveES3(std::string_view key, std::string_view value) {
  try {
    KeyValueFile& file = SaveFile(Defines::OBSCURED_SAVE_FILE);
    file.Set(key, value);
    // When Flush fails, the value is already set in the file object and waits there, yet the
    // caller gets false.
    if (file.Flush()) return true;
    Debug::LogErrorFormat("{} waits until the disk takes it", file.Path());
  } catch (const std::exception&) {
    Debug::LogException();
  }
  // Reached both after a failed Flush and after an exception.
  ToastUtils::Show(AppUtils::I2Format("Text_NotEnoughStorage"));
  return false;
}

std::string SaveLoadTool::LoadES3String(std::string_view key, std::string_view defaultValue) {
  return SaveFile(Defines::OBSCURED_SAVE_FILE).GetText(key, defaultValue);
}

bool SaveLoadTool::SaveLocalString(const std::string& path, std::string_view data) {
  return Fence([&] { WriteFile(path, CompressTool::CompressGZip(data)); });
}

std::optional<std::string> SaveLoadTool::LoadLocalString(const std::string& path) {
  // Declared outside the fence, so it is still empty when reading or unpacking raises.
  std::optional<std::string> text;
  Fence([&] {
    if (FileExists(path)) text = CompressTool::DecompressGZip(ReadFile(path));
  });
  return text;
}

bool SaveLoadTool::ExistLocalString(const std::string& path) { return FileExists(path); }

}  // namespace Vestra
