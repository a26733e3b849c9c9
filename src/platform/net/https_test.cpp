/*
 * Checks that a request gives up on a server whose certificate is signed only by itself, and does
 * so before it sends its question. Impostor plays that server for one caller on its own thread,
 * while the test lets frames pass on the main thread. The two share wasAsked, which the test reads
 * only after the destructor has joined the thread.
 */
#include <arpa/inet.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "platform/loop/world.h"
#include "platform/net/http_request.h"
#include "platform/net/testing.h"

namespace platform {

namespace {

// A secure server for one caller, whose certificate nobody has signed but itself.
class Impostor {
 public:
  // It notes whether it was asked anything; read that when it has gone.
  explicit Impostor(bool& wasAsked) : listener_(socket(AF_INET, SOCK_STREAM, 0)), wasAsked_(wasAsked) {
    // Port 0 again lets the system choose, and getsockname reads the choice back for the request's
    // address.
    sockaddr_in here{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof here;
    REQUIRE(bind(listener_, reinterpret_cast<sockaddr*>(&here), size) == 0);
    REQUIRE(listen(listener_, 1) == 0);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&here), &size);
    port = ntohs(here.sin_port);
    thread_ = std::thread([this] { Serve(); });
  }
  ~Impostor() {
    thread_.join();
    close(listener_);
  }

  int port;

 private:
  void Serve() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    // Issuer and subject are the same name, and the key signs its own certificate below.
    X509_set_issuer_name(certificate, name);
    // Valid from a minute ago until an hour from now, so the dates give no reason to refuse it.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_sign(certificate, key, EVP_sha256());

    SSL_CTX* context = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(context, certificate);
    SSL_CTX_use_PrivateKey(context, key);
    SSL* secure = SSL_new(context);
    const int caller = accept(listener_, nullptr, nullptr);
    SSL_set_fd(secure, caller);
    char question[64];
    // True only if the handshake succeeds and at least one byte of the question is read after it.
    wasAsked_ = SSL_accept(secure) == 1 && SSL_read(secure, question, sizeof question) > 0;
    SSL_free(secure);
    close(caller);
    SSL_CTX_free(context);
    X509_free(certificate);
    EVP_PKEY_free(key);
  }

  int listener_;
  bool& wasAsked_;
  std::thread thread_;
};

}  // namespace

TEST_CASE_FIXTURE(World, "a server that nobody vouches for is told nothing") {
  // Starts as true, so the check at the end passes only if the server's thread has run and written
  // false.
  bool wasAsked = true;
  {
    Impostor impostor(wasAsked);
    const auto request = New<HttpRequest>(Format("https://localhost:{}/secret", impostor.port));
    request->Send();
    FramesUntil(*this, [&] { return request->IsDone(); });
    CHECK(request->State() == HttpState::Error);
    CHECK(request->ErrorText().contains("certificate"));
  }
  CHECK_FALSE(wasAsked);
}

}  // namespace platform
