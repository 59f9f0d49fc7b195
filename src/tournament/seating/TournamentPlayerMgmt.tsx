/*
 * Draws the tabbed panel from which one tournament's players are managed, from their registration
 * to the seating. useEntryPanel turns the tournament and its registrations into separate lists,
 * plus the actions, the act function and a dialog that the tabs share. The entry tabs feed these
 * into EntryList, each with its own row actions, while the overview tab sums up people, money and
 * chips. New players come in through a picker that the add button opens.
 */
import { Badge, Button, SimpleGrid } from '@mantine/core'
import { UserCheck, UserPlus, Users, UserX } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { Tables } from '@/core/database.types.ts'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatMoney, formatNumber } from '@/ui/format.ts'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState } from '@/ui/States.tsx'
import { openEntries } from '../record/entry-windows.ts'
import { rpsPool } from '../record/money.ts'
import { formatRps } from '../results/points.ts'
import { TableSeating } from './board/TableSeating.tsx'
import { EntryList } from './EntryList.tsx'
import { getEntryFigures } from './entry-lists.ts'
import { PLAYERS_TAB_TEXTS } from './entry-texts.ts'
import { PlayerPicker } from './PlayerPicker.tsx'
import { PostToTelegram } from './PostToTelegram.tsx'
import { sortByPlace } from './places.ts'
import type { Registration } from './queries.ts'
import { RequestList } from './RequestList.tsx'
import { hasRoom, type KnownPlayer } from './register-form.ts'
import { playersTabRowActions } from './row-actions.ts'
import { useEntryPanel } from './use-entry-panel.tsx'

/**
 * The optional pair part and onPartChange goes straight to PanelTabs as its value and change
 * handler, so a caller that doesn't track the open tab can leave both out.
 */
interface TournamentPlayerMgmtProps {
  tournament: Tables<'tournaments'>
  /**
   * Goes only into the form for the picker; the tabs are filled from registrations.
   */
  players: KnownPlayer[]
  registrations: Registration[]
  /** The open part, which the page's address knows. */
  part?: string
  onPartChange?: (part: string) => void
  /**
   * Reaches the picker as onRegistered. It isn't given to useEntryPanel, so the row actions don't
   * call it from here.
   */
  onRegistrationUpdate: () => void
}

/**
 * Kept outside the component so that the hook receives the same object on each render, and nothing
 * that depends on its identity is worked out again.
 */
const RULES = {
  texts: PLAYERS_TAB_TEXTS,
  // The wording turns on whether the player had been confirmed: one who is playing leaves without
  // a prize place, one who is only registered counts as not having come.
  removalText: (name: string, isPlaying: boolean) =>
    isPlaying
      ? `Игрок ${name} будет удален из списка участников без присвоения призового места.`
      : `Игрок ${name} будет удален из списка зарегистрированных. Он не пришел на турнир и не будет учитываться в призовых местах.`,
}

