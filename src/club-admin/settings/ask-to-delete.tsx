import { List } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isLive, OPEN_STATUSES } from '@/tournament/record/statuses.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatDateTime, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import type { Club } from '../club-context.tsx'

const MOST_NAMED = 3

/** What is being played there, and what people are going to come to, the nearest first. */
async function readEvenings(clubId: string) {
  const evenings = await unwrap(
    backendClient
      .from('tournaments')
      .select('id, name, status, start_time, tournament_counts(entries, playing)')
      .eq('clan_id', clubId)
      .in('status', OPEN_STATUSES)
      .is('is_forgotten', false)
      .order('start_time')
      .order('id'),
  )
  const described = evenings.map(({ id, name, status, start_time, tournament_counts: [counts] }) => {
    const isRunning = isLive(status)
    const people = (isRunning ? counts?.playing : counts?.entries) ?? 0
    const when = isRunning ? 'идёт сейчас' : formatDateTime(start_time)
    return {
      id,
      isRunning,
      text: [`«${name}» ${when}`, people && counted(people, PLAYERS)].filter(Boolean).join(', '),
    }
  })
  return described.sort((one, other) => Number(other.isRunning) - Number(one.isRunning))
}

/** Names what would be gone, and asks. */
export async function askToDelete(club: Club): Promise<boolean> {
  const evenings = await readEvenings(club.id)
  const more = evenings.length - MOST_NAMED
  return confirm({
    title: evenings[0]?.isRunning ? 'Удалить клуб, в котором сейчас играют?' : 'Удалить клуб?',
    text: (
      <>
        Это действие необратимо. Все данные клуба «{club.name}», включая турниры, участников и статистику,
        будут безвозвратно удалены.
        {evenings.length > 0 && (
          <List mt="md" withPadding>
            {evenings.slice(0, MOST_NAMED).map(({ id, text }) => (
              <List.Item key={id}>{text}</List.Item>
            ))}
            {more > 0 && <List.Item>и ещё {counted(more, TOURNAMENTS)}</List.Item>}
          </List>
        )}
      </>
    ),
    action: 'Удалить',
    danger: true,
  })
}
