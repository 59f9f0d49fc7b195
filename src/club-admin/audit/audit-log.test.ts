import { expect, it } from 'vitest'
import { auditFigures, buildAuditLog, countDays, findEntries, inPeriod } from './audit-log.ts'

const NOW = new Date(2026, 4, 15, 12)
const at = (day: number, hour = 10) => new Date(2026, 4, day, hour).toISOString()
const anna = { id: 'a', name: 'Анна', avatar_url: null }

const tournament = (id: string, status: string, finished_at: string | null = null) => ({
  id,
  name: id,
  status,
  created_at: at(8),
  started_at: status === 'running' ? at(14) : null,
  finished_at,
})

const LOG = buildAuditLog({
  tournaments: [
    tournament('Новый', 'registration'),
    tournament('Идёт', 'running'),
    tournament('Был', 'finished', at(15)),
    tournament('Без конца', 'completed'),
  ],
  registrations: [
    { id: '1', tournament_id: 'Идёт', created_at: at(14, 9), player: anna },
    { id: '2', tournament_id: 'прочий', created_at: at(7), player: null },
  ],
  results: [
    { id: '3', tournament_id: 'Был', created_at: at(15), position: 1, elo_change: 5, player: anna },
    { id: '4', tournament_id: 'Был', created_at: at(15), position: 2, elo_change: 0, player: null },
  ],
  corrections: [
    {
      id: '5',
      created_at: at(6),
      rating_before: 100,
      rating_after: 350,
      reason: 'Перенос',
      corrected_by: 'Олег',
      player: anna,
    },
  ],
})

it('tells what has happened from what it has left behind, the latest first', () => {
  expect(LOG.map(({ description, actor }) => `${actor}: ${description}`)).toEqual([
    'Директор: Завершён турнир «Был»',
    'Система: Анна: место 1, ELO +5',
    'Система: Игрок: место 2, ELO 0',
    'Директор: Запущен турнир «Идёт»',
    'Анна: Анна зарегистрирован в «Идёт»',
    'Система: Создан турнир «Новый»',
    'Система: Создан турнир «Идёт»',
    'Система: Создан турнир «Был»',
    'Система: Создан турнир «Без конца»',
    'Игрок: Игрок зарегистрирован в «турнир»',
    'Олег: Анна: рейтинг исправлен на 350. Перенос',
  ])
})

it('counts a period by local days', () => {
  const week = inPeriod(LOG, '7d', NOW)
  expect(week).toHaveLength(9)
  const days = countDays(week, '7d', NOW)
  expect(days).toHaveLength(7)
  expect(days.slice(-2)).toEqual([
    { date: '14.05', events: 2, players: 1 },
    { date: '15.05', events: 3, players: 0 },
  ])
  // On the 8th, the 14th and the 15th.
  expect(auditFigures(week, NOW)).toEqual({ total: 9, today: 3, trend: 1, actors: 3, perDay: 3 })
  expect(auditFigures([], NOW)).toMatchObject({ total: 0, perDay: 0 })
  expect(countDays(LOG, 'all', NOW)).toHaveLength(30)
})

it('is searched by what happened and by whom', () => {
  expect(findEntries(LOG, 'all', 'директор')).toHaveLength(2)
  expect(findEntries(LOG, 'rating', 'анна')).toHaveLength(2)
  expect(findEntries(LOG, 'finance', '')).toEqual([])
})
