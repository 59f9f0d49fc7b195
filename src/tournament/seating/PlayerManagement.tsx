/*
 * Puts one tournament's entries into tabs: registering, confirming, play, eliminations, seating
 * and finishing, with the totals below. The registrations go through useEntryPanel, which gives
 * back the lists, the actions on them and a dialog, and the tabs share all three. Nothing is
 * stored here: labels, lists and totals are worked out from the props on each render. What happens
 * is reported upwards through onRegistrationUpdate and onEliminated, and the parent hands down the
 * registrations shown next.
 */
import { Box, Button, SimpleGrid } from '@mantine/core'
import { Check, UserCheck, Users, UserX } from 'lucide-react'
import { useMemo } from 'react'
import type { Tables } from '@/core/database.types.ts'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/format.ts'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { toast } from '@/ui/toast.ts'
import { openEntries } from '../record/entry-windows.ts'
import { rpsPool } from '../record/money.ts'
import { TableSeating } from './board/TableSeating.tsx'
import { EntryList } from './EntryList.tsx'
import { getEntryFigures } from './entry-lists.ts'
import { MANAGEMENT_TEXTS } from './entry-texts.ts'
import { FinishTournament } from './FinishTournament.tsx'
import { PostToTelegram } from './PostToTelegram.tsx'
import type { Registration } from './queries.ts'
import { RegisterByList } from './RegisterByList.tsx'
import { RegisterByName } from './RegisterByName.tsx'
import { RequestList } from './RequestList.tsx'
import type { KnownPlayer } from './register-form.ts'
import { managementRowActions } from './row-actions.ts'
import { useEntryPanel } from './use-entry-panel.tsx'

/**
 * The registrations are the one source for the lists, the seating, the totals and the finish. The
 * known players go to the two registration forms alone.
 */
interface PlayerManagementProps {
  tournament: Tables<'tournaments'>
  players: KnownPlayer[]
  registrations: Registration[]
  /** More than the entries has changed: players were created, or the tournament has ended. */
  onRegistrationUpdate: () => void
  /** Somebody went out in this place; so many are left. */
  onEliminated: (name: string, place: number, remaining: number) => void
}

/**
 * Settings that depend on no props, spread into the panel's settings below. The request list gets
 * grantedWhenUnset as well, as chipsWhenUnset, so the panel and the amounts on the request buttons
 * start from the same number.
 */
const RULES = {
  texts: MANAGEMENT_TEXTS,
  grantedWhenUnset: 10_000,
  removalText: (name: string) => `Игрок ${name} будет полностью удалён из турнира (не явился).`,
}

