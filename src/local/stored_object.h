#pragma once

#include <string>

#include "platform/data/json_object.h"
#include "platform/loop/task.h"

namespace Vestra {

// A JSON object in a file of its own. Changes set out for the file at the end of their frame.
class StoredObject final : public platform::Counted {
 public:
  // A copy stands in for a file that is missing or damaged; without both it begins as `start`. Damaged files
  // are kept beside it. So are those without the section that all of this kind have: a player may have copied
  // another one to this place. A shared one belongs to several programs.
  StoredObject(std::string file, std::string section, platform::JsonObject start, bool shared = false);
  ~StoredObject() override;  // waits for a write that is under way

  // Turns are short. Another program that keeps one for longer than this has stopped in its middle.
  class Busy : public platform::Error {
   public:
    using Error::Error;
  };
  static inline double patience = 3;  // seconds

  const platform::JsonObject content;

  bool WasLost() const { return wasLost_; }  // there were files, and none could be read

  void Become(const platform::JsonObject& other);
  void HasChanged();
  bool IsSaved() const;  // no change waits for the disk
  void Save();           // returns when everything is in the file

  // Programs use a shared file in turns: each begins with what the others have left there, and ends with its
  // own changes in the file.
  class Turn {
   public:
    explicit Turn(StoredObject& stored);  // raises Busy
    ~Turn();
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    // Before anybody hears that something is done. When the file can't be written this raises, and nothing
    // is.
    void Keep();

   private:
    StoredObject& stored_;
    std::string before_;
    int lock_ = -1;
  };

 private:
  int TakeLock();
  bool Read();
  platform::Task<> SaveSoon();
  void Write();

  std::string file_, section_;
  bool shared_;
  std::uint64_t lastWrite_ = 0;
  bool changed_ = false, wasLost_ = false;
  bool isBusy_ = false;  // as it was at the last turn
};

// A member that is a map or a list. One that is missing, or of another kind, is made anew.
platform::JsonObject SectionOf(const platform::JsonObject& object, std::string_view name);
platform::JsonArray ListOf(const platform::JsonObject& object, std::string_view name);

// Lists of ids, in which each stands once.
void AddId(const platform::JsonArray& ids, int id);
bool RemoveId(const platform::JsonArray& ids, int id);
// The object in a list whose member holds this number.
std::optional<platform::JsonObject> FindIn(const platform::JsonArray& list, std::string_view member,
                                           int number);

}  // namespace Vestra
