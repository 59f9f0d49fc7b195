import { DEFAULT_PUSH_TEMPLATES } from '../../../src/core/notifications/club-push-texts.ts'
import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient } from './client.ts'

/** Whether a club wants something told, by the name of the event. What has no switch, such as its own words, always is. */
export async function readSwitches(clubId: string | undefined): Promise<(event?: string) => boolean> {
  const stored = clubId
    ? await unwrap(serviceClient().from('club_pushes').select().eq('clan_id', clubId).maybeSingle())
    : null
  const switches: Record<string, unknown> = stored ?? {}
  return (event = '') => {
    const all = Object.hasOwn(DEFAULT_PUSH_TEMPLATES, event) ? 'tells_players' : 'tells_head'
    return !Object.hasOwn(switches, event) || Boolean(switches[all] && switches[event])
  }
}
