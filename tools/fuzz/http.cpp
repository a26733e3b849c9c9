#include <algorithm>

#include "fuzz.h"
#include "platform/net/http_reader.h"

using namespace platform;

// The first byte chooses between answers and questions, and how long the pieces are in which the rest
// arrives.
FUZZ(bytes) {
  if (const auto address = HttpAddress::Parse(bytes)) {
    if (address->target.find_first_of(" \r\n") != std::string::npos) std::abort();  // it must stay one line
    WriteQuestion({}, *address);
  }
  if (bytes.empty()) return;
  const auto first = static_cast<unsigned char>(bytes.front());
  const bool answers = first & 1;
  const std::size_t length = first / 2 % 32 + 1;
  HttpReader reader(answers ? HttpReader::Reads::Answer : HttpReader::Reads::Question, 1 << 20);
  for (bytes.remove_prefix(1); !bytes.empty(); bytes.remove_prefix(std::min(length, bytes.size()))) {
    reader.Take(bytes.substr(0, length));
  }
  reader.TakeEnd();
  if (!reader.IsDone()) return;
  if (answers) {
    reader.TakeAnswer();
  } else {
    reader.AsksForWebSocket();
    QueryValue(reader.TakeQuestion().target, "a");
  }
}
