/*
 * Tries the file functions on real files in the device's folders, first in plain use, then when
 * the disk fails or the program dies. Failures come from SetRoomForFiles and SetFaultOfDisk, or
 * from a forked child that is killed or ends halfway. These settings and the waiting files belong
 * to the whole process, so a test that sets a limit or a fault lifts it again. After a child has
 * died, the parent calls FinishWaitingFiles and looks at what is left on the disk.
 */
#include "platform/files/files.h"

#include <doctest/doctest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <map>

#include "platform/files/folders.h"
#include "platform/files/waiting_files.h"
#include "platform/loop/frame.h"
#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("files and folders") {
  const std::string folder = InFolder(Folders().data, "a/b");
  const std::string path = InFolder(folder, "note.txt");
  CHECK(!FileExists(path));
  CHECK(FilesIn(folder).empty());
  CHECK_THROWS_WITH_AS(ReadFile(path), doctest::Contains("note.txt"), Error);

  WriteFile(path, "first, and longer");
  // Shorter than the content before it, so a tail of the old text would show up in the check
  // below.
  WriteFile(path, "second");
  WriteFile(InFolder(folder, "empty"), "");
  CreateFolder(InFolder(folder, "c/d"));
  CHECK(ReadFile(path) == "second");
  CHECK(ReadFile(InFolder(folder, "empty")) == "");
  CHECK(FilesIn(folder) == std::vector<std::string>{"empty", "note.txt"});
  CHECK(FoldersIn(folder) == std::vector<std::string>{"c"});
  CHECK((DateTime::UtcNow() - LastWriteTime(path)).TotalSeconds() < 60);

  CHECK_THROWS_AS(ReadFile(folder), Error);
  // A folder in the way, or a file where a folder should be, raises at once.
  CHECK_THROWS_AS(WriteFile(folder, "over a folder"), Error);
  CHECK_THROWS_AS(WriteFile(path + "/below a file", ""), Error);
  CHECK(DeleteFile(path));
  CHECK(!DeleteFile(path));
  CHECK(DeleteFolder(Folders().data));
  CHECK(!DeleteFolder(Folders().data));
}

TEST_CASE("on a full disk the old file stays whole, and what must be kept waits for room") {
  const std::string folder = InFolder(Folders().data, "full");
  const std::string save = InFolder(folder, "save"), note = InFolder(folder, "note");
  WriteFile(save, "old");
  // New content is first written beside the old file, under the name with ".new". This link leads
  // that write to /dev/full, where writing fails for want of space, so a real error of the system
  // is tested and not only the simulated one.
  REQUIRE(symlink("/dev/full", (save + ".new").c_str()) == 0);
  CHECK_THROWS_AS(WriteFile(save, "new"), Error);
  CHECK(IsDiskFull());
  CHECK(WriteWaitingFiles());  // nobody has asked to keep it
  CHECK_FALSE(IsDiskFull());

  // "old" has 3 bytes and "fits" has 4, so they find room; "newer", "newest" and "too long" have
  // 5, 6 and 8 and must wait.
  SetRoomForFiles(4);
  CHECK_FALSE(KeepFile(save, "newer"));
  // Takes the place of "newer", which waits under the same path and is not seen again.
  CHECK_FALSE(KeepFile(save, "newest"));
  CHECK_FALSE(KeepFile(note, "too long"));
  CHECK_FALSE(WriteWaitingFiles());
  CHECK(IsDiskFull());
  CHECK(ReadFile(save) == "old");
  CHECK(FilesIn(folder) == std::vector<std::string>{"save"});

  // The test case runs anew from its top for each subcase, and each changes what is expected once
  // there is room.
  std::map<std::string, std::string> expected{{"save", "newest"}};
  SUBCASE("it is written later") { expected["note"] = "too long"; }
  SUBCASE("a small one runs ahead of no other") {
    // Four bytes would fit, but the save came first and still waits. Written now, the note could
    // be on the disk without the save that belongs to it.
    CHECK_FALSE(KeepFile(note, expected["note"] = "fits"));
    CHECK(FilesIn(folder) == std::vector<std::string>{"save"});
  }
  // Deleting also drops the content that waits; otherwise the note would appear as soon as there
  // is room.
  SUBCASE("it is deleted") { DeleteFile(note); }
  SUBCASE("its folder is deleted") { DeleteFolder(folder), expected.clear(); }
  SetRoomForFiles({});
  CHECK(WriteWaitingFiles());
  CHECK_FALSE(IsDiskFull());
  std::map<std::string, std::string> found;
  for (const std::string& name : FilesIn(folder)) found[name] = ReadFile(InFolder(folder, name));
  CHECK(found == expected);
  DeleteFolder(folder);
}

