import type { Identity } from '../records/types'
import { refuse, type Call } from './operation'

/**
 * Refuses somebody what does not concern them. Where it concerns another identity of theirs (another
 * child, themselves at work), they read which: a message finds the phone whoever is chosen there.
 */
export function refuseReader(
  { account, identity }: Call,
  concerns: (identity: Identity) => boolean,
  missing: string,
): never {
  const other = account.identities().find(one => one.token !== identity.token && concerns(one))
  return refuse(other ? `请先切换到“${other.currentName}”，再查看这条内容` : missing)
}
