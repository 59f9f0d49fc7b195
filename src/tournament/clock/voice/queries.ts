/*
 * Reads the voice tables through the query cache: the signed-in account's settings and warning
 * intervals, and the logged commands and announcements of a tournament. The two account hooks stay
 * disabled until there is a user, and both pass the same `follows` string. The two tournament
 * hooks are plain queries that also run without an id, then with no filter. Keys name the kind of
 * rows before the account or tournament id, so rows of different owners are cached apart.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { readVoiceSettings } from './settings.ts'

/**
 * The default keeps the key at three parts while nobody is signed in.
 */
const settingsKey = (accountId = '') => ['voice', 'settings', accountId]

/** How the signed-in account wants to be spoken to. */
export function useVoiceSettings() {
  const { user } = useAuth()
  return useLiveQuery({
    queryKey: settingsKey(user?.id),
    queryFn: async () => {
      const rows = backendClient
        .from('voice_settings')
        .select('*')
        .eq('user_id', user?.id ?? '')
      // An account that has saved nothing has no row: `maybeSingle` then gives null without an
      // error, and null becomes the defaults below. Several rows for one account would be an
      // error.
      const { data, error } = await rows.maybeSingle()
      if (error) throw error
      return readVoiceSettings(data)
    },
    enabled: Boolean(user),
    follows: `own:${user?.id}:voice`,
  })
}

export type VoiceTimeInterval = Tables<'voice_time_intervals'>

/**
 * Exported, as is `announcementsKey`, so that other modules can address the same cache entry
 * without repeating its parts.
 */
export const intervalsKey = (accountId = '') => ['voice', 'intervals', accountId]

/** The account's own warnings before a level ends, the earliest first. */
export function useVoiceTimeIntervals() {
  const { user } = useAuth()
  return useLiveQuery<VoiceTimeInterval[]>({
    queryKey: intervalsKey(user?.id),
    // Descending seconds are the order of time: with 300 and 60, the warning at 300 seconds left
    // comes due first.
    queryFn: () =>
      unwrap(
        backendClient
          .from('voice_time_intervals')
          .select('*')
          .eq('user_id', user?.id ?? '')
          .order('seconds', { ascending: false }),
      ),
    enabled: Boolean(user),
    follows: `own:${user?.id}:voice`,
  })
}

export type VoiceCommandLogEntry = Tables<'voice_commands_log'>

/** The latest commands of a tournament or, without one, of all that the caller may read. */
export const useVoiceCommands = (tournamentId: string | undefined) =>
  useQuery({
    queryKey: ['voice', 'commands', tournamentId],
    queryFn: (): Promise<VoiceCommandLogEntry[]> => {
      const all = backendClient.from('voice_commands_log').select('*')
      const wanted = tournamentId ? all.eq('tournament_id', tournamentId) : all
      // Sorting comes before the limit, so the 100 rows kept are the newest ones.
      return unwrap(wanted.order('created_at', { ascending: false }).limit(100))
    },
  })

export type VoiceAnnouncement = Tables<'voice_announcements'>

export const announcementsKey = (tournamentId: string | undefined) => ['voice', 'announcements', tournamentId]

export const useVoiceFeed = (tournamentId: string | undefined) =>
  useQuery({
    queryKey: announcementsKey(tournamentId),
    queryFn: (): Promise<VoiceAnnouncement[]> => {
      const all = backendClient.from('voice_announcements').select('*')
      const wanted = tournamentId ? all.eq('tournament_id', tournamentId) : all
      return unwrap(wanted.order('created_at', { ascending: false }).limit(50))
    },
  })
