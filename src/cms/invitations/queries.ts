import { keepPreviousData, useQuery } from '@tanstack/react-query'
import dayjs from 'dayjs'
import { openClub } from '@/club/club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { patternsOf } from '@/core/reading/word-patterns.ts'
import { unwrap } from '@/core/writing/write.ts'

const COLUMNS =
  `id, name, description, start_time, time_zone, tournament_format, max_players, starting_chips, timer_duration,
  break_start_level, participation_fee, buy_in, reentry_fee, rebuy_cost, reentry_chips, rebuy_chips,
  reentry_end_level, rebuy_end_level, additional_fee, addon_cost, additional_chips, addon_chips, additional_level,
  addon_level, levels:blind_levels(level, is_break), club:clans(id, name, contacts:club_content(content_key, content_value))` as const

/** Every club's tournaments with these words in their names. */
const selectTournaments = (sought: string) =>
  patternsOf(sought).reduce(
    (found, pattern) => found.ilike('name', pattern),
    backendClient
      .from('tournaments')
      .select(COLUMNS)
      // Of the levels the first break, or any level where there is none.
      .order('is_break', { referencedTable: 'levels', ascending: false })
      .order('level', { referencedTable: 'levels' })
      .limit(1, { referencedTable: 'levels' })
      .eq('club.contacts.content_type', 'contact')
      .eq('club.contacts.is_active', true)
      .in('club.contacts.content_key', ['address', 'telegram', 'phone']),
  )

/** The next to be played first; after those to come, the past with the latest first. */
async function readTournaments(sought: string, limit: number) {
  const today = dayjs().startOf('day').toISOString()
  const coming = await unwrap(
    selectTournaments(sought).gte('start_time', today).order('start_time').order('id').limit(limit),
  )
  if (coming.length === limit) return coming
  const past = await unwrap(
    selectTournaments(sought)
      .lt('start_time', today)
      .order('start_time', { ascending: false })
      .order('id')
      .limit(limit - coming.length),
  )
  return [...coming, ...past]
}

export type InvitedTournament = Awaited<ReturnType<typeof readTournaments>>[number]

export const useInvitedTournaments = (sought: string, limit: number) =>
  useLiveQuery({
    queryKey: ['invitations', 'tournaments', sought, limit],
    queryFn: () => readTournaments(sought, limit),
    placeholderData: keepPreviousData,
    follows: 'admin:tournaments',
    gatherMs: 2000,
  })

/** The club that invites. The card's address has only its id; its logo is read here. */
export const useInvitingClub = (id: string) =>
  useQuery({ queryKey: ['invitations', 'club', id], queryFn: () => openClub(id), enabled: isUuid(id) })
