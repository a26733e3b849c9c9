#pragma once

#include "core/constants/settings.h"
#include "platform/data/encoding.h"
#include "platform/files/file_stream.h"

namespace Ostrel {

// A bundle is masked on the servers and on the device. Who reads its file through this sees the plain bytes.
class MyBundleStream final : public platform::MaskedFileStream {
 public:
  explicit MyBundleStream(std::string path, platform::FileMode mode = platform::FileMode::Read)
      : MaskedFileStream(std::move(path), mode, BundleMask()) {}

  static std::string EncryptBundle(std::string data) {
    return platform::Masked(std::move(data), BundleMask());
  }

 private:
  static unsigned char BundleMask() { return static_cast<unsigned char>(Vestra::Settings::Get().bundleMask); }
};

}  // namespace Ostrel
