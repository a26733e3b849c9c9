/*
 * Checks the lifetime rules of counted objects: what a Ptr keeps, when a Ref turns empty, when
 * destructors run and when ties are cut. Objects that lose their last Ptr stay in place until
 * Sweep, so the tests drop pointers, sweep, and then compare a diary or counter that outlives the
 * objects. The count of living objects, the list of errors and the log listeners are shared by the
 * whole program, so tests that look at them clear them or note their state first. The last tests
 * cover raising constructors, objects made on another thread, and the fence around uncaught
 * errors.
 */
#include "platform/object/counted.h"

#include <doctest/doctest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "platform/object/errors.h"

using namespace platform;

namespace {

struct IGreeter {
  virtual std::string Greet() = 0;
};

struct Person : Counted, IGreeter {
  explicit Person(std::vector<std::string>& diary, std::string name) : diary(diary), name(name) {}
  ~Person() override { diary.push_back(name + " destroyed"); }
  std::string Greet() override { return "I am " + name; }

  // A reference, written to by the destructor: the vector must outlive the Sweep that destroys the
  // person.
  std::vector<std::string>& diary;
  std::string name;
  Ptr<Person> friendly;
  Ref<Person> known;
};

struct Note : Tie {
  Note(Counted& owner, int& count) : count(count) { TieTo(owner); }
  void OnCut() override { ++count; }
  int& count;
};

}  // namespace

TEST_CASE("an object that nobody keeps ends with its frame") {
  std::vector<std::string> diary;
  const std::size_t before = LivingObjects();
  Ptr<Person> anna = New<Person>(diary, "Anna");
  Ref<IGreeter> greeter = anna;
  Ref<Person> person = anna;
  Person& plain = *anna;

  // The last Ptr is gone, but the object lives until Sweep: the plain reference and both Refs
  // still reach it.
  anna = nullptr;
  CHECK(plain.name == "Anna");
  CHECK(greeter->Greet() == "I am Anna");
  SUBCASE("taken up again in time, it stays") {
    anna = plain;
    Sweep();
    CHECK(diary.empty());
    CHECK(person == anna);
    anna = nullptr;
  }
  Sweep();
  CHECK(diary == std::vector<std::string>{"Anna destroyed"});
  CHECK(!greeter);
  CHECK(!person);
  CHECK_THROWS_AS(greeter->Greet(), Error);
  CHECK(LivingObjects() == before);  // memory that references watch does not count
}

TEST_CASE("those who go together end before the first is destroyed") {
  std::vector<std::string> diary;
  {
    Ptr<Person> anna = New<Person>(diary, "Anna");
    anna->friendly = New<Person>(diary, "Ben");
    // The way back is a Ref, which doesn't keep Anna. With a Ptr here the two would keep each
    // other.
    anna->friendly->known = anna;
  }
  Sweep();
  CHECK(diary == std::vector<std::string>{"Anna destroyed", "Ben destroyed"});
}

TEST_CASE("who was taken up by one that goes in the same frame ends before he is destroyed") {
  std::vector<std::string> diary;
  // The Ptr that New returns is gone at the end of this line. The reference stays good until
  // Sweep.
  Person& anna = *New<Person>(diary, "Anna");
  Person& ben = *New<Person>(diary, "Ben");
  anna.friendly = ben;
  const Ref<Person> known = ben;
  Sweep();
  CHECK(diary == std::vector<std::string>{"Anna destroyed", "Ben destroyed"});
  CHECK(!known);
}

TEST_CASE("a destructor may keep its own object for a moment") {
  struct Tidy : Counted {
    explicit Tidy(int& count) : count(count) {}
    ~Tidy() override {
      End(*this);
      ++count;
    }
    int& count;
  };
  int count = 0;
  New<Tidy>(count);
  Sweep();
  CHECK(count == 1);
}

TEST_CASE("an error at the end of one tie spares the others") {
  struct Sore : Tie {
    explicit Sore(Counted& owner) { TieTo(owner); }
    void OnCut() override { Raise("ouch"); }
  };
  // Drops errors left by earlier tests, so that the last check finds "ouch" alone.
  TakeErrors();
  int cuts = 0;
  {
    struct Owner : Counted {};
    const Ptr<Counted> owner = New<Owner>();
    New<Sore>(*owner);
    New<Note>(*owner, cuts);
  }
  Sweep();
  CHECK(cuts == 1);
  CHECK(TakeErrors() == std::vector<std::string>{"ouch"});
}

TEST_CASE("an ended object stays readable for those who keep it, and its ties are cut once") {
  std::vector<std::string> diary;
  int cuts = 0;
  Ptr<Person> anna = New<Person>(diary, "Anna");
  const Ref<Person> known = anna;
  const Ptr<Note> note = New<Note>(*anna, cuts);
  New<Note>(*anna, cuts);
  note->Cut();
  // The second Cut must not call OnCut again: the counter stays at 1, and ending Anna adds only
  // the other note.
  note->Cut();
  CHECK(cuts == 1);
  End(*anna);
  CHECK(cuts == 2);
  CHECK(!known);
  CHECK(anna->name == "Anna");
  New<Note>(*anna, cuts);
  CHECK(cuts == 3);  // whoever is tied to an ended object ends at once
  anna = nullptr;
  // Destroys Anna while the diary she writes to still exists.
  Sweep();
}

TEST_CASE("a base class can be given what New makes") {
  struct Letter : Counted {
    explicit Letter(Ptr<Counted> enclosed) : enclosed(std::move(enclosed)) {}
    Ptr<Counted> enclosed;
  };
  struct Parcel : Letter {
    // The inner New gives a Ptr<Letter>, which must turn into the Ptr<Counted> that the
    // constructor takes.
    Parcel() : Letter(New<Letter>(New<Letter>(nullptr))) {}
  };
  CHECK(New<Parcel>()->enclosed);
  Sweep();
}

TEST_CASE("an object whose constructor raises leaves nothing behind") {
  struct Failing : Counted {
    Failing() { Raise("no luck with {}", 7); }
  };
  // Clears what earlier tests left, which would otherwise be counted in before and vanish by the
  // second Sweep.
  Sweep();
  const std::size_t before = LivingObjects();
  CHECK_THROWS_WITH(New<Failing>(), "no luck with 7");
  Sweep();
  CHECK(LivingObjects() == before);
}

TEST_CASE("a program that makes its objects on another thread is ended") {
  struct Lost : Counted {};
  // The expected result is an abort, so it happens in a child process and the parent reads how
  // that ended.
  const pid_t program = fork();
  if (program == 0) {
    // Takes away the handler that doctest sets for this signal, so that the child dies by SIGABRT
    // itself.
    std::signal(SIGABRT, SIG_DFL);
    std::thread([] { New<Lost>(); }).join();
    // Reached only if nothing aborted. It leaves without running the rest of the tests a second
    // time in the child.
    _exit(0);
  }
  int end = 0;
  REQUIRE(waitpid(program, &end, 0) == program);
  CHECK((WIFSIGNALED(end) && WTERMSIG(end) == SIGABRT));
}

TEST_CASE("a fence logs what nobody caught, with the stack of its origin") {
  TakeErrors();
  // Static, because the listener captures nothing and could not reach a local variable.
  static std::string stack;
  const LogListener listener = [](void*, const LogLine& line) { stack = line.stack; };
  AddLogListener(listener, nullptr);
  CHECK_FALSE(Fence([] { Raise("lost a {}", "hat"); }));
  RemoveLogListener(listener, nullptr);
  CHECK(TakeErrors() == std::vector<std::string>{"lost a hat"});
  CHECK(stack.find("Raise") != std::string::npos);
}