TEST_CASE("on a disk that is locked, what must be kept waits too") {
  const std::string save = InFolder(Folders().data, "save");
  WriteFile(save, "old");
  // With each of these reasons the disk itself is taken to be out of reach, so KeepFile answers
  // false and does not raise.
  for (const int reason : {EROFS, EIO, EACCES, EPERM, ESTALE, ENOTCONN, ENODEV, ENXIO, ETIMEDOUT}) {
    CAPTURE(reason);
    SetFaultOfDisk(reason);
    // WriteFile leaves nothing waiting when it fails, so the disk doesn't count as locked yet.
    CHECK_THROWS_AS(WriteFile(save, "not worth keeping"), Error);
    CHECK_FALSE(IsDiskLocked());
    // Differs in each round, so the content of an earlier round can't pass for this one.
    const std::string content = std::to_string(reason);
    CHECK_FALSE(KeepFile(save, content));
    CHECK_FALSE(WriteWaitingFiles());
    CHECK(IsDiskLocked());
    CHECK_FALSE(IsDiskFull());
    SetFaultOfDisk(0);
    CHECK(WriteWaitingFiles());
    CHECK_FALSE(IsDiskLocked());
    CHECK(ReadFile(save) == content);
  }
  // EINVAL is none of the reasons above: waiting would not help, so KeepFile raises.
  SetFaultOfDisk(EINVAL);
  CHECK_THROWS_AS(KeepFile(save, "a fault of the program"), Error);
  SetFaultOfDisk(0);
}

TEST_CASE("a file that is locked for itself holds up no other") {
  const std::string closed = InFolder(Folders().data, "closed"), open = InFolder(Folders().data, "open");
  SetFaultOfDisk(EACCES);
  CHECK_FALSE(KeepFile(closed, "waits"));
  SetFaultOfDisk(0);
  CreateFolder(closed);  // nothing can take its place
  // Unlike on a full disk, a file that can be written goes ahead of the one that waits.
  CHECK(KeepFile(open, "written"));
  CHECK(ReadFile(open) == "written");
  CHECK(IsDiskLocked());
  DeleteFolder(closed);
  CHECK(WriteWaitingFiles());
}

