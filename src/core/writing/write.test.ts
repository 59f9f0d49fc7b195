/*
 * Checks how failures become words for a person, and how the code of an already stored change
 * turns into a success for callers of both unwrap and changedRows.
 */
import { expect, it, vi } from 'vitest'
import { unanswered, unreachable } from '../backend/connection.ts'
import { changedRows, failureText, Refused, unwrap } from './write.ts'

vi.spyOn(console, 'error').mockImplementation(() => {})

// Order and type of the checks matter: 42501 with an English message falls through to the fixed
// words, and the DOMException's numeric code is ignored, since as text 22 would match the rule for
// unsuitable values.
it.each<[string, unknown]>([
  ['Места закончились', new Refused('Места закончились')],
  ['Турнир заполнен', { code: 'PT409', message: 'Турнир заполнен' }],
  ['Недостаточно прав', { code: '42501', message: 'permission denied' }],
  ['Нет связи с сервером. Попробуйте ещё раз', unreachable()],
  ['Нет связи с сервером. Попробуйте ещё раз', { code: '', message: 'TypeError: Failed to fetch' }],
  [
    'Ответ не пришёл, хотя всё могло сохраниться. Нажмите ещё раз, ничего не меняя: дважды это не запишется',
    unanswered(),
  ],
  ['Слишком много запросов сразу. Попробуйте через минуту', new Error('HTTP 429: {"code":"429"}')],
  [
    'Что-то пошло не так. Попробуйте ещё раз',
    new DOMException('The quota is exceeded', 'QuotaExceededError'),
  ],
  ['Что-то пошло не так. Попробуйте ещё раз', undefined],
])('says «%s»', (words, failure) => {
  expect(failureText(failure)).toBe(words)
})

it('takes what was stored by an earlier try for a success, whatever the caller expects', async () => {
  const stored = { data: null, error: { code: 'PT425', message: 'Это уже сохранено' } }
  expect(await unwrap<{ success: boolean; error?: string }>(Promise.resolve(stored as never))).toMatchObject({
    success: true,
  })
  expect(await changedRows({ select: async () => stored })).toHaveLength(1)
})
