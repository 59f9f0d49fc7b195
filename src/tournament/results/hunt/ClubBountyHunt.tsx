/*
 * Shows a tournament's bounty targets and lets new ones be added. The loaded targets and the
 * entries go through describeHunt, which yields the active and claimed targets, the pool and the
 * entries that can still be chosen. Active targets become HuntedPlayer rows, claimed ones are
 * struck through with the name of whoever took them out, and the dialog offers the eligible
 * entries to AddTarget.
 */
import { Badge, Button, Stack } from '@mantine/core'
import { Crosshair, Plus } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { formatRps } from '../../record/money.ts'
import { isOver } from '../../record/statuses.ts'
import { nameEntries } from '../../seating/entries/entry-names.ts'
import type { Entry } from '../../seating/queries.ts'
import { AddTarget } from './AddTarget.tsx'
import { describeHunt } from './bounty-hunt.ts'
import { HuntedPlayer } from './HuntedPlayer.tsx'
import { type HuntTarget, useHunt } from './queries.ts'

interface ClubBountyHuntProps {
  tournament: { id: string; clan_id: string | null; status: string; players_per_table: number | null }
  entries: Entry[]
}

/** Prices on players' heads: who takes such a player out earns the points. */
export default function ClubBountyHunt({ tournament, entries }: ClubBountyHuntProps) {
  return (
    <QueryState query={useHunt(tournament.id)} failed="Не удалось загрузить цели">
      {(targets) => <Hunt tournament={tournament} entries={entries} targets={targets} />}
    </QueryState>
  )
}

function Hunt({ tournament, entries, targets }: ClubBountyHuntProps & { targets: HuntTarget[] }) {
  const dialog = useDialog('target')
  // The counts in the panel and in the headings come from these same lists, so they agree with the
  // rows drawn below them.
  const { active, claimed, pool, eligible } = describeHunt(targets, entries)
  // Targets store player ids while names and avatars hang on entries, so each lookup goes through
  // here. It returns the first entry with that player id, or undefined when there is none.
  const entryOf = (playerId: string | null) => entries.find((entry) => entry.player_id === playerId)
  // Naming is built from the whole list of entries and the table size, then reused for the rows
  // and the dialog, so a player carries the same name in both.
  const nameEntry = nameEntries(entries, tournament.players_per_table)
  // Accepts null because claimed_by can lack a player. An id without a matching entry gives
  // Неизвестный rather than an error, and the avatar in a claimed row likewise falls back to null.
  const nameOf = (playerId: string | null) => {
    const entry = entryOf(playerId)
    return entry ? nameEntry(entry) : 'Неизвестный'
  }
  // Once the tournament is over the button for adding disappears and the caption changes, and the
  // flag is handed on to each active target. The lists themselves stay visible.
  const isClosed = isOver(tournament.status)
  // The empty notice depends on targets, not on active, so a hunt whose heads have all been
  // claimed still shows its finished list without claiming that no targets were set. While the
  // tournament runs, the add button is disabled rather than hidden when nobody is eligible.
  return (
    <Stack component="section" gap="lg">
      <SectionHeading
        title="Охота за головами"
        caption={isClosed ? 'Турнир завершён' : 'Назначьте цели и RPS очки за их выбивание'}
      >
        {!isClosed && (
          <Button leftSection={<Plus size={18} />} disabled={!eligible.length} onClick={() => dialog.open()}>
            Добавить цель
          </Button>
        )}
      </SectionHeading>
      <Figures
        items={[
          ['Целей', active.length],
          ['RPS пул', formatNumber(pool)],
          ['Выбиты', claimed.length],
        ]}
      />
      {active.length > 0 && (
        <>
          <SectionHeading level={3} title={`Активные цели (${active.length})`} />
          <StillRowList rows={active}>
            {(target, hasLeft) => (
              <HuntedPlayer
                key={target.id}
                hasLeft={hasLeft}
                target={target}
                entry={entryOf(target.player_id)}
                name={nameOf(target.player_id)}
                isClosed={isClosed}
              />
            )}
          </StillRowList>
        </>
      )}
      {claimed.length > 0 && (
        <>
          <SectionHeading level={3} title={`Выполненные (${claimed.length})`} />
          <RowList rows={claimed}>
            {({ id, player_id, claimed_by, bounty_rps }) => (
              <Row
                key={id}
                leading={<PlayerAvatar player={entryOf(player_id)?.player ?? null} />}
                title={<s>{nameOf(player_id)}</s>}
                caption={`Выбил: ${nameOf(claimed_by)} • ${formatRps(bounty_rps)}`}
                figure={<Badge color="live">Выполнено</Badge>}
              />
            )}
          </RowList>
        </>
      )}
      {!targets.length && (
        <EmptyState
          icon={Crosshair}
          title="Нет назначенных целей"
          text="Добавьте игроков, за чью голову будут начисляться бонусные RPS очки"
        />
      )}
      <EditorDialog opened={dialog.isOpen} onClose={dialog.close} title="Назначить цель" size="md">
        <AddTarget tournament={tournament} eligible={eligible} nameOf={nameEntry} onClose={dialog.close} />
      </EditorDialog>
    </Stack>
  )
}
