/*
 * Puts the object tree, tasks, events, streams and containers under load, in two ways. In the
 * first test birds do random deeds to each other from their own callbacks, and a deed sets off
 * further callbacks and so further deeds, until enough have been done. In the second the birds are
 * kept still while one scene is loaded and unloaded over and over, and the number of living
 * objects must not grow. The birds reach their Flock through a global pointer, which has to be set
 * before the first one wakes.
 */
#include <random>

#include "platform/container/composition.h"
#include "platform/content/content.h"
#include "platform/loop/task.h"
#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/stream/broker.h"
#include "platform/stream/property.h"
#include "platform/stream/timing.h"

using namespace platform;

namespace {

class Bird;

struct Alarm {};

struct Twig : Counted {
  // This owns the next twig, while a Bird holds its twig only by a Ref.
  Ptr<Twig> next;
};

// A crowd whose members do to each other whatever scene objects can do, from all their callbacks.
struct Flock {
  // The same seed gives the same numbers everywhere, so a failing run can be repeated.
  std::mt19937 random;
  std::vector<Ref<Bird>> birds;
  std::size_t deeds = 0;
  // How many deeds are running inside each other; a large value set from outside stops them all.
  int depth = 0;

  // From 0 to end - 1; end has to be above 0, as the remainder by zero is undefined.
  int Below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }
  Bird* Any();
  void Act(Bird& bird);
};
Flock* flock = nullptr;

class Bird : public Component {
 public:
  static void Describe(Description<Bird>);

  void Sing() { flock->Act(*this); }
  void Hear(int) { flock->Act(*this); }
  Task<> Fly(int steps) {
    // Runs when the coroutine's frame goes, whether the flight came to its end or was cut while
    // waiting.
    const Finally landed([this] { ++landings; });
    // One round more than steps, so even Fly(0) waits and sings once.
    for (int i = 0; i <= steps; ++i) {
      switch (flock->Below(7)) {
        case 0:
          co_await NextFrame();
          break;
        case 1:
          co_await EndOfFrame();
          break;
        case 2:
          co_await Seconds(0.03f);
          break;
        case 3:
          // Halving goes 3, 1, 0 and then stays at 0, so it is not the number that ends the
          // nesting but chance: one round in seven comes here.
          co_await Fly(steps / 2);
          break;
        case 4:
          // Waits on a copy, since somebody may put a fresh completion into fed meanwhile.
          co_await Completion(fed);
          break;
        case 5:
          co_await NextOf(Receive<Alarm>());
          break;
        case 6: {
          const auto tied = co_await EndWith(friendly);
          co_await NextFrame();
          break;
        }
      }
      Sing();
    }
  }

  Event<int> called;
  Property<int> hunger;
  Completion<> fed;
  Ref<Twig> twig;
  std::vector<Ref<Tie>> ties;
  Ref<Bird> friendly;
  int landings = 0;

 private:
  void OnWake() override {
    // Listed before it sings, so it can already be picked, even by itself.
    flock->birds.push_back(*this);
    Sing();
  }
  void OnEnable() override { Sing(); }
  void OnStart() override { Sing(); }
  void OnUpdate() override { Sing(); }
  void OnLateUpdate() override { Sing(); }
  void OnDisable() override { Sing(); }
  void OnDestroy() override { Sing(); }
};
DESCRIBE(Bird) {
  BASE(Component);
  // Described, so that content can set it by a path such as "Tree/Nest/Egg".
  FIELDS(friendly);
}

// Picks a bird at random. A dead one, or one without an object, is replaced by the last in the
// list, which is then shortened; the answer is null that time, and the caller skips its deed.
Bird* Flock::Any() {
  if (birds.empty()) return nullptr;
  const std::size_t place = random() % birds.size();
  if (birds[place] && birds[place]->HasObject()) return birds[place].Get();
  birds[place] = birds.back();
  birds.pop_back();
  return nullptr;
}

