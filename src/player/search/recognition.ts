import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { unwrap } from '@/core/writing/write.ts'
import { counted, GAMES } from '@/ui/format.ts'

/** Somebody as he was typed in. */
export interface SoughtPerson {
  name?: string
  phone?: string
  email?: string
  telegram?: string
  telegram_username?: string
  /** Players whom he has been told apart from. */
  others?: string[]
}

/** Whom the backend takes him for. */
export interface KnownPlayer {
  id: string
  name: string
  is_member: boolean
  /** Where else he plays. */
  club: string | null
  games: number
}

/** Who these people are, in their order; null for somebody new. The platform's own staff ask without a club. */
export const findPlayers = async (clubId: string | null, people: readonly SoughtPerson[]) =>
  (await unwrap(
    backendClient.rpc('find_players', { p_clan_id: clubId, p_people: people as Json }),
  )) as unknown as (KnownPlayer | null)[]

/** The same, while they are typed. Whoever was entered may be a player whom nobody knew before: `entered` asks anew. */
export const useKnownPlayers = (clubId: string | null, people: readonly SoughtPerson[], entered = 0) =>
  useQuery({
    queryKey: ['known players', clubId, people, entered],
    queryFn: () => findPlayers(clubId, people),
    enabled: people.length > 0,
  })

/** What tells somebody who comes from elsewhere from his namesakes. */
export const describeKnown = ({ is_member, club, games }: KnownPlayer) =>
  is_member ? '' : [club && `клуб «${club}»`, games > 0 && counted(games, GAMES)].filter(Boolean).join(' · ')
