import { UnstyledButton } from '@mantine/core'
import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { readWholeNumber } from '@/ui/inputs/typed-number.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { Entry } from '../queries.ts'
import { describeStack, type StackMarks } from './EntryDetails.tsx'
import classes from './RowStack.module.css'

/** `since` is how the entry was when the chips were counted. */
export type SetChips = (entry: Entry, chips: number, since: Entry) => unknown

interface RowStackProps {
  entry: Entry
  stacks?: StackMarks
  /** Tells those who hear the field whose stack it is. */
  nameId: string
  /** Missing where nothing is counted. */
  setChips?: SetChips
  /** Somebody begins to type a stack here, or has ended. */
  onTyping?: (isTyping: boolean) => void
}

const begin = (field: HTMLInputElement | null) => {
  field?.focus()
  field?.select()
}

/** A question came up, or the window was changed: he goes on typing afterwards. */
const isInterrupted = ({ currentTarget, relatedTarget }: FocusEvent) =>
  currentTarget === document.activeElement || Boolean(relatedTarget?.closest('[role="dialog"]'))

/** The figure by which players are compared. Whoever presses it types what was counted at the table. */
export function RowStack({ entry, stacks, nameId, setChips, onTyping }: RowStackProps) {
  const [typed, change] = useState<string>()
  /** How he was at first. His stack may change meanwhile, and whoever has typed nothing else leaves it as it has become. */
  const found = useRef(entry)
  const button = useRef<HTMLButtonElement>(null)
  const [figure, unit] = describeStack(entry.chips, stacks)
  const setTyped = (next: string | undefined) => {
    change(next)
    onTyping?.(next !== undefined)
  }
  const save = (event: FocusEvent) => {
    if (isInterrupted(event)) return
    const counted = readWholeNumber(typed ?? '')
    setTyped(undefined)
    if (typed === formatNumber(found.current.chips) || counted === undefined || counted < 0) return
    if (counted !== entry.chips) setChips?.(entry, counted, found.current)
  }
  const leave = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' && event.key !== 'Enter') return
    // What stands in the field when it is left is stored.
    if (event.key === 'Escape') flushSync(() => setTyped(''))
    // The button, which has the focus then, would be pressed by the same key.
    event.preventDefault()
    button.current?.focus()
  }
  return (
    <>
      {setChips ? (
        <span className={classes.place}>
          <UnstyledButton
            ref={button}
            className={classes.stack}
            title="Изменить стек"
            aria-describedby={nameId}
            onClick={() => {
              found.current = entry
              setTyped(formatNumber(entry.chips))
            }}
          >
            {figure}
          </UnstyledButton>
          {typed !== undefined && (
            <input
              ref={begin}
              className={classes.field}
              aria-label="Стек"
              aria-describedby={nameId}
              inputMode="numeric"
              value={typed}
              onChange={(event) => setTyped(event.currentTarget.value)}
              onKeyDown={leave}
              onBlur={save}
            />
          )}
        </span>
      ) : (
        figure
      )}
      <small>{unit}</small>
    </>
  )
}
