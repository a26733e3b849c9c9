/*
 * Checks which bundles a BundleSet picks and what the loading bar shows meanwhile. The fixture
 * adds two buildings, three items and two crafts to the shipped tables and gives each picture a
 * bundle of its own name, so the list of open bundles tells exactly which pictures were asked for.
 * The unknown-award icon is in each expected list, because every set begins with it.
 */
#include "city/config/bundles/bundle_set.h"

#include "app/main_controller.h"
#include "city/config/bundles/testing.h"
#include "city/config/database/testing.h"
#include "city/economy/inventory.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "devtools/debug_controller.h"
#include "platform/ui/input/button.h"

using namespace platform;
using namespace Ostrel;

namespace {

using Names = std::vector<std::string>;

// The kiln makes the item that places a kiln. Each asset has a bundle of its own, named like it.
struct Workshop : BundleWorld {
  Workshop() {
    std::string buildings = ShippedTables().at("buildings.xml"), items = ShippedTables().at("items.xml");
    // The new rows go in before the last closing tag, so the shipped rows stay and the tests can
    // use both.
    buildings.insert(buildings.rfind("</items>"), R"(
        <item id="901"><model>kiln</model><buildingType>craftable</buildingType></item>
        <item id="902"><model>shed</model><buildingType>simple</buildingType></item>)");
    items.insert(items.rfind("</items>"), R"(
        <item id="1"><type>exterior_item</type><entityId>901</entityId></item>
        <item id="2"><type>exterior_item</type><entityId>1002</entityId></item>
        <item id="3"><type>exterior_item</type><model>crate</model></item>)");
    // Craft 1 closes the circle: entity 901 makes item 1, which places 901. Craft 2 belongs to
    // 902, a simple building, whose crafts must not be followed.
    TablesWorld::Load({{"buildings.xml", buildings}, {"items.xml", items}, {"craft.xml", R"(<items>
        <item id="1"><entityId>901</entityId><production><type>item</type><itemId>1</itemId></production>
          <items><item><type>money</type><count>5</count></item><item><type>item</type><itemId>101</itemId></item></items>
          <productionBonus><resource><type>item</type><itemId>102</itemId></resource></productionBonus></item>
        <item id="2"><entityId>902</entityId><production><type>item</type><itemId>103</itemId></production><items/></item>
      </items>)"}});
    for (const char* icon : {"award_unknown_icon", "plank", "nail", "brick", "crate"}) {
      Add(icon, {{Format("pictures/Sprite/Icons/{}.png", icon), ""}});
    }
    for (const char* asset : {"kiln", "kiln_thumb", "kiln_thumb_bingo", "shed", "tree", "tree_thumb"}) {
      Add(asset, {{Format("pictures/{}.png", asset), ""}});
    }
    Start();
  }

  // The bundles that are open when it is done.
  Names PreparedBy(Task<> preparation) {
    ResultOf(std::move(preparation));
    Names names;
    // The names come in the order in which the bundles were added, not in that of their
    // preparation, and bundles opened by an earlier call in the same test are listed again.
    for (const BundleDescr& descr : map.BundleDescrs) {
      if (manager.FindBundleItem(descr.Name)->Bundle) names.push_back(descr.Name);
    }
    return names;
  }

  Vestra::MainController& main = SceneObject::Make("Main").Add<Vestra::MainController>();
};

}  // namespace

TEST_CASE_FIXTURE(Workshop, "an entity needs its pictures, and a workshop those of its recipes") {
  // No brick is expected, although 902 has a craft that yields item 103, and the unknown id 77777
  // adds nothing.
  CHECK(PreparedBy(BundleSet::PrepareBundlesForEntities({902, 1002, 77777})) ==
        Names{"award_unknown_icon", "shed", "tree_thumb"});
  // Plank and nail come from the ingredient and the bonus of craft 1, while its price in money
  // needs no bundle. Shed and tree_thumb are still open from the call above.
  CHECK(PreparedBy(BundleSet::PrepareBundlesForEntities({901})) ==
        Names{"award_unknown_icon", "plank", "nail", "kiln", "kiln_thumb", "kiln_thumb_bingo", "shed",
              "tree_thumb"});
}

TEST_CASE_FIXTURE(Workshop, "the profile needs what waits in the warehouse, and what the server names") {
  const auto profile = JsonObject::Parse(R"({"inventory": {"1": 0, "2": 1, "3": 1, "101": 5, "77777": 2},
                                             "forceBundleNames": ["shed", "unknown"]})");
  auto& player = SceneObject::Make().Add<ProfileController>();
  player.Inventory = New<Inventory>(profile.GetObject("inventory"));
  SceneObject::Make().Add<DebugController>().SkipAllPromo = true;
  player.PromotionsController = New<PromotionsController>(JsonObject());
  player.LeaderboardsController = New<LeaderboardsController>(JsonArray());
  // Item 1 is there 0 times, so no kiln is needed; item 2 leads to tree_thumb. Item 3 places
  // nothing, so its crate stays out, and shed comes from the forced names.
  CHECK(PreparedBy(BundleSet::PrepareBundlesForProfile(profile)) ==
        Names{"award_unknown_icon", "shed", "tree_thumb"});

  // The number 5 is no bundle name, so the filling fails; the error has to be logged and also
  // reach the caller.
  CHECK_THROWS(ResultOf(BundleSet::PrepareBundlesForProfile({{"forceBundleNames", JsonArray::Of(5)}})));
  CHECK(std::ranges::any_of(TakeErrors(), [](const std::string& line) {
    return line.starts_with("Exception in preparing bundles for profile: ");
  }));
}

TEST_CASE_FIXTURE(Workshop, "of all resources only known items need a bundle") {
  BundleSet set = BundleSet::Prepare("awards");
  // The 101 of the chest is not taken for an item, and the plain resource has only a type. Item 3
  // comes twice but has one bundle, which makes two with the unknown-award icon.
  set.FillByResources({New<ChestResource>(101, 1), New<Resource>(AwardType::item, 1),
                       New<ItemResource>(77777, 1), New<ItemResource>(3, 1), New<ItemResource>(3, 2)});
  CHECK(TakeErrors() == Names{"Report.Error: IconsManager: GetItemIconPath: Can't find item id: 77777"});
  CHECK(set.Finish(LoadingPoint::BundlesForProfile)->EnqueuedItemsCount() == 2);
  Wait();
  CHECK(manager.FindBundleItem("crate")->Bundle);
}

TEST_CASE_FIXTURE(Workshop, "the loading screen shows only the bundles that have come") {
  SceneObject& screen = Instantiate(*Template::Load("Prefabs/UI/Loaders/FirstLoader"));
  main.LoaderManager->CurrentLoader = screen.Find<LoaderBehaviour>();
  const Slider& bar = *screen.FindChild("Bar")->Find<Slider>();
  // While the server is silent no bundle can arrive, so the bar must not move for this set.
  second->isSilent = true;
  BundleSet::Prepare("icons").Finish(LoadingPoint::BundlesForProfile);
  Run(0.5f);
  const float before = bar.Value();
  CHECK(before == doctest::Approx(0.2));  // the points before this one, and nothing of its own

  // The bundle that hangs is dropped first, so that the next set starts with an empty queue.
  manager.CancelPreparations();
  second->isSilent = false;
  PreparedBy(BundleSet::PrepareBundlesForEntities({}));
  Run(0.5f);
  CHECK(bar.Value() > before);
}
