import { expect, it } from 'vitest'
import { buildFallbackOptimization, FIRST_YANDEX_FORM, ROOM } from './yandex.ts'

const LONG = 'покер, '.repeat(30)

it.each([
  [
    {},
    'Покерный клуб, Москва: турниры и рейтинг — Tavrello',
    'Покерный клуб, Москва: рейтинговая система RPS, премиум сервис, элитное сообщество. Расписание турниров и запись онлайн.',
  ],
  [
    { region: '', uniqueFeatures: '' },
    'Покерный клуб: турниры и рейтинг — Tavrello',
    'Покерный клуб. Расписание турниров и запись онлайн.',
  ],
  [
    { businessType: LONG, uniqueFeatures: LONG },
    'Турниры и рейтинг — Tavrello',
    'Расписание турниров и запись онлайн.',
  ],
])('words %j whole, and as long as a search shows', (typed, title, description) => {
  const words = buildFallbackOptimization({ ...FIRST_YANDEX_FORM, ...typed })
  expect(words).toMatchObject({ title, description })
  expect([title.length <= ROOM.title, description.length <= ROOM.description]).toEqual([true, true])
})