TEST_CASE("files that have waited for room are there together, whenever the program is killed") {
  const std::string paths[] = {InFolder(Folders().data, "purse"), InFolder(Folders().data, "goods")};
  // With no room both files have to wait, and WriteWaitingFiles then writes them as one group. The
  // number at the end of the content tells which payment a file comes from.
  const auto pay = [&](int deed) {
    SetRoomForFiles(0);
    for (const std::string& path : paths) KeepFile(path, std::string(20'000, 'a') + std::to_string(deed));
    SetRoomForFiles({});
    WriteWaitingFiles();
  };
  // One payment is timed, so that the kills below fall while the child is writing, on a slow disk
  // as on a fast one.
  const double start = RealTime();
  pay(0);
  const double writing = RealTime() - start;

  constexpr int rounds = 60;
  for (int round = 0; round < rounds; ++round) {
    const pid_t writer = fork();
    if (writer == 0) {
      for (int deed = 1;; ++deed) pay(deed);
    }
    // The kill comes after 2 payments' time in the first round and after 2 + 3 * 59 / 60 = 4.95 in
    // the last, so it hits many different moments.
    usleep(static_cast<useconds_t>(writing * 1e6 * (2 + 3. * round / rounds)));
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    // Completes from the disk what the child had begun; until then the two files may differ.
    FinishWaitingFiles();
    REQUIRE(ReadFile(paths[0]) == ReadFile(paths[1]));
  }
}

TEST_CASE("files that belong together stay together when the disk goes away while they are written") {
  const std::string paths[] = {InFolder(Folders().data, "purse"), InFolder(Folders().data, "goods"),
                               InFolder(Folders().data, "town")};
  const auto pay = [&](const std::string& deed) {
    SetFaultOfDisk(EIO);
    for (const std::string& path : paths) KeepFile(path, deed);
    SetFaultOfDisk(0);
  };
  const auto areTogether = [&](const std::string& deed) {
    return std::ranges::all_of(paths, [&](const std::string& path) { return ReadFile(path) == deed; });
  };
  pay("old");
  REQUIRE(WriteWaitingFiles());
  constexpr int deeds = 8;  // each file and the list is written and renamed
  // Three files and the list make 4 * 2 = 8 deeds. With 0 to 7 allowed the fault strikes on the
  // way; with 8 all is written, and only then may the child report success.
  for (int before = 0; before <= deeds; ++before) {
    CAPTURE(before);
    if (const pid_t dying = fork(); dying == 0) {
      pay("new");
      SetFaultOfDisk(EIO, before);
      // Passes the answer on as the exit code. It also skips the destructors of statics, one of
      // which would delete the temporary home that the parent still uses.
      _exit(WriteWaitingFiles());
    } else {
      int isWritten = 0;
      waitpid(dying, &isWritten, 0);
      CHECK((isWritten != 0) == (before == deeds));
    }
    FinishWaitingFiles();
    CHECK((areTogether("old") || areTogether("new")));

    // The same fault again, but in a process that lives on and still has the waiting contents in
    // memory.
    pay("new");
    SetFaultOfDisk(EIO, before);
    WriteWaitingFiles();
    SetFaultOfDisk(0);
    KeepFile(paths[0], "old");  // it is back, and he plays on
    // Brings all the files back to "old", from which the next round starts.
    for (const std::string& path : paths) KeepFile(path, "old");
    CHECK(areTogether("old"));
    CHECK_FALSE(IsDiskLocked());
  }
}

TEST_CASE("waiting files that can't take their places are told of, and hold up no start") {
  // The list names files below the home, one on each line. "taken" has its new content ready but a
  // folder in its place, and "none" has no new content. One error is noted in all, and the list
  // goes, so that the same failure doesn't come back at each start.
  const std::string list = InFolder(Folders().home, "ready_files.txt"), taken = Folders().home + "/taken";
  CreateFolder(taken);
  WriteFile(taken + ".new", "a file where a folder is");
  WriteFile(list, "taken\nnone\n");
  FinishWaitingFiles();
  CHECK(TakeErrors().size() == 1);
  CHECK_FALSE(FileExists(list));
}

TEST_CASE("a name from outside stays in its folder") {
  // Going up is allowed as long as the path ends inside the folder; the answer has the detour
  // taken out.
  CHECK(InFolder("/data", "a/../b.txt") == "/data/b.txt");
  for (const char* name : {"../secret", "a/../../secret", "/etc/passwd", "..", ""}) {
    CAPTURE(name);
    CHECK_THROWS_AS(InFolder("/data", name), Error);
  }
}

TEST_CASE("a file that is being written when the program is killed holds the old or the new content") {
  const std::string path = InFolder(Folders().data, "save");
  // Length and letter both differ, so a file that is cut or mixed equals neither.
  const std::string contents[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
  const double start = RealTime();
  for (const std::string& content : contents) WriteFile(path, content);
  const double writing = (RealTime() - start) / 2;

  constexpr int rounds = 40;
  for (int round = 0; round < rounds; ++round) {
    const std::string before = ReadFile(path);
    const pid_t writer = fork();
    if (writer == 0) {
      // Starts with the content that the file does not hold, so the first write is sure to change
      // it and end the parent's wait.
      for (int i = before == contents[0];; ++i) WriteFile(path, contents[i % 2]);
    }
    while (ReadFile(path) == before) usleep(100);
    // The child has now finished one write and goes on with the next. The kill comes between 0 and
    // 39/40 of a write's time later, to hit that one at different points.
    usleep(static_cast<useconds_t>(writing * 1e6 * round / rounds));
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    const std::string after = ReadFile(path);
    REQUIRE((after == contents[0] || after == contents[1]));
  }
}
