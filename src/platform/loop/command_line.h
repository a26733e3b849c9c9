#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace platform {

// The words that the program was started with. A struct derives from it, and each of its fields takes its
// own words:
//   bool quiet = Switch("--quiet", "says nothing");
//   int frames = Count("--frames", "N", "ends after N frames", 0);
class CommandLine {
 public:
  CommandLine(int count, const char* const* words);

  bool HelpWanted() const { return helpWanted_; }
  const std::string& Help() const { return help_; }
  // The first thing that is wrong with the words; empty when nothing is.
  std::string Problem() const;

 protected:
  bool Switch(std::string_view name, std::string_view help);
  std::string Text(std::string_view name, std::string_view value, std::string_view help,
                   std::string otherwise = {});
  // Both take only what is above 0.
  int Count(std::string_view name, std::string_view value, std::string_view help, int otherwise);
  double Number(std::string_view name, std::string_view value, std::string_view help, double otherwise,
                double most);

 private:
  template <class T>
  T TakeNumber(std::string_view name, std::string_view wanted, T otherwise, T most);
  void AddHelp(std::string_view name, std::string_view value, std::string_view help);
  // The word after the name; both are taken out.
  bool TakeValue(std::string_view name, std::string& value);

  std::vector<std::string> words_;
  std::string help_, problem_;
  bool helpWanted_;
};

}  // namespace platform
