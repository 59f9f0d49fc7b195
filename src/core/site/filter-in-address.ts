import { useDebouncedCallback } from '@mantine/hooks'
import { startTransition, useEffect, useOptimistic, useRef, useState } from 'react'
import { useAddress } from './use-address.ts'

const TYPING_PAUSE_MS = 250

/**
 * What a list shows stands in the address, so that a reload and a shared link show the same. Back leaves the page
 * instead of going through every choice. Null is what the list shows by itself. A choice shows at once: the router may take
 * seconds on a slow phone, and the next press is meant for what was chosen.
 */
export function useFilterInAddress(name: string) {
  const { search, change } = useAddress()
  const [chosen, show] = useOptimistic(search.get(name))
  const choose = (choice: string | number | null) =>
    startTransition(() => {
      const value = choice === null || choice === '' ? null : String(choice)
      show(value)
      change(
        (next) => {
          if (value === null) next.delete(name)
          else next.set(name, value)
        },
        { replace: true },
      )
    })
  return [chosen, choose] as const
}

/** The same for one of a few; the first is what the list shows by itself, also for an address that means nothing. */
export function useChoiceInAddress<Value extends string>(
  name: string,
  options: readonly { value: Value }[],
): [Value, (value: Value) => void] {
  const [given, choose] = useFilterInAddress(name)
  const [first] = options
  const found = options.find(({ value }) => value === given) ?? first
  if (!found) throw new Error(`Nothing to choose as ${name}`)
  return [found.value, (value) => choose(value === first?.value ? null : value)]
}

/** The same for a typed text, which is looked for once the typing pauses. */
export function useSearchInAddress(name = 'q') {
  const [sought, choose] = useFilterInAddress(name)
  const [typed, setTyped] = useState(sought ?? '')
  const written = useRef(sought ?? '')
  const seek = useDebouncedCallback((text: string) => {
    written.current = text
    choose(text)
  }, TYPING_PAUSE_MS)
  useEffect(() => {
    // Back or a link has brought another text than was typed.
    if ((sought ?? '') === written.current) return
    written.current = sought ?? ''
    setTyped(written.current)
  }, [sought])
  return {
    sought: sought ?? '',
    typed,
    type(text: string) {
      setTyped(text)
      seek(text.trim())
    },
  }
}
