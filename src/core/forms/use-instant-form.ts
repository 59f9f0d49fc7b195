import type { QueryKey } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { onConnection } from '../backend/connection.ts'
import type { Message, Messages } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import type { Values } from './form-changes.ts'
import { type StoredFormOptions, useStoredForm } from './use-stored-form.ts'

interface InstantFormOptions<V extends Values>
  extends Omit<StoredFormOptions<V>, 'form'>,
    Pick<Messages<unknown>, 'failed'> {
  submit: (changes: Partial<V>, values: V) => Promise<unknown>
  /** Said once it is stored. */
  done?: (values: V) => Message
  /** What has to be read again afterwards. */
  reloads?: readonly QueryKey[]
}

const TYPING_PAUSE_MS = 700

/** Settings without a button: each change is sent by itself, a text once the typing pauses. */
export function useInstantForm<V extends Values>(options: InstantFormOptions<V>) {
  const { submit, done, failed, reloads } = options
  const { sending, ...form } = useStoredForm(options)
  const { changes, isChanged } = form

  const [write, isBusy] = useWrite(
    async (changes: Partial<V>, pressed: V, settle: () => void) => {
      const typed = sending.withStored(pressed, changes)
      await submit(changes, typed)
      settle()
      return typed
    },
    { reloads, done, failed },
  )

  const change = JSON.stringify(changes)
  /** What didn't get through. A text stays as it was typed, and goes out with the next change or once the line is back. */
  const [unsent, setUnsent] = useState('')
  useEffect(() => onConnection((isBack) => isBack && setUnsent('')), [])
  useUnsavedWork(isChanged && change === unsent)

  const takeBack = useEffectEvent(sending.takeBack)
  const save = useEffectEvent(async () => {
    if (!isChanged || change === unsent || sending.validate().hasErrors) return
    const { stored, ended } = sending.begin(changes)
    const isStored = await write(changes, sending.getValues(), () => stored(changes))
    ended()
    if (isStored) return
    takeBack(changes)
    setUnsent(change)
  })

  const isTyped = Object.values(changes).some((value) => typeof value !== 'boolean')
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => {
    // A switch that was refused has gone back, and may be pressed again.
    if (change !== unsent) setUnsent('')
    const timer = setTimeout(save, isTyped ? TYPING_PAUSE_MS : 0)
    return () => clearTimeout(timer)
  }, [change, unsent])
  // Whoever leaves while the typing pauses has not changed his mind.
  useEffect(() => () => void save(), [])

  return { ...form, isBusy }
}