void Flock::Act(Bird& bird) {
  Bird* other = Any();
  // Depths 0 to 5 pass, so at most six deeds run inside each other. The singer may have lost its
  // object, for instance when a flight goes on later.
  if (!other || depth > 5 || !bird.HasObject()) return;
  ++depth;
  ++deeds;
  // Lowers the depth on each way out, be it one of the many returns or an exception.
  const Finally end([this] { --depth; });
  SceneObject& object = other->Object();
  // Above this size nothing new is made, and deed 4 destroys whole objects at once instead of
  // single components.
  const bool crowded = birds.size() > 150;
  switch (Below(24)) {
    case 0:
      return object.SetActive(false);
    case 1:
      return object.SetActive(true);
    case 2:
      return other->SetEnabled(Below(2) == 0);
    case 3:
      return object.Destroy();
    case 4:
      return crowded ? object.DestroyNow() : other->Destroy();
    case 5:
      // An object that is being destroyed takes no children and reports an error, and the test
      // accepts no error but the hawk's.
      if (!crowded && !object.IsEnding()) SceneObject::Make("bird", &object).Add<Bird>();
      return;
    case 6:
      if (!crowded) SceneObject::Make("bird").Add<Bird>();
      return;
    case 7:
      if (!crowded) Instantiate(object);
      return;
    case 8: {
      SceneObject& parent = bird.Object();
      // IsBelow is also true for the object itself, so this keeps out both rings and an object as
      // its own parent.
      if (!parent.IsBelow(object) && !parent.IsEnding() && !object.IsEnding())
        object.SetParent(&parent, Keep::World);
      return;
    }
    case 9:
      bird.ties.push_back(other->called.Add(bird, &Bird::Hear));
      return;
    case 10:
      return other->called.Raise(1);
    case 11:
      bird.ties.push_back(bird.Fly(3).OwnedBy(other));
      return;
    case 12:
      // Tying to an inactive object would report an error, so it is asked first.
      if (object.IsActive() && !object.IsEnding()) bird.ties.push_back(other->Fly(4).WhileActive(other));
      return;
    case 13:
      if (!bird.ties.empty() && bird.ties.back()) bird.ties.back()->Cut();
      if (!bird.ties.empty()) bird.ties.pop_back();
      return;
    case 14:
      bird.friendly = *other;
      return;
    case 15:
      return object.SetSiblingIndex(Below(3));
    case 16:
      return other->called.Remove(bird, &Bird::Hear);
    case 17:
      bird.ties.push_back(other->hunger.Subscribe(bird, &Bird::Hear));
      return;
    case 18:
      return other->hunger.Set(Below(3));
    case 19:
      // Ends after two alarms or at a change of hunger, whichever comes first.
      bird.ties.push_back(
          Receive<Alarm>().Until(other->hunger.Changes()).Take(2).Subscribe(bird, &Bird::Sing));
      return;
    case 20:
      // The fresh completion is in place before the old one is set, so whoever wakes up and waits
      // again does not get the one already used.
      return Below(4) == 0 ? Publish(Alarm()) : std::exchange(other->fed, {}).Set();
    case 21:
      return other->Untie();
    case 22:
      // Nobody keeps a twig, unless an older one takes it up before the frame ends.
      if (const Ref<Twig> older = std::exchange(other->twig, New<Twig>())) older->next = other->twig;
      return;
    case 23:
      if (Below(100) == 0) Raise("a hawk");
      return;
  }
}

