/*
 * Leads one asset through its three names and back, with a backslash and a folder with a dot as
 * the odd cases.
 */
#include "core/resources/names_helper.h"

#include <doctest/doctest.h>

using namespace Ostrel::NamesHelper;

TEST_CASE("the three names of an asset lead to each other") {
  const std::string full = GetFullPathFromResourcePath("Sprite/gift.png");
  CHECK(GetAssetPathFromFullPath(full) == "Assets/Resources/Sprite/gift.png");
  CHECK(GetFullPathFromAssetPath(GetAssetPathFromResourcePath("Sprite/gift.png")) == full);
  CHECK(getResourcePathFromAssetPath("Assets/Resources/Sprite\\gift.png") == "Sprite/gift.png");
  CHECK(GetResourcePathFromFullPath(full) == "Sprite/gift");
  CHECK(RemoveExtension("v1.2/gift") == "v1.2/gift");
}