/** Runs the players of a tournament from the overview, from the first name to the last place. */
export function PlayerManagement(props: PlayerManagementProps) {
  const { tournament, players, registrations, onRegistrationUpdate, onEliminated } = props
  // The settings object is new on each render because onEliminated closes over the current props;
  // only the part in RULES stays the same.
  const { lists, paidPlaces, actions, act, confirmRequests, dialog, isOver } = useEntryPanel(
    tournament,
    registrations,
    {
      ...RULES,
      // Wraps the parent's callback of the same name. If three are playing and one goes out,
      // remaining is 2 and only the parent hears of it; at the next one it is 1, so the toast
      // comes first and the parent is told after it. An entry without a player is reported with an
      // empty name.
      onEliminated(entry, place, remaining) {
        if (remaining <= 1) toast.info('Турнир готов к завершению', 'Остался один игрок')
        onEliminated(entry.player?.name ?? '', place, remaining)
      },
    },
  )
  const { registered, playing, eliminated, requesting } = lists
  const { addon } = openEntries(tournament, 'platform')
  // Remembered by addon, so a render for some other reason gives the lists the same arrays of
  // actions as before.
  const rowActions = useMemo(() => managementRowActions({ addon }), [addon])
  // Counted from all registrations and not from the tab lists, so the total covers every status.
  const figures = getEntryFigures(registrations, tournament)

  // What the three entry lists have in common; each adds its own entries, row actions and empty
  // state. A null number of players per table becomes undefined here, which leaves the choice to
  // the list.
  const rows = {
    act,
    paidPlaces,
    setChips: actions.setChips,
    playersPerTable: tournament.players_per_table ?? undefined,
  }
  // Both registration forms get the same props, so a name is judged against the same players and
  // entries in either of them.
  const form = { tournament, players, entries: registrations, actions, onRegistered: onRegistrationUpdate }
  // Built anew on each render so that the counts in the labels follow the lists: with 3 registered
  // and 12 playing they read "Ожидают (3)" and "Активные (12)". The ids are constant although the
  // labels change, so an id still names its tab after a count has moved. The button that confirms
  // everybody is drawn only when somebody waits, and the eliminated get an empty list of actions
  // once isOver is true.
  const tabs = [
    {
      id: 'registration',
      label: 'Регистрация',
      keepsInput: true,
      content: (
        <SimpleGrid minColWidth="18rem" autoFlow="auto-fit">
          <Card title="Добавить игрока">
            <RegisterByName {...form} />
          </Card>
          <Card title="Массовая регистрация">
            <RegisterByList {...form} />
          </Card>
        </SimpleGrid>
      ),
    },
    {
      id: 'pending',
      label: `Ожидают (${registered.length})`,
      content: (
        <>
          <SectionHeading
            level={3}
            title="Ожидают подтверждения"
            caption={counted(registered.length, PLAYERS)}
          >
            <PostToTelegram tournamentId={tournament.id} label="Telegram" disabled={!registered.length} />
            {registered.length > 0 && (
              <Button
                leftSection={<Check size={18} aria-hidden />}
                onClick={() => actions.confirm(registered)}
              >
                Все ({registered.length})
              </Button>
            )}
          </SectionHeading>
          <EntryList
            {...rows}
            entries={registered}
            rowActions={rowActions.registered}
            empty={
              <EmptyState
                icon={UserCheck}
                title="Нет ожидающих игроков"
                text="Все зарегистрированные подтверждены"
              />
            }
          />
        </>
      ),
    },
    {
      id: 'active',
      label: `Активные (${playing.length})`,
      waiting: requesting.length,
      content: (
        <>
          <RequestList
            requests={requesting}
            tournament={tournament}
            chipsWhenUnset={RULES.grantedWhenUnset}
            act={act}
            confirmRequests={confirmRequests}
          />
          <SectionHeading level={3} title="Активные участники" caption={counted(playing.length, PLAYERS)} />
          <EntryList
            {...rows}
            entries={playing}
            rowActions={rowActions.playing}
            empty={<EmptyState icon={Users} title="Нет активных игроков" text="Зарегистрируйте участников" />}
          />
        </>
      ),
    },
    {
      id: 'eliminated',
      label: `Выбывшие (${eliminated.length})`,
      content: (
        <>
          <SectionHeading level={3} title="Выбывшие игроки" caption="Порядок выбывания" />
          <EntryList
            {...rows}
            entries={eliminated}
            rowActions={isOver ? [] : rowActions.eliminated}
            empty={<EmptyState icon={UserX} title="Никто еще не выбыл" />}
          />
        </>
      ),
    },
    {
      id: 'seating',
      label: 'Рассадка',
      content: <TableSeating tournament={tournament} registrations={registrations} />,
    },
    {
      id: 'finish',
      label: 'Завершение',
      content: (
        <>
          <SectionHeading level={3} title="Завершение турнира" caption="Автоматический расчет рейтингов" />
          <FinishTournament
            tournament={tournament}
            entries={registrations}
            lists={lists}
            finish={actions.finishTournamentWithRatings}
            onFinished={onRegistrationUpdate}
          />
        </>
      ),
    },
  ]
  // The totals and the dialog stand outside the tabs, so they are drawn whichever tab is open. A
  // dialog inside one tab's content would depend on that tab being shown.
  return (
    <section aria-label="Игроки турнира">
      <PanelTabs tabs={tabs} label="Игроки турнира" />
      <Box mt="lg">
        <Figures
          items={[
            ['Всего', figures.entries],
            ['Активных', figures.playing],
            ['Re-entry', figures.reentries],
            ['RPS пул', formatNumber(rpsPool(tournament, registrations, 'total down'))],
          ]}
        />
      </Box>
      {dialog}
    </section>
  )
}
