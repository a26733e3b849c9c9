#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class HttpMethod { Get, Post };

struct HttpHeader {
  std::string name;
  std::string value;
};

// The first value of a header, whatever the case of its name; empty when it is missing.
std::string_view FindHeader(const std::vector<HttpHeader>& headers, std::string_view name);

struct HttpQuestion {
  HttpMethod method = HttpMethod::Get;
  std::string target;  // path and query
  std::vector<HttpHeader> headers;
  std::string body;
};

struct HttpAnswer {
  int status = 200;
  std::string message = "OK";
  std::vector<HttpHeader> headers;
  std::string body;

  bool IsSuccess() const { return (status >= 200 && status < 300) || status == 304; }
};

// Where a request goes: "https://host:port/path?query".
struct HttpAddress {
  std::string scheme;  // in small letters
  std::string host;    // in small letters, an IPv6 address without its brackets
  std::string port;    // in digits, never empty
  std::string target;  // path and query, fit to be sent: begins with "/" and holds no blank

  // None when the text is no absolute address, or names a user.
  static std::optional<HttpAddress> Parse(std::string_view text);

  std::string HostAndPort() const;  // as the Host header has it
};

// What a log line may show of an address: its query can hold tokens and keys.
std::string_view WithoutQuery(std::string_view address);

// The value of a name in "path?name=value&other=2", with its escapes resolved.
std::optional<std::string> QueryValue(std::string_view target, std::string_view name);

std::string EscapeForQuery(std::string_view text);
std::string Unescape(std::string_view text);  // a broken escape stays as it is

}  // namespace platform
