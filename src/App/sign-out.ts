import { session } from '@/common/api/session'
import { pages, relaunch } from '@/platform/screen'

const signIn = 'pages_other/login/login'

/** Ends the sign-in on this phone, whatever the reason: nobody is current, and sign-in stands alone. */
export async function leaveAccount(): Promise<void> {
  session.end()
  const open = pages()
  // Somebody may be typing there already.
  if (open.length === 1 && open[0]!.route === signIn) return
  await relaunch(`/${signIn}`)
}
