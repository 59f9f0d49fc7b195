import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useRef, useState } from 'react'
import { randomId } from '../random-id.ts'
import { runWrite, type Write } from './run-write.ts'

type Options<Input extends unknown[], T> = Omit<
  Write<T>,
  'send' | 'name' | 'content' | 'expected' | 'whenOffline'
> & {
  expected?: (...input: Input) => Write<T>['expected']
  whenOffline?: (...input: Input) => Write<T>['whenOffline']
}

/** A thing by its id, or by a record that has one. */
const idOf = (thing: unknown) =>
  typeof thing === 'string' ? thing : (thing as { id?: string } | undefined)?.id

/** A button that needs no value hands it over in its place. */
const isEvent = (value: unknown) => typeof value === 'object' && value !== null && 'nativeEvent' in value

/**
 * A change that a button makes: `const [archive, isArchiving] = useWrite(sendArchive, { done, failed, reloads })`.
 * What is pressed for one thing, named by the first value, goes out in the order of the presses; the same press twice is one.
 * It stays busy until the screen shows what is stored. Where one hook serves many rows, `isBusyWith(id)` tells it of each.
 * The function stays the same between drawings; it never throws and gives undefined after a failure.
 */
export function useWrite<Input extends unknown[], T>(
  send: (...input: Input) => Promise<T>,
  options: Options<Input, T> = {},
): [
  run: (...input: Input) => Promise<T | undefined>,
  isRunning: boolean,
  isBusyWith: (thing: string | { id: string }) => boolean,
] {
  const queries = useQueryClient()
  const [running, setRunning] = useState<readonly { id?: string }[]>([])
  const [name] = useState(randomId)
  const latest = useRef({ send, options })
  latest.current = { send, options }

  const run = useCallback(
    async (...input: Input) => {
      // As they are at the press: what is typed afterwards belongs to the next one.
      const { send, options } = latest.current
      const { expected, whenOffline, ...rest } = options
      const press = { id: idOf(input[0]) }
      const write = {
        ...rest,
        name: `${name} ${press.id}`,
        content: input.filter((value) => !isEvent(value)),
        send: () => send(...input),
        expected: expected?.(...input),
        whenOffline: whenOffline?.(...input),
      }
      setRunning((others) => [...others, press])
      return runWrite(queries, write, () => setRunning((all) => all.filter((other) => other !== press)))
    },
    [queries, name],
  )
  const isBusyWith = (thing: string | { id: string }) => running.some(({ id }) => id === idOf(thing))
  return [run, running.length > 0, isBusyWith]
}

/** For rooms whose changes are functions of their own: `const write = useWriter(); write({ name, send, … })`. */
export function useWriter() {
  const queries = useQueryClient()
  return useCallback(<T>(write: Write<T>) => runWrite(queries, write), [queries])
}
