/*
 * Gathers what tells namesakes apart: another name or an email first, then phone and Telegram,
 * with a fixed text when nothing is known, so the list is never empty.
 */
import { ownEmail } from '@/core/made-up-email.ts'
import type { PlayerWithAccount } from './queries.ts'

/**
 * An account name equal to the player's own would distinguish nobody, so an email takes its place.
 */
const secondName = ({ name, account_name, email, account_email }: PlayerWithAccount) =>
  (account_name !== name && account_name) || ownEmail(email) || ownEmail(account_email)

/** What tells somebody from others of his name. */
export function contactsOf(player: PlayerWithAccount) {
  const { phone, telegram } = player
  const known = [secondName(player), phone && `📞 ${phone}`, telegram && `📱 ${telegram}`].filter(Boolean)
  return known.length ? known : ['Нет email']
}