// Keeps busy all that a scene's container can be made to do.
struct Warden final : Implements<IInitialize, IFixedStep, IDispose> {
  void Initialize() override {
    Receive<Alarm>().GatherPerFrame().Subscribe(this, [this] { ++rounds; });
    Every(1, 0).Subscribe(this, [this] { ++rounds; });
    bird->hunger.Subscribe(this, [this] { ++rounds; });
    Patrol().OwnedBy(this);
    // The inner container binds only Guest; the Bird and the Warden that a guest needs come from
    // the one around it.
    const auto hut = New<Container>(&*container);
    hut->Bind<Guest>();
    guest = hut->Product<Guest>();
  }
  void FixedStep(float) override { Publish(Alarm()); }
  void Dispose() override { ++disposed; }
  Task<> Patrol() {
    // rounds only ever counts up from 0, so this wait never ends by itself, and each unload meets
    // a task still waiting.
    co_await Until([this] { return rounds < 0; });
  }

  struct Guest final : Implements<> {
    Need<Bird> bird;
    // Points back at the Warden that keeps this guest, a ring that must not outlast the scene.
    NeedLater<Warden> warden;
  };
  Need<Bird> bird;
  Need<Container> container;
  Ptr<Guest> guest;
  int rounds = 0;
  // Static, because the wardens are gone by the time it is read.
  static inline int disposed = 0;
};

class ForestInstaller final : public Installer {
 public:
  static void Describe(Description<ForestInstaller>);
  void InstallBindings(Container& container) override { container.Bind<Warden>(); }
};
DESCRIBE(ForestInstaller) { BASE(Component); }

}  // namespace

TEST_CASE("storm: objects that do anything to each other leave nothing behind") {
  for (const unsigned seed : {7, 26, 35}) {
    CAPTURE(seed);
    // Declared before the World and so destroyed after it: birds that end with the World still
    // reach their crowd.
    Flock crowd;
    crowd.random.seed(seed);
    flock = &crowd;
    World world;
    while (crowd.deeds < 135'000) {
      // Birds may die out, and without any no deed is counted, so the loop would not end.
      if (crowd.birds.size() < 20) SceneObject::Make("bird").Add<Bird>();
      world.Frame();
      for (const std::string& error : world.TakeErrors()) CHECK(error == "a hawk");
    }
    crowd.depth = 1000;  // from now on nobody does anything
  }
}

TEST_CASE("storm: a scene is loaded and unloaded a thousand times") {
  Flock crowd;
  // No bird does anything here, so each round is the same; they only enter themselves in the list.
  crowd.depth = 1000;
  flock = &crowd;
  World world;
  const GivenContent view("templates/Nest.json", R"({"Bird": {}, "/Egg": {"Bird": {"friendly": ""}}})");
  // Tree's friend is the Egg inside the copy of the template that the scene places as "Nest".
  const GivenContent scene("scenes/Forest.json", R"({
    "/Tree": {"Bird": {"friendly": "Tree/Nest/Egg"}, "/Nest": {"use": "Nest"}}, "/Old": {"active": false, "Bird": {}},
    "/Lodge": {"ForestInstaller": {}, "/Owl": {"Bound": {}, "Bird": {}}}})");
  // Loaded before the loop and held throughout, so it is part of the count from the start.
  const Ptr<Template> nest = Template::Load("Nest");
  Warden::disposed = 0;
  std::size_t living = 0;
  for (int i = 0; i < 1000; ++i) {
    Scenes::Load("Forest", LoadMode::Additive);
    world.Frame();
    Bird& bird = *Scenes::FindObject("Tree")->Find<Bird>();
    // Still under way when the scene is unloaded, so the unload has to cut it.
    bird.Fly(10).WhileActive(&bird);
    bird.called.Add(bird.friendly, &Bird::Hear);
    Instantiate(*nest, &bird.Object());
    GiveBack(TakeCopy(*nest));
    world.Frame();
    Scenes::Unload("Forest");
    world.Frame();
    // Drops the references to the dead birds, or the list would be carried from round to round.
    crowd.birds.clear();
    // Counted after the first round, so that whatever is made once and kept is included; the other
    // 999 rounds must add nothing.
    if (i == 0) living = LivingObjects();
  }
  CHECK(LivingObjects() == living);
  CHECK(Warden::disposed == 1000);
}
