/*
 * Checks the loading, replacing and unloading of scenes, and the container that an installer in a
 * scene brings along. Small scenes are given as JSON text, and their parts write to one shared
 * string, whose order is compared. Loads and unloads are only asked for by the calls; a Frame()
 * carries them out.
 */
#include "platform/scenes/scene.h"

#include "platform/container/composition.h"
#include "platform/content/content.h"
#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

using namespace platform;

namespace {

std::string events;

// The coins show in the text of a waking Buyer whether the purse was there by then.
struct Purse : Implements<IInitialize, IDispose> {
  void Initialize() override { events += "initialize "; }
  void Dispose() override { events += "dispose "; }
  int coins = 7;
};

class TestInstaller : public Installer {
 public:
  static void Describe(Description<TestInstaller>);
  void InstallBindings(Container& container) override {
    events += "install ";
    container.Bind<Purse>().AtOnce();
  }
};

class Buyer : public Component {
 public:
  static void Describe(Description<Buyer>);
  // Prints 0 without a purse, so "wake(7)" proves that injection came before waking.
  void OnWake() override { events += Format("wake({}) ", purse ? purse->coins : 0); }
  void OnDestroy() override { events += "destroy "; }

  Need<Purse> purse;
  bool staying = false;
};

DESCRIBE(TestInstaller) { BASE(Component); }
DESCRIBE(Buyer) {
  BASE(Component);
  FIELDS(staying);
}

struct Stage : World {
  Stage() { events.clear(); }
  std::string Events() { return std::exchange(events, {}); }

  // City has no tag, while Title and Game share one; this decides what a single load replaces.
  GivenContent city{"scenes/City.json", R"({"/Root": {"Buyer": {}}, "/Other": {}})"};
  GivenContent title{"scenes/Title.json", R"({"tag": "story", "/Title": {"Buyer": {}}})"};
  GivenContent game{"scenes/Game.json",
                    R"({"tag": "story", "/Buyer": {"Buyer": {}}, "/Context": {"TestInstaller": {}}})"};
};

}  // namespace

TEST_CASE_FIXTURE(Stage, "scene: a held load wakes nothing before it is allowed") {
  const Ptr<SceneOperation> load = Scenes::Load("Game", LoadMode::Additive);
  load->HoldActivation();
  // The load owns the three handlers, so it is kept in a variable to the end of the test.
  load->OnDone.Add(load, [] { events += "done "; });
  Scenes::OnLoaded().Add(load, [](Scene& scene) {
    events += "loaded ";
    Scenes::SetActive(scene);
  });
  Scenes::OnActiveChanged().Add(load, [](Scene& scene) { events += "active:" + scene.Name() + " "; });
  CHECK(load->Progress() == 0);
  Frame();
  Frame();
  // While held, progress stops here, however many frames go by.
  CHECK(load->Progress() == 0.9f);
  CHECK(Events() == "");
  CHECK_FALSE(Scenes::IsLoaded("Game"));
  load->AllowActivation();
  Scenes::Active();
  Frame();
  CHECK(load->IsDone());
  // Initialize follows the waking of the components. "active:Game" stands before "done" because
  // the handler for loaded scenes switches the active one.
  CHECK(Events() == "install wake(7) initialize loaded active:Game done ");

  const Ptr<SceneOperation> unload = Scenes::Unload("Game");
  Frame();
  CHECK(unload->IsDone());
  // The container goes before the components, and the scene that is active afterwards has an empty
  // name.
  CHECK(Events() == "dispose destroy active: ");
  CHECK_THROWS(Scenes::Load("Nowhere", LoadMode::Single));
  CHECK_THROWS(Scenes::Unload("Game"));
}

TEST_CASE_FIXTURE(Stage, "scene: the container ends with the object of its installer") {
  Scenes::Load("Game", LoadMode::Single);
  Frame();
  Events();
  Scenes::FindObject("Context")->Destroy();
  Frame();
  // No "destroy ": the Buyer and its scene stay, only the purse goes with the object "Context".
  CHECK(Events() == "dispose ");
}

TEST_CASE_FIXTURE(Stage, "scene: single ones replace those of their kind") {
  SceneObject& entry = SceneObject::Make("entry");
  entry.SurviveLoads();
  Scenes::Load("City", LoadMode::Single);
  // Both loads are carried out in the same frame, and City stays since Title has a tag of its own.
  Scenes::Load("Title", LoadMode::Single);
  Frame();
  CHECK(Scenes::Active().Name() == "Title");
  Scenes::Load("Game", LoadMode::Single);
  Frame();
  CHECK(Scenes::IsLoaded("City"));
  CHECK_FALSE(Scenes::IsLoaded("Title"));
  CHECK(Scenes::Find("City")->Roots()[1]->Name() == "Other");
  SceneObject::Make("made now");
  // Two roots from the content and the new object, which went into the active scene.
  CHECK(Scenes::Find("Game")->Roots().size() == 3);
  Scenes::Load("City", LoadMode::Single);
  Frame();
  // Here the untagged City removes the tagged Game, though loading Game had left City alone.
  CHECK_FALSE(Scenes::IsLoaded("Game"));
  CHECK(Scenes::FindObject("entry") == entry);
}
