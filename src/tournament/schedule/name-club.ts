import { useSite } from '@/core/site/site.ts'
import type { PlayerEntry } from './player-entries.ts'

/** Names an entry's club where the list could mean several: somebody plays in two, or another one's than the site is of. */
export function useNameClub(entries: readonly PlayerEntry[] = []) {
  const { club } = useSite()
  const clubs = new Set([...entries.map(({ tournament }) => tournament.clan_id), ...(club ? [club.id] : [])])
  return ({ tournament }: PlayerEntry) => (clubs.size > 1 ? tournament.club?.name : undefined)
}
