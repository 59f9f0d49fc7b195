import { expect, it, vi } from 'vitest'
import type { OfflineAction } from './store.ts'
import { type Outcome, syncPendingActions } from './sync.ts'

vi.mock('@/core/backend-client.ts', () => ({ backendClient: {} }))

/** What the person says to late changes. */
const ANSWERS: Record<string, boolean> = { 'late, wanted': true, 'late, not wanted': false }

/** Actions by name, each with what becomes of every try. */
async function sync(
  outcomes: Record<string, Outcome['is'][]>,
  runs = 1,
  whileSending?: (add: (id: string) => void) => void,
) {
  const actions: OfflineAction[] = []
  const add = (id: string) => {
    const action = id.includes('late') ? 'store_clock' : 'eliminate_player'
    const change = { id, tournament_id: 't', action, payload: {}, title: id }
    actions.push({ ...change, account_id: 'me', timestamp: 0, retry_count: 0 })
  }
  Object.keys(outcomes).forEach(add)
  const find = (id: string) => actions.find((action) => action.id === id) as OfflineAction
  const store = {
    getActions: async () => structuredClone(actions),
    removeAction: async (id: string) => void actions.splice(actions.indexOf(find(id)), 1),
    refuseAction: async (id: string, refusal: string) => void Object.assign(find(id), { refusal }),
    incrementRetry: async (id: string) => void find(id).retry_count++,
  }
  const sent: string[] = []
  const replay = async ({ id }: OfflineAction): Promise<Outcome> => {
    sent.push(id)
    whileSending?.(add)
    whileSending = undefined
    const is = outcomes[id]?.shift() ?? 'arrived'
    return is === 'refused' ? { is, reason: 'Игрок уже выбыл' } : { is }
  }
  const late = {
    has: ({ id }: OfflineAction) => id.startsWith('late'),
    ask: async ([first]: OfflineAction[]) => ANSWERS[first?.id ?? ''],
  }
  const onProgress = vi.fn()
  let result = {}
  for (let run = 0; run < runs; run++)
    result = await syncPendingActions({ accountId: 'me', late, store, replay, onProgress })
  const left = actions.map(({ id, refusal }) => (refusal ? `${id}: ${refusal}` : id))
  return { sent, left, result, progress: onProgress.mock.calls.flat() }
}

it('sends in order, keeps what was refused to be read about, and goes on', async () => {
  const { sent, left, result, progress } = await sync({ a: [], b: ['refused'], c: [] })
  expect(sent).toEqual(['a', 'b', 'c'])
  expect(left).toEqual(['b: Игрок уже выбыл'])
  expect(result).toEqual({ synced: 2, failed: 1 })
  expect(progress).toEqual([
    { current: 1, total: 3, failed: 0 },
    { current: 2, total: 3, failed: 1 },
    { current: 3, total: 3, failed: 1 },
  ])
})

it('stops where the connection ends, and begins there again', async () => {
  expect((await sync({ a: [], b: ['unreachable'], c: [] })).left).toEqual(['b', 'c'])
  expect((await sync({ a: [], b: ['unreachable'], c: [] }, 2)).sent).toEqual(['a', 'b', 'b', 'c'])
})

it('takes in what is done meanwhile', async () => {
  const { sent, left } = await sync({ a: [], b: [] }, 1, (add) => add('c'))
  expect([sent, left]).toEqual([['a', 'b', 'c'], []])
})

it('gives up a change at which the backend breaks each time, so that the others get through', async () => {
  const { sent, left } = await sync({ a: ['failed', 'failed', 'failed'], b: [] }, 3)
  expect(sent).toEqual(['a', 'a', 'a', 'b'])
  expect(left).toEqual(['a: Сервер не смог его выполнить'])
})

it('asks about late changes when all others have arrived', async () => {
  const wanted = await sync({ 'late, wanted': [], 'after late': [], a: [] })
  expect(wanted.sent).toEqual(['a', 'late, wanted', 'after late'])
  const dropped = await sync({ 'late, not wanted': [], 'after late': [], a: [] })
  expect([dropped.sent, dropped.left]).toEqual([['a'], []])
  const unanswered = await sync({ late: [], a: [] })
  expect([unanswered.sent, unanswered.left]).toEqual([['a'], ['late']])
})
