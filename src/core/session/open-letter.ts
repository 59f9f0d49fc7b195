import type { Session } from '@supabase/auth-js'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { startSession } from '../backend/account.ts'
import { getStoredSession } from '../backend/stored-session.ts'
import { ownEmail } from '../made-up-email.ts'
import { fromLink, linkedAccount, opensSession } from './letter-link.ts'

const cleanAddress = () => history.replaceState(history.state, '', location.pathname + location.search)

/** Both tokens are needed for a session. */
export async function sessionFromLink(): Promise<Session | null> {
  // The page for a new password says so itself.
  if (fromLink.has('error_code') && location.pathname !== '/reset-password')
    toast.warning('Ссылка больше не действует', 'Она устарела или уже открывалась. Запросите новую.')
  // Of two letters about a new address one was opened.
  if (fromLink.has('message')) {
    if (/other email/.test(fromLink.get('message') ?? ''))
      toast.success(
        'Осталось второе письмо',
        'Откройте ссылку и на другой почте. Без неё она сменится не сразу.',
      )
    else toast.success('Почта изменена', 'Теперь входите с новой')
    cleanAddress()
  }
  const access_token = fromLink.get('access_token')
  const refresh_token = fromLink.get('refresh_token')
  if (!opensSession || !access_token || !refresh_token) return null
  const { data } = await startSession({ access_token, refresh_token })
  if (!data.session) return null
  cleanAddress()
  if (fromLink.get('type') === 'email_change')
    toast.success('Почта подтверждена', 'Теперь она открывает ваш аккаунт')
  return data.session
}

/** Asks whoever is signed in whether he wants to leave for the account of the link, which then begins the page anew. */
export async function offerOtherAccount(signOut: () => Promise<unknown>) {
  const link = location.href
  const email = ownEmail(linkedAccount?.email)
  cleanAddress()
  const isWanted = await confirm({
    title: 'Перейти в другой аккаунт?',
    text: `Ссылка открывает аккаунт ${email || 'другого человека'}. Из своего вы при этом выйдете.`,
    action: 'Перейти',
    refusal: 'Остаться в своём',
  })
  if (isWanted) await signOut()
  if (!isWanted || getStoredSession()) return
  history.replaceState(null, '', link)
  location.reload()
}
