#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

class Class;

// Screens without an artist: the text of a template is written from what the class says about itself. Each
// field is the widget that it is, each operation a button.

// The component class of a template by the path: "UI/View/View - Shop" is ShopPopup, "…/Windows/Bank"
// BankWindow. content/plain_screens.json names those that follow no rule. None when no class fits.
const Class* ClassOfTemplate(std::string_view path);

std::string WritePlainScreen(const Class& described, std::string_view path);

// "Btn_BuyOffer" reads "Buy offer".
std::string WordsOf(std::string_view name);

}  // namespace platform
