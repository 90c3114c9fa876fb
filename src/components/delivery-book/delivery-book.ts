import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import type { Tell } from '@/common/utils/answers'
import type { Given, Parameters, Route } from '@/platform/screen'
import type { ReceiverAddress } from '../goods/AddressText.vue'
import type { ShownList } from '../paged-list/use-paged-list'

export interface SavedAddress extends ReceiverAddress {
  id?: Id
}

/** What stands in the place of an address where nobody knows yet whether there is one. */
export function whyNone({ state }: ShownList<SavedAddress>): string | undefined {
  if (state === 'failed') return '收货地址加载失败，请点击重试'
  return state === 'loading' ? '正在查询收货地址' : undefined
}

/**
 * Where people have things sent: each store keeps a book of its own, and all are alike but for what stands
 * here. The writes are for `useOnce`; what there is to say of their success, they say.
 */
export interface DeliveryBook {
  list(): Promise<ApiResponse<SavedAddress[]>>
  /** What the form is opened with for an address, and how it gets the address from there. */
  given(address: SavedAddress): Given
  read(given: Parameters): Promise<SavedAddress | undefined>
  /** Why an address can't be kept as it is written. */
  flaw(address: SavedAddress): string | undefined
  save(address: SavedAddress): Promise<unknown>
  makeDefault(address: SavedAddress): Promise<unknown>
  remove(address: SavedAddress): Promise<unknown>
  tell: Tell
  /** The page of `<AddressForm>`. */
  form: `/${Route}`
  /** An address can be changed without "管理", and deleted without a question. */
  quick: boolean
  /** What shows in the form whether it is the default one. */
  defaultBy: 'mark' | 'switch'
  words: {
    makeDefault: string
    address: string
    example: string
    /** Before the sexes; without it they stand beside the name. */
    sex?: string
    sexes: [man: string, woman: string]
    save: [added: string, changed: string]
  }
}
