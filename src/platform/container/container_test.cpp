/*
 * Tests the container through small shop classes, which cover needs that are required, optional,
 * listed, late or circular. Objects write to a diary when they are made or called, so an exact
 * string shows what happened and in what order. Errors are read in two ways: ErrorOf catches what
 * a direct look-up throws, and TakeErrors returns what fenced calls have reported. The later tests
 * add frames and scene components, whose needs are filled only after construction.
 */
#include "platform/container/container.h"

#include <doctest/doctest.h>

#include <string>

#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/scenes/component.h"
#include "platform/scenes/scene.h"

using namespace platform;

namespace {

struct IName {
  virtual std::string Name() const = 0;
};
struct IPrice {
  virtual int Price() const = 0;
};

std::string diary;  // what the objects of a test tell

struct Wallet final : Implements<IPrice> {
  int Price() const override { return coins; }
  int coins = 7;
};

class Card final : public Implements<IName, IPrice> {
 public:
  Card(std::string name, Wallet& wallet) : name_(std::move(name)), wallet_(wallet) {
    diary += "made " + name_ + ";";
  }
  std::string Name() const override { return name_; }
  int Price() const override { return wallet_->coins; }

 private:
  std::string name_;
  Ref<Wallet> wallet_;
};

struct Label final : Implements<IName> {
  std::string Name() const override { return "label"; }
};

class Shop final : public Implements<> {
 public:
  // Members are initialized in the order of declaration, so wallet must stay above seenWhenMade:
  // it is filled by the time its coins are read.
  Shop() : seenWhenMade(wallet->coins) {}

