import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Database } from '@/core/backend/database.types.ts'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { useOwnPlayer } from '@/player/own-player.ts'

export type Found = Database['public']['Functions']['find_other_selves']['Returns'][number]

/** The players whom an account has said not to be: a club may have typed a wrong contact. */
const SOMEBODY_ELSE = 'somebody_else'
const NOBODY: Record<string, boolean> = {}

/** Whom clubs know by the same contacts as the user, and what he has answered about them. */
export function useOtherSelves() {
  const { user } = useAuth()
  // A couple may share the device, too.
  const answers = `${SOMEBODY_ELSE} ${user?.id}`
  const somebodyElse = useDeviceSettings(() => loadDeviceSettings(answers, NOBODY))
  const { data: own } = useOwnPlayer()
  // An address that he adds may be what was in the way.
  const queryKey = ['other-selves', user?.id, user?.email]
  const known = useQueryClient().getQueryData<Found[]>(queryKey) ?? []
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
  return {
    asked: found.filter(({ id }) => !somebodyElse[id]),
    refused: found.filter(({ id }) => somebodyElse[id]),
    answer: (id: string, isSomebodyElse: boolean) =>
      saveDeviceSettings(answers, NOBODY, { [id]: isSomebodyElse }),
  }
}
