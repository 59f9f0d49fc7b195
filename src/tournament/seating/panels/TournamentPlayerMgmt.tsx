import { Badge, Button, Stack } from '@mantine/core'
import { UserPlus } from 'lucide-react'
import { useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { PostToTelegram } from '../ending/PostToTelegram.tsx'
import { type EntryTexts, MANAGEMENT_TEXTS } from '../entries/entry-texts.ts'
import {
  ADD_ADDON,
  ADD_REENTRY,
  CONFIRM,
  ELIMINATE,
  REMOVE,
  RESTORE,
  UNDO_REENTRY,
  when,
} from '../entries/row-actions.ts'
import type { Registration } from '../queries.ts'
import { PlayerPicker } from '../register/PlayerPicker.tsx'
import { type EntryPanel, type PanelSettings, useEntryPanel } from '../use-entry-panel.tsx'
import { ACTIVE_TAB, ELIMINATED_TAB, SEATING_TAB } from './common-tabs.tsx'
import { EntryFigures } from './EntryFigures.tsx'
import { type EntryTab, EntryTabs } from './EntryTabs.tsx'
import { RegisteredPlayers } from './RegisteredPlayers.tsx'

const REENTRIES_FAILED = 'Не удалось обновить повторные входы'
const STOCK_ADDED = 'Участник получил дополнительный инвентарь'

const TEXTS: EntryTexts = {
  ...MANAGEMENT_TEXTS,
  confirm: {
    done: ({ name }) => ['Статус обновлен', `${name} отмечен как активный участник`],
    failed: 'Не удалось обновить статус',
  },
  remove: {
    done: ({ name }) => ['Регистрация удалена', `${name} удален из списка участников`],
    failed: 'Не удалось удалить регистрацию',
  },
  addReentry: { done: () => ['Повторный вход добавлен', STOCK_ADDED], failed: REENTRIES_FAILED },
  undoReentry: { done: () => ['Повторный вход удален', 'Инвентарь убран'], failed: REENTRIES_FAILED },
  addAddon: {
    done: () => ['Дополнительный набор добавлен', STOCK_ADDED],
    failed: 'Не удалось обновить дополнительные наборы',
  },
}

const SETTINGS: PanelSettings = {
  texts: TEXTS,
  viewer: 'platform',
  removalText: (name, isPlaying) =>
    isPlaying
      ? `Игрок ${name} будет удален из списка участников без присвоения призового места.`
      : `Игрок ${name} будет удален из списка зарегистрированных. Он не пришел на турнир и не будет учитываться в призовых местах.`,
  rowActions: ({ addon }) => ({
    registered: [CONFIRM, REMOVE],
    playing: [
      { ...ELIMINATE, title: 'Исключить игрока (с присвоением места)' },
      { ...ADD_REENTRY, label: 'Добавить повторный вход' },
      { ...UNDO_REENTRY, label: 'Убрать повторный вход' },
      ...when(addon, { ...ADD_ADDON, label: 'Добавить дополнительный набор' }),
      { ...REMOVE, label: 'Удалить из регистрации (без призовых)', tone: undefined },
    ],
    eliminated: [RESTORE, ADD_REENTRY],
  }),
}

const TABS: EntryTab[] = [
  { id: 'overview', label: 'Обзор', show: (panel) => <Overview panel={panel} /> },
  {
    id: 'registration',
    label: 'Регистрация',
    counts: 'registered',
    show: (panel) => {
      const expected = panel.lists.registered.length + panel.lists.playing.length
      return (
        <RegisteredPlayers
          panel={panel}
          caption="Подтвердите участие игроков когда они придут на турнир"
          emptyText="Все зарегистрированные игроки подтверждены"
        >
          <Badge size="lg" variant="default">
            {expected} / {panel.tournament.max_players || '∞'}
          </Badge>
          <PostToTelegram tournamentId={panel.tournament.id} label="В Telegram" disabled={!expected} />
        </RegisteredPlayers>
      )
    },
  },
  ACTIVE_TAB,
  ELIMINATED_TAB,
  SEATING_TAB,
]

function Overview({ panel }: { panel: EntryPanel }) {
  const { tournament, hasRoom, full } = panel
  const [isPicking, setIsPicking] = useState(false)
  return (
    <Stack gap="md">
      <SectionHeading level={3} title={tournament.name} caption={full}>
        <Button
          leftSection={<UserPlus size={18} aria-hidden />}
          disabled={!hasRoom}
          onClick={() => setIsPicking(true)}
        >
          Добавить участников
        </Button>
      </SectionHeading>
      <EntryFigures panel={panel} />
      <PlayerPicker panel={panel} opened={isPicking} onClose={() => setIsPicking(false)} />
    </Stack>
  )
}

interface TournamentPlayerMgmtProps {
  tournament: Tables<'tournaments'>
  registrations: Registration[]
  /** The open part, which the page's address knows. */
  part?: string
  onPartChange?: (part: string) => void
}

/** The field of a tournament and its money at a glance, with everything that is done to the players. */
export function TournamentPlayerMgmt(props: TournamentPlayerMgmtProps) {
  const { tournament, registrations, ...part } = props
  const panel = useEntryPanel(tournament, registrations, SETTINGS)
  return (
    <section aria-label="Игроки турнира">
      <EntryTabs panel={panel} tabs={TABS} {...part} />
    </section>
  )
}
