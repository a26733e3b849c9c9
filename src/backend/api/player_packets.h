/*
 * Declares questions about the player's purchases, group and account, with the answers to them. A
 * question fixes its address and the sender's details when it is made. An answer that never came
 * is a default one, so look at result() before trusting its other members.
 */
#pragma once

#include <vector>

#include "backend/api/mail_packets.h"
#include "backend/saves/purchase_history.h"

// What the merge game's server knows of the player.
namespace Vestra {

class PurchaseHistoryRequest final : public Request<PurchaseHistoryRequest> {
 public:
  static void Describe(platform::Description<PurchaseHistoryRequest>);
  PurchaseHistoryRequest() : Request(Command("user/purchase_list")) {}
};
struct PurchaseHistoryResponse : Recv {
  static void Describe(platform::Description<PurchaseHistoryResponse>);
  // Also empty after a failure; only result() tells that from a player without purchases.
  std::vector<PurchaseHistory> data;
};

class ChangeUserGroupRequest final : public Request<ChangeUserGroupRequest> {
 public:
  static void Describe(platform::Description<ChangeUserGroupRequest>);
  explicit ChangeUserGroupRequest(int Group) : Request(Command("user/changeUserGroup")), group(Group) {}

  int group;
};
struct ChangeUserGroupResponse : Recv {
  static void Describe(platform::Description<ChangeUserGroupResponse>);
  // Independent of result(): an answer can have the status "ok" and an error of 3.
  int error = 0;
};

class DeleteAccountRequest final : public Request<DeleteAccountRequest> {
 public:
  static void Describe(platform::Description<DeleteAccountRequest>);
  // Without a value, the ids of the current log-in are sent.
  explicit DeleteAccountRequest(const std::optional<LoginPlatformId>& platformLoginId)
      : Request(Command("user/deleteAccount"), platformLoginId) {}
};
struct DeleteAccountResponse : Recv {
  static void Describe(platform::Description<DeleteAccountResponse>);
};

struct LoginResponse : Recv {
  static void Describe(platform::Description<LoginResponse>);
  using Message = Vestra::Message;
  struct Group {
    static void Describe(platform::Description<Group>);
    int maxPurchasedPriceDaily = 0;
  };
};

}  // namespace Vestra
