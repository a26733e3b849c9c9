#pragma once

#include <string>
#include <vector>

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"
#include "scene/text_binding.h"

namespace Vestra {

struct BaseShopData;
class BasePopup;

// What many screens of the shop do alike. A template may leave out most of its parts: nothing happens to a
// missing one.
namespace ShopViews {

void Switch(const platform::Ref<platform::SceneObject>& object, bool on);
template <class Part>
void Switch(const platform::Ref<Part>& part, bool on) {
  if (part) part->Object().SetActive(on);
}
template <class Part>
void Switch(const std::vector<platform::Ref<Part>>& parts, bool on) {
  for (const auto& part : parts) Switch(part, on);
}

void Write(const platform::Ref<platform::Text>& text, std::string value);
template <class... Values>
void Say(const platform::Ref<platform::Text>& text, std::string_view term, const Values&... values) {
  if (text) AppUtils::I2Format(*text, term, values...);
}

// "30%" "off", or above 100 "+150%" "more".
void ShowDiscount(int rate, const platform::Ref<platform::Text>& number,
                  const platform::Ref<platform::Text>& word);

// Texts that follow prices of the store, until they are given something else to show.
class PriceTexts {
 public:
  void Follow(const platform::Ref<platform::Text>& text, const platform::Stream<std::string>& price);
  void Clear();

 private:
  std::vector<platform::Ptr<platform::Tie>> ties_;
};

// The event's points that came with a purchase fly from its button.
void ShowEventPoints(int points, const BaseShopData& entry, const platform::Ref<platform::Component>& button);

// The popup's close button. An offer that comes only once asks first.
void Leave(BasePopup& popup, bool comesOnlyOnce);
void HideIfShown(BasePopup& popup);

// --- Entries

bool IsEventProlong(std::string_view shopKey);
std::vector<std::string> DecorationsOf(const BaseShopData& entry);  // for the garden
// After the purchase: the popups make way, and the first decoration is handed over to the garden.
void OfferDecoration(const BaseShopData& entry);

}  // namespace ShopViews

}  // namespace Vestra
