#include "city/net/signed_text.h"

#include "city/net/network.h"
#include "city/net/network_controller.h"
#include "platform/net/http_request.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view beforeSignature = R"({"sig":")", beforePayload = R"(","payload":)";
constexpr std::size_t signatureLength = 32;
constexpr std::size_t signatureStart = beforeSignature.size();
constexpr std::size_t payloadStart = signatureStart + signatureLength + beforePayload.size();

std::string Sign(std::string_view payload) {
  return NetworkController::CalchHash(Vestra::Settings::Get().ProductionAppKey + std::string(payload));
}

// For the developers: all that came.
std::string ExtendedText(const HttpAnswer& answer) {
  std::string text = Format("\nstatus code:{}\nmessage:{}\n", answer.status, answer.message);
  for (const HttpHeader& header : answer.headers) text += Format("\n{}: {}", header.name, header.value);
  return text + "\nResponse:" + answer.body;
}

SignedAnswer Unreadable(std::string_view why, const HttpAnswer& answer) {
  return {New<ServerError>(std::string(why) + ExtendedText(answer)), {}};
}

Ptr<NetworkError> ReadRefusal(const JsonObject& refusal) {
  return New<ServerError>(refusal.GetText("message"), refusal.GetInt("code"), refusal.GetObject("data"));
}

}  // namespace

std::optional<JsonObject> ParseObject(std::string_view text) {
  try {
    return JsonObject::Parse(text);
  } catch (const Error&) {
    return {};
  }
}

std::string SignedText(const std::string& payload) {
  return std::string(beforeSignature).append(Sign(payload)).append(beforePayload).append(payload).append("}");
}

SignedAnswer ReadSignedAnswer(const HttpRequest& answered) {
  const HttpAnswer& answer = answered.Answer();
  const std::string text = Network::EncryptData(answer.body);
  if (text.size() < signatureStart + signatureLength) {
    return Unreadable("Cannot extract signature (response is too short to be valid).", answer);
  }
  if (text.size() <= payloadStart) return Unreadable("Can't get payload.", answer);

  const std::string_view payload =
      std::string_view(text).substr(payloadStart, text.size() - payloadStart - 1);
  if (std::string_view(text).substr(signatureStart, signatureLength) != Sign(payload)) {
    if (answer.status != 200 || Network::IsResponseError(answer.body))
      return Unreadable("Response hash calculation failed.", answer);
    return {New<ProxyResponce>(
                "Cannot understand server responce. Most likely response was sent by some external server." +
                ExtendedText(answer)),
            {}};
  }

  const auto content = ParseObject(payload);
  if (!content) {
    return Unreadable(
        "Server response successfully passed hash calculation validation (means is signed correctly), "
        "however "
        "response json cannot be deserialized. This indicates that server signed off corrupted (on server "
        "side) data string.",
        answer);
  }
  if (const auto refusal = content->GetObject("exception")) return {ReadRefusal(*refusal), {}};
  if (const auto response = content->GetObject("response")) return {{}, *response};
  return Unreadable("Doesn't include \"response\" key.", answer);
}

}  // namespace Ostrel
