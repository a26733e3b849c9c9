/*
 * Ties the packets about purchases, user groups, accounts and log-ins to their JSON keys, with
 * questions adding the sender's members and answers those of Recv.
 */
#include "backend/api/player_packets.h"

namespace Vestra {

DESCRIBE(PurchaseHistoryRequest) { DescribeSender(described); }
DESCRIBE(PurchaseHistory) { FIELDS(product_id, wdate); }
DESCRIBE(PurchaseHistoryResponse) {
  BASE(Recv);
  FIELDS(data);
}
// The group is described first, so it precedes the sender's members.
DESCRIBE(ChangeUserGroupRequest) {
  FIELDS(group);
  DescribeSender(described);
}
DESCRIBE(ChangeUserGroupResponse) {
  BASE(Recv);
  FIELDS(error);
}
DESCRIBE(DeleteAccountRequest) { DescribeSender(described); }
DESCRIBE(DeleteAccountResponse) { BASE(Recv); }
DESCRIBE(LoginResponse) { BASE(Recv); }
DESCRIBE(LoginResponse::Group) { FIELDS(maxPurchasedPriceDaily); }

}  // namespace Vestra
