#pragma once

#include "app/main_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "core/time/time_manager.h"
#include "local/city/city_server.h"
#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"
#include "platform/scenes/application.h"

namespace Ostrel {

// Notes which methods reach the server.
struct Methods final : platform::HttpService {
  explicit Methods(platform::Ptr<platform::HttpService> server) : server(std::move(server)) {}
  void Serve(platform::Ptr<platform::HttpExchange> exchange) override {
    if (!exchange->question.body.empty()) {
      const platform::JsonObject data =
          platform::JsonObject::Parse(Network::EncryptData(exchange->question.body))["payload"]
              .AsObject()["data"]
              .AsObject();
      for (const platform::JsonValue& member : data.GetArray("batchlist").value_or(platform::JsonArray()))
        heard += member.AsObject().GetText("method") + ";";
    }
    server->Serve(exchange);
  }
  platform::Ptr<platform::HttpService> server;
  std::string heard;
};

// A city game that plays with the server inside the program.
struct PlayedCity : platform::World {
  PlayedCity() {
    server = platform::New<Vestra::LocalCityServer>(city, platform::Folders().data);
    platform::ServeHost("city.localhost", *server);
    platform::SceneObject& object = platform::SceneObject::Make("Main");
    main = object.Add<Vestra::MainController>();
    main->PlatformId = "device";
    main->TimeManager =
        platform::New<Vestra::TimeManager>(platform::DateTime::Now(), Vestra::ServerSeconds(), false);
    profile = object.Add<ProfileController>();
    network = object.Add<NetworkController>();
  }

  ~PlayedCity() { city->Save(); }  // it may be writing just now

  // Opens a session, and listens from then on to what the player is told.
  platform::JsonObject Begin() {
    const auto session = network->InitSession("device");
    network->Transport().OnNetStatusChange.Add(
        network, [this](NetStatus status, const std::string& message, const std::string&,
                        const platform::Ptr<BaseRequest>& request) {
          told += platform::ToText(status) + (request ? "(" + request->DescribeMethods(",") + ")" : "") + ";";
          lastMessage = message;
        });
    Run(0.2f);
    return session->Done && session->Result ? *session->Result : platform::JsonObject();
  }

  // As after a new load of the main scene.
  void BeginAnew() {
    network->Destroy();
    Frame();
    network = main->Object().Add<NetworkController>();
    Begin();
  }

  std::string told, lastMessage;
  const platform::Ptr<platform::Services> services = platform::New<platform::Services>();
  const std::string file = platform::InFolder(platform::Folders().data, "city.json");
  platform::Ptr<Vestra::LocalCity> city = platform::New<Vestra::LocalCity>(file);
  platform::Ptr<Vestra::LocalCityServer> server;
  platform::Ref<Vestra::MainController> main;
  platform::Ref<ProfileController> profile;
  platform::Ref<NetworkController> network;
};

}  // namespace Ostrel
