import type { User } from '@supabase/auth-js'
import { isUuid } from '@/core/is-uuid.ts'
import { ownEmail, readVoucher } from '@/core/made-up-email.ts'

/** A person as Telegram names him. */
interface TelegramIdentity {
  id: number
  firstName?: string
  lastName?: string
  username?: string
  photoUrl?: string
}

/** The launch data with what the sign-in is asked with; the backend alone knows whether it is true. */
export interface LaunchPayload extends TelegramIdentity {
  authDate?: number
  hash?: string
}

/** Who opens the mini app by its launch data, which nobody has checked yet. */
export function readLaunchPayload(initData: string | undefined): LaunchPayload | null {
  const fields = new URLSearchParams(initData)
  try {
    const user = JSON.parse(fields.get('user') ?? 'null')
    if (!Number.isSafeInteger(user?.id) || user.id <= 0) return null
    return {
      id: user.id,
      firstName: user.first_name,
      lastName: user.last_name,
      username: user.username,
      photoUrl: user.photo_url,
      authDate: Number(fields.get('auth_date')) || undefined,
      hash: fields.get('hash') ?? undefined,
    }
  } catch {
    return null
  }
}

/**
 * Whose Telegram an account belongs to; null for any other account, and for one that counts in another club only. Who came
 * by Telegram and has added an address since is still known by what his account says.
 */
export function identityOf(
  { email, user_metadata }: Pick<User, 'email' | 'user_metadata'>,
  clubId: string | null,
) {
  if (ownEmail(email)) return Number(user_metadata.telegram_id) || null
  const voucher = readVoucher(email)
  if (voucher?.way !== 'telegram') return null
  if (voucher.clubId && voucher.clubId.toLowerCase() !== clubId?.toLowerCase()) return null
  return Number(voucher.number)
}

/** The club whose mini app this is: the one asked for, the one that the address names, or the one that was open last. */
export function resolveTelegramClubId(
  asked: string | null | undefined,
  { search, hash }: Pick<Location, 'search' | 'hash'>,
  stored: string | null,
): string | null {
  const named = [new URLSearchParams(search), new URLSearchParams(hash.replace(/^#/, ''))]
  const candidates = [asked, ...named.map((part) => part.get('club') ?? part.get('club_id')), stored]
  return candidates.find(isUuid) ?? null
}
