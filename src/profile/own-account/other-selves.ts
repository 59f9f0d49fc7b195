import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Database } from '@/core/backend/database.types.ts'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'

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
  const { data: found = [] } = useQuery({
    // An address that he adds may be what was in the way.
    queryKey: ['other-selves', user?.id, user?.email],
    queryFn: () => unwrap(backendClient.rpc('find_other_selves')),
    staleTime: 300_000,
    enabled: Boolean(user),
  })
  return {
    asked: found.filter(({ id }) => !somebodyElse[id]),
    refused: found.filter(({ id }) => somebodyElse[id]),
    answer: (id: string, isSomebodyElse: boolean) =>
      saveDeviceSettings(answers, NOBODY, { [id]: isSomebodyElse }),
  }
}
