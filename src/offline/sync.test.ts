/*
 * Drives `syncPendingActions` against a queue held in a plain array, with no database and no
 * backend. The helper `sync` turns names into waiting changes, lets the loop read, send and settle
 * them, and gives back what was sent, what is left and what was reported. Store and `add` share
 * that one array, so a change added while others are being sent is found when the loop next reads
 * the queue.
 */
import { expect, it, vi } from 'vitest'
import type { OfflineAction } from './action.ts'
import { type Outcome, syncPendingActions } from './sync.ts'

// `sync.ts` imports the client when it loads, so an empty one takes its place. It is never called,
// as each run is handed its own `replay`.
vi.mock('@/core/backend/backend-client.ts', () => ({ backendClient: {} }))

const REFUSED = { refusal: 'Игрок уже выбыл' }

const numbersTo = (count: number) => Array.from({ length: count }, (_, index) => `${index + 1}`)

/** These changes wait; `answer` says what becomes of those that are sent, `isWanted` what the person says to late ones. */
async function sync(
  waiting: string[],
  answer = (sent: string[], _add: (id: string) => void): Outcome[] => sent.map(() => ({})),
  isWanted?: boolean,
) {
  const actions: OfflineAction[] = []
  const add = (name: string) => {
    // 'back undoes out' gives the id 'back' and `undone` 'out'; a plain '1' leaves `undone`
    // undefined.
    const [id = '', undone] = name.split(' undoes ')
    // 'late' and 'after late' both become `store_clock` in the same tournament, so the second
    // counts as building on the first and is held with it, while '1' goes ahead.
    const action = id.includes('late') ? 'store_clock' : 'eliminate_player'
    const undoes = undone ? { id: undone, action } : undefined
    const change = { id, tournament_id: 't', action, payload: {}, undoes, title: id }
    actions.push({ ...change, account_id: 'me', timestamp: 0 })
  }
  waiting.forEach(add)
  const store = {
    getActions: async () => structuredClone(actions),
    async settleActions(outcomes: ReadonlyMap<string, Outcome>) {
      for (const [id, outcome] of outcomes) {
        const index = actions.findIndex((action) => action.id === id)
        if (outcome.refusal) Object.assign(actions[index] ?? {}, outcome)
        else actions.splice(index, 1)
      }
    },
  }
  const sent: string[] = []
  const takenBack = new Set<string>()
  const replay = async (changes: readonly OfflineAction[], undone: ReadonlySet<string>) => {
    for (const id of undone) takenBack.add(id)
    const ids = changes.map(({ id }) => id)
    sent.push(...ids)
    return answer(ids, add)
  }
  // Only the exact id 'late' is late by itself; 'after late' has to be held for following it.
  const late = { has: ({ id }: OfflineAction) => id === 'late', ask: async () => isWanted }
  const onProgress = vi.fn()
  const result = await syncPendingActions({ accountId: 'me', late, store, replay, onProgress })
  const left = actions.map(({ id, refusal }) => (refusal ? `${id}: ${refusal}` : id))
  return { sent, left, result, takenBack: [...takenBack], progress: onProgress.mock.calls.flat() }
}

it('sends many in order, with progress, and keeps what was refused to be read about', async () => {
  const refuseSecond = (ids: string[]) => ids.map((id) => (id === '2' ? REFUSED : {}))
  const { sent, left, result, progress } = await sync(numbersTo(60), refuseSecond)
  expect(sent).toEqual(numbersTo(60))
  expect(left).toEqual(['2: Игрок уже выбыл'])
  expect(result).toEqual({ synced: 59, failed: 1 })
  // Batches of 25, 25 and 10. The total stays 60 because what has been dealt with is added to what
  // still waits: 0 + 60, 25 + 35, 50 + 10.
  expect(progress).toEqual([25, 50, 60].map((current) => ({ current, total: 60, failed: 1 })))
})

it('takes in what is done meanwhile', async () => {
  const { sent, left } = await sync(['1', '2'], (ids, add) => {
    if (ids.includes('1')) add('3')
    return ids.map(() => ({}))
  })
  expect([sent, left]).toEqual([['1', '2', '3'], []])
})

it('keeps what had no answer', async () => {
  // The first batch gets one outcome for three changes, so only '1' is settled. The next begins
  // with '2' and gets none, which ends the run.
  const { left, result } = await sync(['1', '2', '3'], (ids) => (ids[0] === '1' ? [{}] : []))
  expect([left, result]).toEqual([['2', '3'], { synced: 1, failed: 0 }])
})

// Three ends to one queue: true confirms both held changes and sends them in the next round, false
// settles them unsent, undefined stops the run with both still waiting.
it.each([
  ['sends them', true, ['1', 'late', 'after late'], []],
  ['drops them', false, ['1'], []],
  ['keeps them without an answer', undefined, ['1'], ['late', 'after late']],
])('asks about late changes when all others have arrived, and %s', async (_, isWanted, sent, left) => {
  expect(await sync(['late', 'after late', '1'], undefined, isWanted)).toMatchObject({ sent, left })
})

// Read from the newest back: in the second row 'out again' cancels 'back', so 'back' no longer
// cancels 'out', and only 'back' is told of.
it.each([
  [['out', 'back undoes out'], ['out']],
  [['out', 'back undoes out', 'out again undoes back'], ['back']],
])('tells of %j what was taken back while it waited', async (waiting, takenBack) => {
  expect(await sync(waiting)).toMatchObject({ takenBack })
})
