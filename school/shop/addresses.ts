/*
 * Maps the shop's address calls onto the inherited book, keyed by the caller's account. Updating
 * and deleting first look up the entry that the call asks for and use its id.
 */
import type { Operations } from '../office/operation'
import { ReceiverBook, written } from '../office/receivers'

/** Where people have parcels from the shop sent. */
export class ShopAddresses extends ReceiverBook {
  readonly operations: Operations = {
    'shop/address/SelShopAddress': ({ account }) => this.of(account),
    'shop/address/AddShopAddress': call => this.add(call.account, written(call)),
    'shop/address/UpdateShopAddress': call =>
      this.save(call.account, { id: this.asked(call).id, ...written(call) }),
    'shop/address/DelShopAddress': call => this.remove(call.account, this.asked(call).id),
  }
}
