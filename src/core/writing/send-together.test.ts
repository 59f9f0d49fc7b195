/*
 * Drives runWrite, the turns of a line and sendTogether against a fake rpc that holds back its
 * answers. Change 1 goes out alone; 2, 3 and 4 share the next turn and leave in one call; the
 * removal, which cannot wait on the device, takes a turn behind them.
 */
import { QueryClient } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { runWrite } from './run-write.ts'

const rpc = vi.fn()
// The factory is hoisted above `rpc`, so it may touch it only once a request is made.
vi.mock('../backend/backend-client.ts', () => ({
  backendClient: { rpc: (...call: unknown[]) => ({ abortSignal: () => rpc(...call) }) },
}))
vi.mock('../backend/connection.ts', () => ({
  isOnline: () => true,
  // isUnreachable has to recognise this message by its "fetch", or change 4 would fail instead of
  // being kept.
  unreachable: () => new Error('fetch failed'),
}))
vi.mock('../reading/live-reading.ts', () => ({}))
vi.mock('./messages.ts', () => ({ tellSuccess() {}, tellFailure() {}, tellWaiting() {} }))
const { connectDeviceQueue } = await import('./device-queue.ts')
const { sendTogether } = await import('./send-together.ts')

test('what is pressed on a slow line goes out in its order, together with what waits for the same answer', async () => {
  const sent: string[][] = []
  let arrive = () => {}
  const hasArrived = new Promise<void>((resolve) => {
    arrive = resolve
  })
  rpc.mockImplementation(async (name: string, { p_key, p_changes }) => {
    const ids: string[] = p_changes?.map(({ id }: { id: string }) => id) ?? [p_key]
    // Noted before the answer is awaited, so that a call can be seen while it is still open.
    sent.push([name, ...ids])
    await hasArrived
    if (!p_changes) return { data: `${p_key} is done` }
    // The database had no time for the last one.
    const outcomes = ids.slice(0, 2).map((id) => ({ answer: `${id} is done`, code: id === '2' && 'PT409' }))
    return { data: outcomes }
  })
  connectDeviceQueue({ keep: async () => {}, count: () => 0, send: async () => {} })
  const queries = new QueryClient()
  const press = (id: string) => {
    const change = { id, action: 'eliminate_player', payload: {} }
    const whenOffline = { ...change, tournament_id: 't', title: id, answer: `${id} waits` }
    return runWrite(queries, { id, line: 't', send: () => sendTogether(change), whenOffline })
  }
  const first = press('1')
  // Until turn 1 has begun, later presses would join it and all four would go out in one call.
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  const others = ['2', '3', '4'].map(press)
  const removal = runWrite(queries, { line: 't', send: async () => sent.push(['remove_entries']) })
  arrive()
  // 2 is refused by its code, 3 is answered, and 4, having no outcome, counts as unreachable and
  // gives its offline answer.
  expect(await Promise.all([first, ...others])).toEqual(['1 is done', undefined, '3 is done', '4 waits'])
  await removal
  expect(sent).toEqual([
    ['eliminate_player', '1'],
    ['send_waiting_changes', '2', '3', '4'],
    ['remove_entries'],
  ])
  connectDeviceQueue(undefined)
})
