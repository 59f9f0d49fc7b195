import { expect, it } from 'vitest'
import { buildFallbackOptimization, FIRST_YANDEX_FORM, ROOM } from './yandex.ts'

const LONG = 'покер, '.repeat(30)

it.each([
  [
    {},
    'Tavrello — покерный клуб, Москва: турниры и рейтинг',
    'Tavrello — покерный клуб, Москва: рейтинговая система RPS, премиум сервис, элитное сообщество. Расписание турниров и запись онлайн.',
  ],
  [
    { region: '', uniqueFeatures: 'Играем до утра. ' },
    'Tavrello — покерный клуб: турниры и рейтинг',
    'Tavrello — покерный клуб: Играем до утра. Расписание турниров и запись онлайн.',
  ],
  [
    { businessType: LONG, uniqueFeatures: LONG },
    'Tavrello, Москва: турниры и рейтинг',
    'Tavrello, Москва. Расписание турниров и запись онлайн.',
  ],
])('words %j whole, and as long as a search shows', (typed, title, description) => {
  const words = buildFallbackOptimization({ ...FIRST_YANDEX_FORM, ...typed })
  expect(words).toMatchObject({ title, description })
  expect([title.length <= ROOM.title, description.length <= ROOM.description]).toEqual([true, true])
})
