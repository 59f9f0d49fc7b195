/*
 * Runs `NotificationManager` against stubs for storage, sound and vibration. The tests use `new`
 * instead of `getInstance`, so each starts with its own manager; a second one built over the same
 * `stored` map plays the part of a page reload.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { NotificationManager } from './manager.ts'

const stored = new Map<string, string>()
const played: string[] = []
const vibrate = vi.fn()

beforeEach(() => {
  stored.clear()
  played.length = 0
  vibrate.mockClear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  vi.stubGlobal(
    'Audio',
    class {
      constructor(private file: string) {}
      /**
       * `playSound` calls `catch` on the result, so this has to return a promise.
       */
      play = async () => played.push(this.file)
    },
  )
  vi.stubGlobal('navigator', { vibrate })
})

it('keeps the newest hundred over a reload', () => {
  const manager = new NotificationManager()
  // Places run from 101 down to 1, so place 1 is the newest entry and place 101 is the one that
  // drops out.
  for (let place = 101; place > 0; place--) manager.playerEliminated('Барон', place, 't')
  manager.markAsRead(manager.getNotifications()[0]?.id ?? '')

  const reloaded = new NotificationManager()
  const history = reloaded.getNotifications()
  expect(history).toHaveLength(100)
  expect(history[0]).toMatchObject({ message: 'Барон занял 1 место', timestamp: expect.any(Date) })
  // The newest entry was marked as read before the reload, and that was stored: 100 - 1 = 99.
  expect(reloaded.getUnreadCount()).toBe(99)
})

it('sounds and vibrates as the type, the caller and the user want it', () => {
  const manager = new NotificationManager()
  manager.prizeWon(500, 1, 't')
  manager.notify('balance_update', 'Баланс', '')
  // `balance_update` is silent unless the caller asks for sound, so only this second call is
  // heard.
  manager.notify('balance_update', 'Баланс', '', { sound: true })
  expect(played).toEqual(['/sounds/prize.mp3', '/sounds/notification.mp3'])
  expect(vibrate).toHaveBeenNthCalledWith(1, [100, 50, 100])

  manager.savePreferences({ sound: false, vibrate: false })
  vibrate.mockClear()
  manager.dealProposed('t')
  expect(played).toHaveLength(2)
  expect(vibrate).not.toHaveBeenCalled()
  expect(new NotificationManager().getPreferences()).toMatchObject({ sound: false, enabled: true })
})

it('names the ante only when there is one, and the urgency that the event has', () => {
  const manager = new NotificationManager()
  expect(manager.levelChange(3, 100, 200, 0, 't').message).toBe('Блайнды: 100/200')
  expect(manager.levelChange(4, 100, 200, 25, 't').message).toBe('Блайнды: 100/200 (анте 25)')
  expect(manager.getPriorityForType('hand_for_hand')).toBe('medium')
  // `handForHand` passes its own priority, which beats the `medium` of the table.
  expect(manager.handForHand(10, 't').priority).toBe('high')
})

it('goes on when a listener or the storage fails', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The unreadable history is dropped and the list starts empty, hence exactly two entries at the
  // end.
  stored.set('tournament_notifications', 'not json')
  const manager = new NotificationManager()
  const heard = vi.fn()
  manager.subscribe(() => {
    throw new Error('broken')
  })
  // It is added after the listener that throws, so it is reached only if each error is caught on
  // its own.
  const stop = manager.subscribe(heard)
  manager.finalTable('t')
  stop()
  manager.finalTable('t')
  expect(heard).toHaveBeenCalledOnce()
  expect(manager.getNotifications()).toHaveLength(2)
})