/** The field of a tournament and its money at a glance, with everything that is done to the players. */
export function TournamentPlayerMgmt(props: TournamentPlayerMgmtProps) {
  const { tournament, players, registrations, part, onPartChange, onRegistrationUpdate } = props
  // The dialog that comes back is an element and has to be rendered below, or what the hook wants
  // to show in it would not appear.
  const { lists, paidPlaces, actions, act, confirmRequests, dialog, isOver } = useEntryPanel(
    tournament,
    registrations,
    RULES,
  )
  // The first three fill a tab each and give the number in its label. Those requesting have no
  // tab: they stand above the playing entries, and their count marks that tab as waiting.
  const { registered, playing, eliminated, requesting } = lists
  const { addon } = openEntries(tournament, 'platform')
  // Depends on addon alone, so the row actions keep their identity when the tournament object is
  // replaced but addon still compares equal.
  const rowActions = useMemo(() => playersTabRowActions({ addon }), [addon])
  // One flag serves the add button in both places where it appears, since the picker is mounted
  // once.
  const [isPicking, setIsPicking] = useState(false)

  // What the three entry lists have in common. A table size of null is turned into undefined, so
  // that it counts as not given.
  const rows = {
    act,
    paidPlaces,
    setChips: actions.setChips,
    playersPerTable: tournament.players_per_table ?? undefined,
  }
  // The same object answers hasRoom and is spread into the picker, so the button and the picker
  // work from the same entries. These are all registrations, not one of the split lists.
  const form = { tournament, players, entries: registrations, actions, onRegistered: onRegistrationUpdate }
  // A single element used twice, in the overview's heading and in the empty registration list. It
  // is disabled once hasRoom says no, and the overview's caption then gives the reason.
  const addButton = (
    <Button
      leftSection={<UserPlus size={18} aria-hidden />}
      disabled={!hasRoom(form)}
      onClick={() => setIsPicking(true)}
    >
      Добавить участников
    </Button>
  )
  // Rebuilt on each render, as the labels carry live counts. The registration badge adds those
  // waiting and those playing but not those who are out: 12 registered and 20 playing with a
  // maximum of 50 read "32 / 50", and a maximum of null or 0 reads "∞". At a sum of 0 posting to
  // Telegram is disabled. Those who are out are sorted by place and lose their row actions once
  // the tournament is over.
  const tabs = [
    {
      id: 'overview',
      label: 'Обзор',
      content: (
        <>
          <SectionHeading
            level={3}
            title={tournament.name}
            caption={
              hasRoom(form)
                ? undefined
                : `Мероприятие заполнено. Максимальное количество участников: ${tournament.max_players}`
            }
          >
            {addButton}
          </SectionHeading>
          <FieldFigures tournament={tournament} entries={registrations} lists={lists} />
        </>
      ),
    },
    {
      id: 'registration',
      label: `Регистрация (${registered.length})`,
      content: (
        <>
          <SectionHeading
            level={3}
            title="Ожидают подтверждения"
            caption="Подтвердите участие игроков когда они придут на турнир"
          >
            <Badge size="lg" variant="default">
              {registered.length + playing.length} / {tournament.max_players || '∞'}
            </Badge>
            <PostToTelegram
              tournamentId={tournament.id}
              label="В Telegram"
              disabled={!(registered.length + playing.length)}
            />
          </SectionHeading>
          <EntryList
            {...rows}
            entries={registered}
            rowActions={rowActions.registered}
            empty={
              <EmptyState
                icon={UserCheck}
                title="Нет ожидающих игроков"
                text="Все зарегистрированные игроки подтверждены"
              >
                {addButton}
              </EmptyState>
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
            act={act}
            confirmRequests={confirmRequests}
          />
          <EntryList
            {...rows}
            entries={playing}
            rowActions={rowActions.playing}
            empty={
              <EmptyState
                icon={Users}
                title="Нет активных игроков"
                text="Подтвердите тех, кто пришёл, на вкладке «Регистрация»"
              />
            }
          />
        </>
      ),
    },
    {
      id: 'eliminated',
      label: `Выбывшие (${eliminated.length})`,
      content: (
        <EntryList
          {...rows}
          entries={sortByPlace(eliminated, 'first out')}
          rowActions={isOver ? [] : rowActions.eliminated}
          empty={<EmptyState icon={UserX} title="Никто еще не выбыл" />}
        />
      ),
    },
    {
      id: 'seating',
      label: 'Рассадка',
      content: <TableSeating tournament={tournament} registrations={registrations} />,
    },
  ]
  // The picker and the dialog stand beside the tabs, not inside one, so changing the tab doesn't
  // unmount them.
  return (
    <section aria-label="Игроки турнира">
      <PanelTabs tabs={tabs} label="Игроки турнира" value={part} onChange={onPartChange} />
      <PlayerPicker {...form} opened={isPicking} onClose={() => setIsPicking(false)} />
      {dialog}
    </section>
  )
}

interface FieldFiguresProps {
  tournament: Tables<'tournaments'>
  /**
   * The total is the length of this list, not the sum of the three lists below.
   */
  entries: Registration[]
  /**
   * Names only the lists that are counted here; the caller's object may hold more, such as the
   * requests.
   */
  lists: Record<'registered' | 'playing' | 'eliminated', Registration[]>
}

/**
 * The average stack is spread in only while somebody is playing, so with an empty field the line
 * is missing instead of showing an average over nobody. The cast keeps the pair a label and value
 * tuple.
 */
function FieldFigures({ tournament, entries, lists }: FieldFiguresProps) {
  const { fees, chips, averageStack } = getEntryFigures(entries, tournament)
  return (
    <SimpleGrid minColWidth="18rem">
      <Card title="Статистика участников">
        <Figures
          items={[
            ['Всего', entries.length],
            ['Ожидают', lists.registered.length],
            ['Активных', lists.playing.length],
            ['Выбыло', lists.eliminated.length],
          ]}
        />
      </Card>
      <Card title="Призовой фонд">
        <Figures
          items={[
            ['Орг взносы', formatMoney(fees.entries)],
            ['Повторные входы', formatMoney(fees.reentries)],
            ['Доп наборы', formatMoney(fees.addons)],
            ['Общий в RPS', formatRps(rpsPool(tournament, entries, 'each part'))],
          ]}
        />
      </Card>
      <Card title="Статистика фишек">
        <Figures
          items={[
            ['Всего фишек', formatNumber(chips)],
            ...(lists.playing.length ? ([['Средний стек', formatNumber(averageStack)]] as const) : []),
          ]}
        />
      </Card>
    </SimpleGrid>
  )
}
