/*
 * Sends five toasts through the real notifications store as on a phone, and checks which of them
 * each newcomer leaves standing.
 */
import { notificationsStore } from '@mantine/notifications'
import { expect, it, vi } from 'vitest'
import { toast } from './toast.ts'

vi.stubGlobal('matchMedia', () => ({ matches: true }))
// Time stands still, so a toast goes only when a later one makes room.
vi.useFakeTimers()

it('a phone keeps the way back from a slip whatever else is told, until there is another', () => {
  // The id of an undo begins with a number, not its title, so its text is matched.
  const shown = () =>
    notificationsStore.getState().notifications.map(({ id }) => id?.match(/Анна|Борис|Вера|связь|час/)?.[0])
  const offer = { label: 'Вернуть в игру', accept: vi.fn(), isUndo: true }
  toast.info('Игрок выбыл', 'Анна', offer)
  toast.success('Есть связь')
  toast.success('Отправлено', 'час назад')
  expect(shown()).toEqual(['Анна', 'час'])
  toast.warning('Новый запрос', 'Вера', { label: 'К запросам', accept: vi.fn() })
  expect(shown()).toEqual(['Анна', 'Вера'])
  // Both offers go: Анна's to the newer undo, Вера's because it has no `isUndo`.
  toast.info('Игрок выбыл', 'Борис', offer)
  expect(shown()).toEqual(['Борис'])
})
