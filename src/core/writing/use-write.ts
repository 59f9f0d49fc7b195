import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useRef, useState } from 'react'
import { runWrite, type Write } from './run-write.ts'

type Options<Input extends unknown[], T> = Omit<Write<T>, 'send' | 'name' | 'expected' | 'whenOffline'> & {
  expected?: (...input: Input) => Write<T>['expected']
  whenOffline?: (...input: Input) => Write<T>['whenOffline']
}

/**
 * A change that a button makes: `const [archive, isArchiving] = useWrite(sendArchive, { done, failed, reloads })`.
 * It runs once at a time, however often it is pressed, and stays busy until the screen shows what is stored.
 * The function stays the same between drawings; it never throws and gives undefined after a failure.
 */
export function useWrite<Input extends unknown[], T>(
  send: (...input: Input) => Promise<T>,
  options: Options<Input, T> = {},
): [run: (...input: Input) => Promise<T | undefined>, isRunning: boolean] {
  const queries = useQueryClient()
  const [isRunning, setIsRunning] = useState(false)
  const latest = useRef({ send, options, isBusy: false })
  Object.assign(latest.current, { send, options })

  const run = useCallback(
    async (...input: Input) => {
      const { current } = latest
      if (current.isBusy) return undefined
      current.isBusy = true
      setIsRunning(true)
      const { expected, whenOffline, ...rest } = current.options
      const write = {
        ...rest,
        send: () => current.send(...input),
        expected: expected?.(...input),
        whenOffline: whenOffline?.(...input),
      }
      return runWrite(queries, write, () => {
        current.isBusy = false
        setIsRunning(false)
      })
    },
    [queries],
  )
  return [run, isRunning]
}

/** For rooms whose changes are functions of their own: `const write = useWriter(); write({ name, send, … })`. */
export function useWriter() {
  const queries = useQueryClient()
  return useCallback(<T>(write: Write<T>) => runWrite(queries, write), [queries])
}
