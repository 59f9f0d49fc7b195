/*
 * Asks before a club is deleted or hidden, naming what the step touches; neither question changes
 * any data, they just resolve to the answer given in the dialog. Both read the club's open
 * tournaments first, and the deletion also counts members and entries paid by tickets. The
 * findings pass through nameSome, which shortens the tournaments to a few lines, and told, which
 * turns lines into a list. The dialog opens after the reads have finished, so a failed count
 * rejects the promise and no question is asked.
 */
import { List } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isLive, OPEN_STATUSES } from '@/tournament/record/statuses.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatDateTime, formatNumber, PLAYERS, TOURNAMENTS } from '@/ui/text/format.ts'
import type { Club } from '../club-context.tsx'

/**
 * Tournaments beyond this number are summed up in one closing line, which keeps the dialog short.
 */
const MOST_NAMED = 3

/** What is being played there, and what people are going to come to, the nearest first. */
async function readEvenings(clubId: string) {
  // Sorted by start time with `id` as a tie-breaker, so tournaments that start together keep the
  // same order at each reading.
  const evenings = await unwrap(
    backendClient
      .from('tournaments')
      .select('name, status, start_time, tournament_counts(entries, playing)')
      .eq('clan_id', clubId)
      .in('status', OPEN_STATUSES)
      .is('is_forgotten', false)
      .order('start_time')
      .order('id'),
  )
  const described = evenings.map(({ name, status, start_time, tournament_counts: [counts] }) => {
    const isRunning = isLive(status)
    // A running tournament is measured by those still playing, a coming one by its entries;
    // missing counts become 0, and the zero is then filtered out of the text instead of being
    // printed.
    const people = (isRunning ? counts?.playing : counts?.entries) ?? 0
    const when = isRunning ? 'идёт сейчас' : formatDateTime(start_time)
    return {
      isRunning,
      text: [`«${name}» ${when}`, people && counted(people, PLAYERS)].filter(Boolean).join(', '),
    }
  })
  // Puts running tournaments first. The sort is stable, so within both groups the order by start
  // time from the query survives; askToDelete relies on this when it looks at the first element
  // alone.
  return described.sort((one, other) => Number(other.isRunning) - Number(one.isRunning))
}

/** How many belong to the club, and how many of its open entries were paid by tickets, which go back to their players. */
async function countPeople(clubId: string) {
  // Asks for exact counts without fetching the rows themselves.
  const only = { count: 'exact', head: true } as const
  const [members, tickets] = await Promise.all([
    backendClient.from('clan_members').select('id', only).eq('clan_id', clubId),
    backendClient
      .from('tournament_registrations')
      .select('id, tournaments!inner(id)', only)
      .eq('tournaments.clan_id', clubId)
      .in('tournaments.status', OPEN_STATUSES)
      .not('ticket_id', 'is', null),
  ])
  // Errors arrive inside the results, so they are checked by hand; without this a failed count
  // would pass for 0 and the dialog would leave out a loss.
  if (members.error || tickets.error) throw members.error ?? tickets.error
  return { members: members.count ?? 0, tickets: tickets.count ?? 0 }
}

/**
 * Gives false when no line is left, which React renders as nothing, so no empty list appears. The
 * text of a line is also its key, so lines should differ.
 */
const told = (lines: readonly (string | false | 0)[]) => {
  const shown = lines.filter((line) => line !== false && line !== 0)
  return (
    shown.length > 0 && (
      <List my="md" withPadding>
        {shown.map((line) => (
          <List.Item key={line}>{line}</List.Item>
        ))}
      </List>
    )
  )
}

const nameSome = (evenings: readonly { text: string }[]) => {
  // With 5 tournaments `more` is 2: three are named and a fourth line counts the other 2. With 2
  // it is -1, so that line is false and told drops it.
  const more = evenings.length - MOST_NAMED
  return [
    ...evenings.slice(0, MOST_NAMED).map(({ text }) => text),
    more > 0 && `и ещё ${counted(more, TOURNAMENTS)}`,
  ]
}

/** Names what would be gone and what stays, and asks. */
export async function askToDelete(club: Club, isOwn: boolean): Promise<boolean> {
  // The two reads don't depend on each other and run together. A lone member is not mentioned
  // below, since the line about members needs more than 1.
  const [evenings, { members, tickets }] = await Promise.all([readEvenings(club.id), countPeople(club.id)])
  return confirm({
    title: evenings[0]?.isRunning ? 'Удалить клуб, в котором сейчас играют?' : 'Удалить клуб?',
    text: (
      <>
        Это действие необратимо. Все данные клуба «{club.name}», включая турниры, участников и статистику,
        будут безвозвратно удалены.
        {told([
          ...nameSome(evenings),
          members > 1 && `участники клуба: ${formatNumber(members)}`,
          tickets > 0 && `записи по билетам: ${formatNumber(tickets)}. Билеты вернутся игрокам`,
        ])}
        Результаты и общий рейтинг останутся у тех, кто вступил в клуб сам
        {club.is_public || club.is_barred ? ', контакты тех, кого записал клуб, удалятся. ' : '. '}
        {isOwn ? 'Нужны данные — сначала скачайте их файл в «Синхронизации».' : 'Глава клуба узнает об этом.'}
      </>
    ),
    action: 'Удалить',
    danger: true,
  })
}

/** For the platform's administrator: its head will read of it. */
export async function askToHide(club: Club): Promise<boolean> {
  const evenings = await readEvenings(club.id)
  return confirm({
    title: 'Скрыть клуб?',
    text: (
      <>
        «{club.name}» и его турниры пропадут из каталога, афиши и с карты. Участникам клуб останется открыт.
        {told(nameSome(evenings))}
        Глава клуба узнает об этом. Показать клуб снова сможет только администратор платформы.
      </>
    ),
    action: 'Скрыть',
    danger: true,
  })
}
