/*
 * Checks that the templates read as whole sentences, both with the place and features filled in
 * and without them.
 */
import { expect, it } from 'vitest'
import { buildFallbackOptimization, FIRST_YANDEX_FORM } from './yandex.ts'

// The second case empties both fields, so the comma before the place and the whole features
// sentence have to vanish too.
it.each([
  [
    {},
    'Покерный клуб, Москва - Tavrello | Турниры и рейтинг RPS',
    'Премиальный покерный клуб Tavrello, Москва. Рейтинговая система RPS, премиум сервис, элитное сообщество. Турниры по покеру каждый день. Присоединяйтесь к лучшему покер клубу города!',
  ],
  [
    { region: '', uniqueFeatures: '' },
    'Покерный клуб - Tavrello | Турниры и рейтинг RPS',
    'Премиальный покерный клуб Tavrello. Турниры по покеру каждый день. Присоединяйтесь к лучшему покер клубу города!',
  ],
])('words %j as whole sentences', (typed, title, description) => {
  // Compares the title and description alone; the other members may differ.
  expect(buildFallbackOptimization({ ...FIRST_YANDEX_FORM, ...typed })).toMatchObject({ title, description })
})
