/*
 * Takes web addresses and queries apart and writes them in the form that HTTP wants.
 * HttpAddress::Parse splits a text into scheme, host, port and target, checks each and escapes
 * what the request line cannot hold; HostAndPort joins two of them again for the Host header.
 * QueryValue and Unescape read the escapes that EscapeForQuery writes. Nothing here raises on bad
 * input: it gives none, or leaves the text as it is.
 */
#include "platform/net/http_message.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "platform/text/format.h"
#include "platform/text/texts.h"

namespace platform {

namespace {

bool IsLetterOrDigit(char sign) {
  return (Small(sign) >= 'a' && Small(sign) <= 'z') || (sign >= '0' && sign <= '9');
}

void AppendEscaped(std::string& text, char sign) {
  constexpr std::string_view digits = "0123456789ABCDEF";
  // A char can be negative, which would give a negative index into the digits.
  const auto byte = static_cast<unsigned char>(sign);
  text += '%';
  text += digits[byte >> 4];
  text += digits[byte & 15];
}

// Expects the place of the "%". Both digits must be there and be read: "%4" and "%4G" give none,
// "%41" gives "A".
std::optional<char> ReadEscape(std::string_view text, std::size_t at) {
  if (at + 2 >= text.size()) return {};
  unsigned value = 0;
  const char* end = text.data() + at + 3;
  const auto read = std::from_chars(text.data() + at + 1, end, value, 16);
  if (read.ec != std::errc() || read.ptr != end) return {};
  return static_cast<char>(value);
}

// Blanks, line breaks and letters beyond ASCII would break the request's first line.
std::string FitToBeSent(std::string_view target) {
  std::string fit;
  for (const char sign : target) {
    // A "%" passes unchanged, so escapes already in the address are not escaped twice: "/a b%20c"
    // becomes "/a%20b%20c".
    if (sign > ' ' && sign < 127) {
      fit += sign;
    } else {
      AppendEscaped(fit, sign);
    }
  }
  return fit;
}

// Since "@" is not among these signs, an address that names a user is refused. The colon is there
// for IPv6.
bool IsHost(std::string_view host) {
  return !host.empty() && std::ranges::all_of(host, [](char sign) {
    return IsLetterOrDigit(sign) || sign == '.' || sign == '-' || sign == '_' || sign == ':';
  });
}

// An empty text, signs after the digits, 0 and numbers from 65536 on are refused.
bool IsPort(std::string_view port) {
  unsigned number = 0;
  const auto read = std::from_chars(port.data(), port.data() + port.size(), number);
  return read.ec == std::errc() && read.ptr == port.data() + port.size() && number > 0 && number < 65536;
}

std::string_view UsualPort(std::string_view scheme) {
  return scheme == "https" || scheme == "wss" ? "443" : "80";
}

}  // namespace

// The result points into the headers, so they must outlive it.
std::string_view FindHeader(const std::vector<HttpHeader>& headers, std::string_view name) {
  const auto found = std::ranges::find_if(
      headers, [&](const HttpHeader& header) { return EqualInAnyCase(header.name, name); });
  return found == headers.end() ? std::string_view() : std::string_view(found->value);
}

std::optional<HttpAddress> HttpAddress::Parse(std::string_view text) {
  const std::size_t schemeEnd = text.find("://");
  if (schemeEnd == std::string_view::npos) return {};
  HttpAddress address;
  address.scheme = InSmallAscii(text.substr(0, schemeEnd));
  constexpr std::array known{"http", "https", "ws", "wss"};
  if (std::ranges::find(known, address.scheme) == known.end()) return {};

  text.remove_prefix(schemeEnd + 3);
  const std::size_t hostEnd = std::min(text.find_first_of("/?#"), text.size());
  std::string_view host = text.substr(0, hostEnd);
  std::string_view target = text.substr(hostEnd);
  std::string_view port = UsualPort(address.scheme);
  // The colons inside an IPv6 address are no port, so the search for one starts at the closing
  // bracket. In "[::1]:8080" that is at 4, and the colon at 5 begins the port. A bracket that is
  // never closed gives none.
  const std::size_t bracket = host.starts_with('[') ? host.find(']') : 0;
  if (bracket == std::string_view::npos) return {};
  if (const std::size_t colon = host.find(':', bracket); colon != std::string_view::npos) {
    port = host.substr(colon + 1);
    host = host.substr(0, colon);
  }
  if (bracket > 0) {
    // Nothing may stand between the bracket and the port: "[::1]x" has 6 signs where 5 are
    // allowed.
    if (host.size() != bracket + 1) return {};
    host = host.substr(1, bracket - 1);
  }
  if (!IsHost(host) || !IsPort(port)) return {};

  address.host = InSmallAscii(host);
  address.port = port;
  target = target.substr(0, target.find('#'));
  address.target = FitToBeSent(target);
  if (!address.target.starts_with('/')) address.target.insert(0, "/");
  return address;
}

std::string HttpAddress::HostAndPort() const {
  const std::string name = host.find(':') == std::string::npos ? host : "[" + host + "]";
  return port == UsualPort(scheme) ? name : name + ":" + port;
}

std::string_view WithoutQuery(std::string_view address) { return address.substr(0, address.find('?')); }

// The first pair of that name wins. A name without "=" gives an empty text, which differs from
// none.
std::optional<std::string> QueryValue(std::string_view target, std::string_view name) {
  // Stands on the "?" or "&" before the pair that is read next.
  std::size_t at = target.find('?');
  while (at != std::string_view::npos) {
    const std::size_t end = target.find('&', at + 1);
    const std::string_view pair = target.substr(at + 1, end == std::string_view::npos ? end : end - at - 1);
    const std::size_t equals = std::min(pair.find('='), pair.size());
    if (Unescape(pair.substr(0, equals)) == name) {
      return Unescape(pair.substr(std::min(equals + 1, pair.size())));
    }
    at = end;
  }
  return {};
}

std::string EscapeForQuery(std::string_view text) {
  std::string escaped;
  for (const char sign : text) {
    if (IsLetterOrDigit(sign) || sign == '-' || sign == '_' || sign == '.' || sign == '~') {
      escaped += sign;
    } else {
      AppendEscaped(escaped, sign);
    }
  }
  return escaped;
}

// A "+" becomes a blank, as forms write it. EscapeForQuery writes a real plus as "%2B", so it
// comes back unharmed.
std::string Unescape(std::string_view text) {
  std::string plain;
  for (std::size_t at = 0; at < text.size(); ++at) {
    if (text[at] == '+') {
      plain += ' ';
    } else if (const auto sign = text[at] == '%' ? ReadEscape(text, at) : std::nullopt) {
      plain += *sign;
      // The loop itself steps over the third sign of the escape.
      at += 2;
    } else {
      plain += text[at];
    }
  }
  return plain;
}

}  // namespace platform
