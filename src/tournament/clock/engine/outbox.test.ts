/*
 * Drives the outbox with a fake sender that keeps only the latest `answered` callback, so the test
 * itself decides when the line is free again.
 */
import { expect, it } from 'vitest'
import type { ClockAnswer, ClockWrite } from './clock-state.ts'
import { openOutbox } from './outbox.ts'

it('sends what had to wait together: the latest clock, on the one that the first was made on', () => {
  const sent: ClockWrite[] = []
  const told: number[] = []
  let answer: (answer: ClockAnswer) => void = () => {}
  const { store, leave } = openOutbox(
    (write, answered) => {
      sent.push(write)
      answer = answered
    },
    ({ id }) => told.push(id),
  )
  const press = (id: number) =>
    store({ id, fields: { current_level: id }, seen: { current_level: id - 1 } } as ClockWrite)
  for (const id of [1, 2, 3]) press(id)
  expect(sent).toHaveLength(1)
  answer({ outcome: 'queued' })
  // Change 1 went out alone; 3 now speaks for 2 as well, with what 2 had seen: level 1.
  expect(sent[1]).toMatchObject({ id: 3, fields: { current_level: 3 }, seen: { current_level: 1 } })
  answer({ outcome: 'queued' })
  // The second answer is told for 2 and for 3, hence three ids from two sends.
  expect([told, sent.length]).toEqual([[1, 2, 3], 2])

  // Nothing waits for an answer that the page won't hear any more.
  for (const id of [4, 5]) press(id)
  leave()
  expect(sent[3]).toMatchObject({ id: 5 })
})
