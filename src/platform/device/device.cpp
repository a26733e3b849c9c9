/*
 * Reads the facts of the machine through SDL once, in the constructor, and turns each request to
 * the device into a journal note. Most requests then also have an effect, such as an event, a
 * haptic or a call to SDL, while Share leaves only its note.
 */
#include "platform/device/device.h"

#include <SDL.h>

#include <map>

#include "platform/device/service_memory.h"
#include "platform/net/reachability.h"

namespace platform {

namespace {

// Chinese is split by country: "zh" with "TW" gives ChineseTraditional, with "CN" or no country
// ChineseSimplified. A code that is not in the table becomes English.
std::string LanguageNamed(std::string_view code, std::string_view country) {
  static const std::map<std::string_view, std::string_view> names{
      {"fr", "French"},     {"de", "German"},   {"es", "Spanish"}, {"it", "Italian"},
      {"pt", "Portuguese"}, {"ja", "Japanese"}, {"ko", "Korean"},  {"nl", "Dutch"}};
  if (code == "zh") return country == "TW" || country == "HK" ? "ChineseTraditional" : "ChineseSimplified";
  const auto found = names.find(code);
  return found == names.end() ? "English" : std::string(found->second);
}

}  // namespace

Device::Device(Ptr<ServiceScript> script, const ServiceMemory& memory)
    : uniqueId(memory.deviceId), memoryMegabytes(SDL_GetSystemRAM()), script_(std::move(script)) {
  SDL_Locale* locales = SDL_GetPreferredLocales();
  // Without locales the defaults from the header stay: "English" and "US".
  if (!locales) return;
  const std::string_view country = locales->country ? locales->country : "";
  // The country is a view into SDL's memory, so language and region must take their copies before
  // SDL_free.
  if (locales->language) language = LanguageNamed(locales->language, country);
  // A missing country is the empty text here and leaves the default region in place.
  if (country.size() == 2) region = country;
  SDL_free(locales);
}

std::vector<Device::NetworkInterface> Device::NetworkInterfaces() const {
  if (!IsNetworkReachable()) return {};
  return {NetworkInterface()};
}

bool Device::HasScreenKeyboard() const { return SDL_HasScreenKeyboardSupport() == SDL_TRUE; }

void Device::OpenAddress(std::string_view address) {
  script_->Note("device.open", {{"address", std::string(address)}});
  if (opensAddresses) SDL_OpenURL(std::string(address).c_str());
}

void Device::SetClipboard(std::string_view text) {
  script_->Note("device.clipboard", {{"text", std::string(text)}});
  // SDL's clipboard belongs to its video part, so a run without a window only gets the note.
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(std::string(text).c_str());
}

void Device::ShowToast(std::string_view text) {
  script_->Note("device.toast", {{"text", std::string(text)}});
  ToastShown(std::string(text));
}

void Device::Vibrate(Haptic kind) {
  script_->Note("device.haptic", {{"kind", kind == Haptic::Success ? "Success" : "Selection"}});
  PlayHaptic(kind);
}

void Device::Share(std::string_view text, std::string_view mimeType, std::string_view title) {
  script_->Note(
      "device.share",
      {{"text", std::string(text)}, {"type", std::string(mimeType)}, {"title", std::string(title)}});
}

}  // namespace platform
