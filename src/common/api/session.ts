import { storage } from '@/platform/storage'

/** The two tokens of a sign-in: the account's, and that of the identity chosen from it. */
export interface Tokens {
  token?: string
  acctToken?: string
}

export const session = {
  tokens(): Tokens {
    return { token: storage.get('token'), acctToken: storage.get('acctToken') }
  },

  /** An answer to tokens that have been replaced since says nothing about the present sign-in. */
  isCurrent({ token, acctToken }: Tokens): boolean {
    const now = session.tokens()
    return now.acctToken === acctToken && now.token === token
  },

  /** Both tokens go, whoever ends the sign-in. */
  end(): void {
    storage.remove('token')
    storage.remove('acctToken')
  },
}

// Whoever signs out in one window of the browser leaves no other one signed in.
addEventListener('storage', ({ key, newValue }) => {
  if (key === 'acctToken' && newValue === null) session.end()
})
