import { readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import { describe, expect, it, vi } from 'vitest'

const source = readFileSync('public/sw-push.js', 'utf8')
const origin = 'https://club.example'

/** The worker among these open windows. */
function startWorker(addresses: string[] = [], isUnsaved = false) {
  const handlers: Record<string, (event: object) => void> = {}
  // Each window has mocks of its own, so a test can tell which of several was led on.
  const windows = addresses.map((url) => ({
    url,
    navigate: vi.fn(async () => {}),
    focus: vi.fn(),
    // Answers through the port that came with the message whether something typed is unsaved, as
    // an open page would.
    postMessage: (_: object, [port]: MessagePort[]) => port?.postMessage(isUnsaved),
  }))
  const showNotification = vi.fn()
  const openWindow = vi.fn()
  const self = {
    location: { origin },
    registration: { showNotification },
    clients: { matchAll: async () => windows, openWindow },
    addEventListener: (name: string, handler: (event: object) => void) => {
      handlers[name] = handler
    },
  }
  // Whatever the worker fetches, this is the answer. The name becomes the title of a push that
  // brings none.
  const fetch = async () => Response.json({ name: 'Клуб' })
  // The script sees these globals and the language's own, so one that uses a further browser
  // function needs it added here.
  runInNewContext(source, { self, URL, fetch, MessageChannel, setTimeout })
  const send = async (name: string, event: object) => {
    let work: unknown
    handlers[name]?.({
      ...event,
      // The handler returns nothing; its promise comes through `waitUntil`. Without catching it,
      // the checks would run before the work is done.
      waitUntil: (promise: unknown) => {
        work = promise
      },
    })
    await work
  }
  // Without an action the body of the notification was pressed; 'close' stands for its button.
  const click = (url?: string, action = '') =>
    send('notificationclick', { action, notification: { close() {}, data: { url } } })
  return { windows, showNotification, openWindow, send, click }
}

describe('a push', () => {
  // For mere text `json` throws, as a real push does, and the worker has to fall back on `text`.
  const message = (text: string) => ({ data: { text: () => text, json: () => JSON.parse(text) } })

  it.each([
    [
      'with all its parts',
      message(
        '{"title":"Место освободилось","body":"Успейте занять","data":{"event":"queue_spot_available"}}',
      ),
      ['Место освободилось', { body: 'Успейте занять', tag: 'queue_spot_available', renotify: true }],
    ],
    [
      'that is mere text',
      message('Игра началась'),
      ['Клуб', { body: 'Игра началась', tag: 'default', data: {} }],
    ],
    ['without content', {}, ['Клуб', { body: 'Новое уведомление' }]],
  ])('%s is shown', async (_, event, [title, options]) => {
    const { showNotification, send } = startWorker()
    await send('push', event)
    // Only the named options are compared, so others that the worker sets don't fail a case.
    expect(showNotification).toHaveBeenCalledWith(title, expect.objectContaining(options))
  })
})

describe('a click on a notification', () => {
  it('leads the open page of this site to its address', async () => {
    // A foreign origin, an address that can't be parsed and a page of this site: only the third
    // may be led, and the second must not stop the search.
    const { windows, openWindow, click } = startWorker(['https://other.example/', 'nonsense', `${origin}/a`])
    await click('/tournaments')
    expect(windows.map(({ navigate }) => navigate.mock.calls)).toEqual([[], [], [[`${origin}/tournaments`]]])
    expect(windows[2]?.focus).toHaveBeenCalledOnce()
    expect(openWindow).not.toHaveBeenCalled()
  })

  it('leaves a page where it is on which something typed would be lost', async () => {
    const { windows, click } = startWorker([`${origin}/a`], true)
    await click('/tournaments')
    expect(windows[0]?.navigate).not.toHaveBeenCalled()
    // The window still comes to the front, so the press isn't without effect.
    expect(windows[0]?.focus).toHaveBeenCalledOnce()
  })

  it('opens a page of its own where the open one refuses to be led', async () => {
    const { windows, openWindow, click } = startWorker([`${origin}/a`])
    // Replaces the mock that succeeds: browsers may reject `navigate`, for instance for a page
    // that the worker doesn't control.
    windows[0]?.navigate.mockRejectedValue(new TypeError())
    await click('/tournaments')
    expect(openWindow).toHaveBeenCalledWith(`${origin}/tournaments`)
  })

  it('opens a page where there is none, and nothing when it only closes', async () => {
    const { openWindow, click } = startWorker()
    await click('/tournaments', 'close')
    await click()
    // One call for two clicks: 'close' opens nothing even though it has an address, and the click
    // without an address opens the start page.
    expect(openWindow.mock.calls).toEqual([[`${origin}/`]])
  })
})
