import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Database } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { nameKey } from '@/core/same-name.ts'
import { useAuth } from '@/core/session/session.tsx'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'

type FoundPlayer = Database['public']['Functions']['find_other_selves']['Returns'][number]

/** Somebody as all clubs together know him that have noted him under this name. */
export type Found = FoundPlayer & { clubs: { id: string; name: string }[] }

/** One question for each person: who has an account, or something in the way, is asked about alone. */
function findPeople(players: readonly FoundPlayer[], isAlone: (player: FoundPlayer) => boolean) {
  const people = new Map<string, Found>()
  for (const player of players) {
    const key = isAlone(player) ? player.id : nameKey(player.name)
    const { clubs = [], games_played = 0 } = people.get(key) ?? {}
    const club = player.club_id && player.club ? [{ id: player.club_id, name: player.club }] : []
    people.set(key, {
      ...(people.get(key) ?? player),
      clubs: [...clubs, ...club],
      games_played: games_played + (player.games_played ?? 0),
    })
  }
  return [...people.values()]
}

export const OTHER_SELVES_KEY = ['other-selves']

/** Whom clubs know by the same contacts as the user, and of whom he has said that he isn't they: a club may have typed a wrong one. */
export function useOtherSelves() {
  const { user } = useAuth()
  const { data: own } = useOwnPlayer()
  // An address that he adds may be what was in the way.
  const queryKey = [...OTHER_SELVES_KEY, user?.id, user?.email]
  const known = useQueryClient().getQueryData<FoundPlayer[]>(queryKey) ?? []
  const { data: found = [] } = useLiveQuery({
    queryKey,
    queryFn: () => unwrap(backendClient.rpc('find_other_selves')),
    enabled: Boolean(own),
    follows: [
      `own:${own?.id}:clubs`,
      // A director removes what keeps them apart.
      ...(known.length ? [...known, own] : []).flatMap((one) =>
        one ? ([`player:${one.id}:entries`, `player:${one.id}:results`] as const) : [],
      ),
    ],
  })
  const [answer] = useWrite(
    async ({ id }: Found, isRefused: boolean) => {
      await unwrap(backendClient.rpc('refuse_other_self', { p_player_id: id, p_is_refused: isRefused }))
      return true
    },
    {
      failed: 'Не удалось сохранить ответ',
      reloads: [queryKey],
      expected: ({ name }, is_refused) => [
        expectChange<FoundPlayer[]>(queryKey, (all) =>
          all.map((one) => (nameKey(one.name) === nameKey(name) ? { ...one, is_refused } : one)),
        ),
      ],
    },
  )
  return {
    asked: findPeople(
      found.filter(({ is_refused }) => !is_refused),
      ({ has_account, obstacle }) => has_account || Boolean(obstacle),
    ),
    refused: findPeople(
      found.filter(({ is_refused }) => is_refused),
      () => false,
    ),
    answer,
  }
}
