/*
 * Shows the bans in force in a table that can be searched by name and reason, lets one be lifted,
 * and opens the dialog for a new one. `useBans` supplies the rows. Lifting goes through the
 * writer, which is told the expected change to the cached list, and `BanDialog` writes for itself;
 * both name `BANS` to be reloaded.
 */
import { Badge, Button, Stack, Text } from '@mantine/core'
import dayjs from 'dayjs'
import { ShieldCheck } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useNow } from '@/core/device/use-now.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { BanDialog } from './BanDialog.tsx'
import { formatLeft } from './durations.ts'
import { BANS, type Ban, isStillSeated, useBans } from './queries.ts'

/** Changes with the time, without the table being drawn anew. */
function TimeLeft({ ban }: { ban: Ban }) {
  // The clock is read in this badge rather than in the table, so a tick redraws the badge alone.
  // The red colour marks a ban without an end.
  const now = useNow()
  return (
    <Badge variant="filled" color={ban.expires_at ? 'gray' : 'danger'}>
      {formatLeft(ban.expires_at, now)}
    </Badge>
  )
}

const COLUMNS: Column<Ban>[] = [
  {
    id: 'name',
    heading: 'Игрок',
    value: ({ player }) => player.name,
    // A banned player may still have a seat until his hand is over, and the note under his name
    // lasts as long as the seat does.
    cell: (ban) => (
      <>
        {ban.player.name}
        {isStillSeated(ban) && (
          <Text size="sm" c="warning">
            Встанет из-за стола после раздачи
          </Text>
        )}
      </>
    ),
  },
  {
    id: 'reason',
    heading: 'Причина',
    // The text is cut at the width of the column, so the title carries it in full.
    cell: ({ reason }) => (
      <Text truncate maw="22rem" title={reason}>
        {reason}
      </Text>
    ),
  },
  {
    id: 'banned_at',
    heading: 'Дата бана',
    // Hands over the raw timestamp, while the cell shows the day. The shown text starts with the
    // day of the month and would not compare by date.
    value: ({ banned_at }) => banned_at,
    cell: ({ banned_at }) => dayjs(banned_at).format('DD.MM.YYYY'),
  },
  {
    id: 'expires_at',
    heading: 'Истекает',
    // Null for a ban without an end, which the cell words as «Навсегда».
    value: ({ expires_at }) => expires_at,
    cell: (ban) => <TimeLeft ban={ban} />,
  },
]

/** Who may not sit down at online tables, why and until when. */
export default function PlayerBanList() {
  const bans = useBans()
  const dialog = useDialog('ban')
  const write = useWriter()
  // Deletes the row of the ban by its id. The name of the write contains that id, so lifting two
  // bans makes two distinct writes. `expected` describes the list without this ban, and `reloads`
  // has it read again from the backend.
  const lift = ({ id, player }: Ban) =>
    write({
      name: `lift ban ${id}`,
      // The text is for a delete that changes no row, as when somebody else has lifted the ban
      // already.
      send: () =>
        changedRows(backendClient.from('poker_bans').delete().eq('id', id), 'Игрок уже разблокирован'),
      done: ['Игрок разблокирован', player.name ?? ''],
      expected: [expectChange<Ban[]>(BANS, (bans) => bans.filter((ban) => ban.id !== id))],
      reloads: [BANS],
    })
  const newBan = <Button onClick={() => dialog.open()}>Заблокировать игрока</Button>
  return (
    <Stack gap="lg">
      <SectionHeading
        title="Бан-лист игроков"
        caption="Заблокированные игроки не могут присоединяться к столам"
      >
        {newBan}
      </SectionHeading>
      <DataTable
        label="Заблокированные игроки"
        rows={bans.data}
        query={bans}
        columns={COLUMNS}
        searchedBy={({ player, reason }) => [player.name, reason]}
        leading={({ player }) => <PlayerAvatar player={player} />}
        actions={(ban) => (
          <Button variant="default" size="compact-md" onClick={() => lift(ban)}>
            Разблокировать
          </Button>
        )}
        hasLongActions
        staysPut=""
        empty={<EmptyState icon={ShieldCheck} title="Нет заблокированных игроков" />}
      />
      <BanDialog opened={dialog.isOpen} onClose={dialog.close} />
    </Stack>
  )
}
