#include <cstdio>

#include "platform/loop/command_line.h"

namespace {

// What can be asked of the program: one line each.
struct Options : platform::CommandLine {
  using CommandLine::CommandLine;
};

}  // namespace

int main(int count, char** words) {
  const Options options(count, words);
  if (options.HelpWanted()) {
    std::printf("./run starts the game. Options:\n%s", options.Help().c_str());
    return 0;
  }
  if (const std::string problem = options.Problem(); !problem.empty()) {
    std::fprintf(stderr, "%s; --help lists the options\n", problem.c_str());
    return 2;
  }
  return 0;
}
