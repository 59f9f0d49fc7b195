/*
 * Lists a tournament's rules in the lobby, grouped under headings. listFacts turns the tournament
 * and its entries into titled groups of label and value pairs, with false in place of a fact that
 * doesn't apply. The component then drops the false ones, leaves out a group that has nothing
 * left, and draws the rest in the order given. The general notes go under the first group.
 */
import { Stack, Text } from '@mantine/core'
import { formatRps } from '@/tournament/record/money.ts'
import { Facts } from '@/ui/figures/Facts.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatDateTime, formatNumber } from '@/ui/text/format.ts'
import { formatFormat } from '../../facts.ts'
import { DIAMONDS_A_POINT, findPointsPool, formatBounty, formatPrizes } from '../../prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../queries.ts'
import { isLeft } from './figures.ts'

/**
 * Rounds down to whole minutes: 90 seconds read as 1, and anything under 60 as 0.
 */
const minutes = (seconds: number) => `${Math.floor(seconds / 60)} мин`

/**
 * The false lets a rule be written in place as a condition followed by its pair. Conditions on
 * numbers and texts have to be comparisons, such as > 0 or !== '', since a bare 0 or '' isn't
 * false and would get past the filter in the component.
 */
type Fact = [label: string, value: string] | false

/** The rules, by subject. */
function listFacts(tournament: OnlineTournament, entries: OnlineEntry[]): [title: string, facts: Fact[]][] {
  const { buy_in, tickets_for_top, time_bank_initial, break_interval, break_duration } = tournament
  // A registration start, actual start or finish that is null gets no row, whereas the scheduled
  // start is listed in any case.
  const { rebuy_enabled, addon_enabled, registration_start, started_at, finished_at } = tournament
  const count = formatNumber
  // An empty text stands for no bounty, and its row is then left out.
  const bounty = formatBounty(tournament)
  return [
    [
      'Система призов',
      [
        ['Бай-ин', `${count(buy_in)} 💎`],
        ['RPS пул', formatRps(findPointsPool(tournament, entries.length))],
        ['Призы', formatPrizes(tournament, entries.length)],
        bounty !== '' && ['Баунти', bounty],
        tickets_for_top > 0 && ['Билеты на офлайн', `Топ-${tickets_for_top} получают входы`],
      ],
    ],
    [
      'Основная информация',
      [
        ['Формат', formatFormat(tournament)],
        ['Стартовые фишки', count(tournament.starting_chips)],
      ],
    ],
    [
      'Игроки',
      [
        ['Зарегистрировано', `${entries.length} из ${count(tournament.max_players)}`],
        ['Минимум для старта', count(tournament.min_players)],
        ['Осталось в игре', count(entries.filter(isLeft).length)],
      ],
    ],
    [
      'Время',
      [
        ['Длительность уровня', minutes(tournament.level_duration)],
        ['Время на действие', `${tournament.action_time_seconds} сек`],
        time_bank_initial > 0 && [
          'Тайм-банк',
          `${time_bank_initial} сек (+${tournament.time_bank_per_level}/ур)`,
        ],
        break_interval > 0 && ['Перерывы', `каждые ${break_interval} ур. по ${minutes(break_duration)}`],
      ],
    ],
    [
      'Ребай и Аддон',
      [
        rebuy_enabled && [
          'Ребай',
          `${count(tournament.rebuy_cost)} 💎 → ${count(tournament.rebuy_chips)} фишек (до ур. ${tournament.rebuy_end_level})`,
        ],
        addon_enabled && [
          'Аддон',
          `${count(tournament.addon_cost)} 💎 → ${count(tournament.addon_chips)} фишек (на ур. ${tournament.addon_level})`,
        ],
      ],
    ],
    [
      'Поздняя регистрация',
      [
        tournament.late_registration_enabled && [
          'Доступна до уровня',
          String(tournament.late_registration_level),
        ],
      ],
    ],
    [
      'Даты',
      [
        registration_start !== null && ['Начало регистрации', formatDateTime(registration_start)],
        ['Запланированный старт', formatDateTime(tournament.scheduled_start_at)],
        started_at !== null && ['Фактический старт', formatDateTime(started_at)],
        finished_at !== null && ['Завершён', formatDateTime(finished_at)],
      ],
    ],
  ]
}

/**
 * Each note is also its own React key, so no two may be the same. The rate is taken from
 * DIAMONDS_A_POINT, so that the words keep up with the constant.
 */
const NOTES = [
  '💎 Алмазы на деньги не меняются',
  `📊 RPS очки = рейтинговые баллы: 1 RPS за каждые ${DIAMONDS_A_POINT} 💎 приза`,
  '🎟️ Входы = участие в офлайн турнирах (90 дней)',
]

interface TournamentLobbyInfoTabProps {
  tournament: OnlineTournament
  entries: OnlineEntry[]
}

export const TournamentLobbyInfoTab = ({ tournament, entries }: TournamentLobbyInfoTabProps) => (
  <Stack gap="lg">
    {listFacts(tournament, entries).map(([title, facts], index) => {
      // Rebuys and late registration consist of optional facts only, so these groups can end up
      // empty, and then their heading goes too. The index counts the groups before any is left
      // out. The first one has three rows that don't depend on a condition, so the notes under it
      // are shown for every tournament.
      const items = facts.filter((fact) => fact !== false)
      return (
        items.length > 0 && (
          <Stack key={title} gap="sm">
            <SectionHeading level={3} title={title} />
            <Facts items={items} />
            {!index && (
              <Text size="sm" c="dimmed">
                {NOTES.map((note) => (
                  <span key={note}>
                    {note}
                    <br />
                  </span>
                ))}
              </Text>
            )}
          </Stack>
        )
      )
    })}
  </Stack>
)
