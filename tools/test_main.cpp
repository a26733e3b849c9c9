#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <cstdlib>
#include <ctime>

// The players live in UTC, wherever the developer does. Who needs another zone travels there.
int main(int argc, char** argv) {
  setenv("TZ", "UTC", 1);
  tzset();
  return doctest::Context(argc, argv).run();
}