  Need<Wallet> wallet;
  NeedIfAny<Card> card;
  NeedAll<IName> names;
  Need<Container> container;
  int seenWhenMade;
};

struct Clerk;
struct Boss final : Implements<> {
  // Looked up at first use, not during construction; this is what lets Boss and Clerk need each
  // other.
  NeedLater<Clerk> clerk;
};
struct Clerk final : Implements<> {
  Need<Boss> boss;
};

struct Left;
struct Right final : Implements<> {
  // Left and Right both ask while they are being made, a circle that can't be closed.
  Need<Left> left;
};
struct Left final : Implements<> {
  Need<Right> right;
};

template <class Deed>
std::string ErrorOf(Deed deed) {
  try {
    deed();
  } catch (const Error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

TEST_CASE("a binding is one object, made at its first use, found by its class and its interfaces") {
  diary.clear();
  const auto container = New<Container>();
  const auto wallet = New<Wallet>();
  container->Give(wallet);
  container->Bind<Card>("ace", *wallet);
  container->Bind<Label>();
  container->Bind<Shop>();
  // Binding alone runs no constructor.
  CHECK(diary == "");

  Shop& shop = container->Resolve<Shop>();
  // The shop's optional need makes the card, as a binding for it exists.
  CHECK(diary == "made ace;");
  CHECK(shop.seenWhenMade == 7);
  CHECK(shop.wallet == wallet);
  CHECK(shop.card->Name() == "ace");
  CHECK(shop.container == container);
  REQUIRE(shop.names.size() == 2);
  // The list follows the order of binding: Card before Label.
  CHECK(shop.names[0]->Name() + shop.names[1]->Name() == "acelabel");
  CHECK(container->Resolve<IName>().Name() == "ace");  // the first of several
  // Wallet and Card both have a price; the wallet was bound first.
  CHECK(container->TryResolve<IPrice>() == wallet);
  CHECK(&container->Resolve<Shop>() == &shop);
}

TEST_CASE("what a container lacks comes from the ones above, lists and names excepted") {
  const auto scene = New<Container>();
  scene->Bind<Wallet>();
  scene->Bind<Label>();
  const auto board = New<Container>(&*scene);
  board->Bind<Wallet>().Named("purse");
  board->Bind<Shop>();

  // The board's own wallet has a name, so the look-up without one passes over it and goes up to
  // the scene.
  CHECK(board->TryResolve<Wallet>() == scene->TryResolve<Wallet>());
  CHECK(board->TryResolve<Wallet>("purse") != scene->TryResolve<Wallet>());
  CHECK(!scene->TryResolve<Wallet>("purse"));
  // A list takes only what the shop's own container holds. The scene's label is not in it,
  // although a single look-up for IName finds it from the board.
  CHECK(board->Resolve<Shop>().names.empty());
  CHECK(!board->Resolve<Shop>().card);
  CHECK(board->Resolve<Shop>().container == board);
  CHECK(board->Has<IName>());
  board->Bind<Label>();  // bound after the first look-up
  // The new binding enters the table at the next look-up and from then on hides the scene's label.
  CHECK(board->TryResolve<Label>() != scene->TryResolve<Label>());
}

TEST_CASE("errors name what is missing and who needs it") {
  const auto container = New<Container>();
  container->Bind<Shop>();
  container->Bind<Left>();
  container->Bind<Right>();
  // The wallet is asked for while the shop is being made, so the message names the shop.
  CHECK(ErrorOf([&] { container->Resolve<Shop>(); }) ==
        "(anonymous namespace)::Shop needs (anonymous namespace)::Wallet, which is not bound");
  // Asked for directly, with nothing being made, so the message has no asker.
  CHECK(ErrorOf([&] { container->Resolve<Wallet>("purse"); }) ==
        "(anonymous namespace)::Wallet \"purse\" is not bound");
  // Left is begun and asks for Right, which asks for Left again while that is still being made.
  // The innermost asker is the one named.
  CHECK(ErrorOf([&] { container->Resolve<Left>(); }) ==
        "(anonymous namespace)::Right needs (anonymous namespace)::Left, which is itself being made: one of "
        "them must "
        "look the other up with NeedLater");
  container->Bind<Wallet>();  // a failure spoils nothing
  CHECK(container->Resolve<Shop>().wallet);
}

TEST_CASE("a later need closes a circle") {
  const auto container = New<Container>();
  container->Bind<Boss>();
  Boss& boss = container->Resolve<Boss>();
  // The boss was made without a clerk; only the use fails, and the error still names Boss.
  CHECK(ErrorOf([&] { boss.clerk.Get(); }) ==
        "(anonymous namespace)::Boss needs (anonymous namespace)::Clerk, which is not bound");
  container->Bind<Clerk>();
  // This use makes the clerk, whose own need finds the finished boss.
  CHECK(boss.clerk->boss == &boss);
}

TEST_CASE("a product keeps its container, and the objects end with it") {
  Sweep();
  // Compared at the end: objects that kept each other alive would leave the count higher.
  const auto before = LivingObjects();
  {
    const auto scene = New<Container>();
    scene->Bind<Wallet>();
    Ptr<Shop> shop;
    Ref<Label> label;
    {
      const auto item = New<Container>(&*scene);
      item->Bind<Shop>();
      item->Bind<Label>();
      shop = item->Product<Shop>();
      label = item->TryResolve<Label>();
    }
    Sweep();
    // The item variable is gone, so only the shop still keeps the container, and through it the
    // label.
    CHECK(label);
    CHECK(shop->names.size() == 1);

    shop->container->UntieAll();  // ends what the objects hear and do, not them
    Sweep();
    // Untying also cuts the tie by which the shop keeps its container, so this holds only because
    // that tie is renewed.
    CHECK(label);
    shop = nullptr;
    Sweep();
    CHECK(!label);
  }
  Sweep();
  CHECK(LivingObjects() == before);
}

namespace {

template <char letter>
struct Manager final : Implements<IInitialize, IFixedStep, IDispose> {
  Manager() { diary += std::string("+") + letter; }
  void Initialize() override { diary += std::string("i") + letter; }
  void FixedStep(float) override {
    diary += std::string("f") + letter;
    // Comes between c and a in the order of calls, so a shows whether an error stops the rest.
    if (letter == 'b') Raise("b fails");
  }
  void Dispose() override { diary += std::string("d") + letter; }
};

}  // namespace

TEST_CASE_FIXTURE(World, "a container starts, steps and disposes its objects in order") {
  diary.clear();
  const auto scene = New<Container>();
  scene->Bind<Manager<'a'>>().Order(1);
  scene->Bind<Manager<'b'>>();
  scene->Bind<Label>();
  scene->Bind<Manager<'c'>>().Order(-1);
  scene->Start();
  // Objects are made in the order of binding; the order numbers count only for the calls.
  CHECK(diary == "+a+b+c");
  diary.clear();
  scene->Initialize();
  CHECK(diary == "icibia");
  diary.clear();
  Frame(fixedStep);
  // One frame of this length runs exactly one fixed step. The failure of b is reported and a is
  // still called.
  CHECK(diary == "fcfbfa");
  CHECK(TakeErrors().size() == 1);
  diary.clear();
  scene->Dispose();
  CHECK(diary == "dcdbda");
  Frame(fixedStep);
  CHECK(diary == "dcdbda");
}

namespace {

class Panel final : public Extends<Component, IName> {
 public:
  static void Describe(Description<Panel>);
  std::string Name() const override { return "panel"; }

  void OnInjected() override { coinsAtFirst = wallet ? wallet->coins : 0; }

  int width = 0;
  // Still -1 if OnInjected never ran, and 0 if it ran without a wallet.
  int coinsAtFirst = -1;
  Need<Wallet> wallet;
  Need<Card> card;
  NeedAll<IPrice> prices;
  NeedLater<Wallet> later;
};
DESCRIBE(Panel) { FIELD(width); }

}  // namespace

TEST_CASE("content can bind a component under its own class and its interfaces") {
  const auto panel = New<Panel>();
  const auto container = New<Container>();
  container->GiveDescribed(*panel).Named("top");
  // The static type is only Component here, yet the binding is found as Panel, because the
  // description tells the class.
  container->GiveDescribed(static_cast<Component&>(*panel));
  CHECK(container->Resolve<IName>("top").Name() == "panel");
  CHECK(container->TryResolve<Panel>() == panel);
}

TEST_CASE("the needs of a tree are filled when all of it stands, or stay empty") {
  const auto container = New<Container>();
  container->Bind<Wallet>();
  // Drops what earlier tests may have left, since the errors are counted below.
  TakeErrors();
  Ptr<Panel> panel, other;
  {
    Needs needs;
    panel = New<Panel>();
    CHECK(!panel->wallet);
    {
      // The innermost Needs takes the notes of this panel and ends without Fill, so its needs stay
      // empty for good.
      Needs others;
      other = New<Panel>();
    }
    needs.Fill(*container);
  }
  CHECK(panel->wallet->coins == 7);
  // Only the wallet has a price here, as no card is bound.
  CHECK(panel->prices.size() == 1);
  CHECK(panel->later->coins == 7);
  CHECK(!other->wallet);
  const auto errors = TakeErrors();
  // The missing card costs only that one need; those declared after it are filled all the same.
  REQUIRE(errors.size() == 1);
  CHECK(errors[0].find("Panel needs (anonymous namespace)::Card, which is not bound") != std::string::npos);
}

TEST_CASE("copies made through a container have their needs before they wake, others none") {
  const auto container = New<Container>();
  container->Bind<Wallet>();
  container->Bind<Card>("ace", container->Resolve<Wallet>());
  const Ptr<SceneObject> original = New<SceneObject>("original");
  original->Add<Panel>();
  CHECK(container->Instantiate(*original).Find<Panel>()->coinsAtFirst == 7);
  // Without a container OnInjected still runs, but finds no wallet.
  CHECK(Instantiate(*original).Find<Panel>()->coinsAtFirst == 0);
  Scenes::DestroyAll();
}
