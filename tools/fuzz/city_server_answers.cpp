#include <cstdlib>

#include "fuzz.h"
#include "local/testing.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/frame.h"

using namespace platform;

// Behind signature and session: the first byte picks a method, the rest is its question. Afterwards the city
// must still open.
FUZZ(bytes) {
  if (bytes.empty()) return;
  const auto& answers = Vestra::CityAnswers::Entries();
  const JsonObject question = JsonObject::Parse(bytes.substr(1));
  question.Set("method",
               std::next(answers.begin(), static_cast<unsigned char>(bytes[0]) % answers.size())->first);
  {
    const auto city = New<Vestra::LocalCity>(InFolder(Folders().data, "city.json"));
    Vestra::CityCaller caller(New<Vestra::LocalCityServer>(city, std::string()));
    caller.Ask({question});
    if (!Fence([&] { caller.Open(); })) std::abort();
  }
  RunFrame(0);
}
