import type { FormErrors } from '@mantine/form'
import type { QueryKey } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { randomId } from '../random-id.ts'
import type { Message, Messages } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import type { Values } from './form-changes.ts'
import { type StoredFormOptions, useStoredForm } from './use-stored-form.ts'

interface SubmitFormOptions<V extends Values, T> extends StoredFormOptions<V>, Pick<Messages<T>, 'failed'> {
  /** Said once it is stored. */
  done?: Message | ((result: T, values: V) => Message | undefined)
  /** What holds where a field is left empty: once that is stored, the field shows it. */
  defaults?: Partial<V>
  /** What fields hold once it is stored: empty for a key, which never comes back, or where the next one can be written. */
  afterwards?: Partial<V>
  /**
   * Sends only what was changed; all values stand beside it, for what is created anew. That takes `id` as its own,
   * which stays the same until it is stored: pressed again after a lost answer, the form makes no second one.
   */
  submit: (changes: Partial<V>, values: V, id: string) => Promise<T>
  /** What is asked before it is sent, once every field is right: without a yes the form stays as it is. */
  ask?: (changes: Partial<V>, values: V) => boolean | Promise<boolean>
  /** What has to be read again afterwards. */
  reloads?: readonly QueryKey[]
  /** After it was stored; usually closes the dialog. */
  onDone?: (result: T, values: V) => void
  /** What was typed may be lost without a question, as in a search or a sign-in. */
  isFleeting?: boolean
  /** Something is wrong: where the fields lie in several tabs, the one with the first of these has to be opened. */
  onInvalid?: (errors: FormErrors) => void
}

const pickEmpty = <V extends Values>(typed: V, defaults: Partial<V> = {}) =>
  Object.fromEntries(Object.entries(defaults).filter(([name]) => typed[name] === '')) as Partial<V>

/**
 * The usual kind of form. `field('name')` gives an input its value, its change and its message; `SubmitForm` draws
 * the rest: the button, what was refused, what somebody else has changed.
 */
export function useSubmitForm<V extends Values, T>(options: SubmitFormOptions<V, T>) {
  const {
    submit: send,
    ask,
    defaults,
    afterwards,
    reloads,
    done,
    failed,
    onDone,
    onInvalid,
    isFleeting,
  } = options
  const { sending, ...form } = useStoredForm(options)
  const [refusal, setRefusal] = useState<string | null>(null)
  const id = useRef(randomId())
  /** Missing once its dialog was closed, though what was typed is still being sent. */
  const element = useRef<HTMLFormElement>(null)

  const [write, isBusy] = useWrite(
    async (typed: V) => {
      const result = await send(sending.changesOf(typed), typed, id.current)
      id.current = randomId()
      const again = { ...pickEmpty(typed, defaults), ...afterwards }
      form.set(again)
      sending.settle({ ...typed, ...again })
      // In an object: what was sent may have nothing to answer, and undefined means a failure.
      return { result, typed }
    },
    {
      reloads,
      done: typeof done === 'function' ? ({ result, typed }) => done(result, typed) : done,
      failed,
      showFailure: (text) =>
        text && !element.current ? toast.error('Не получилось', text) : setRefusal(text),
    },
  )

  useUnsavedWork(form.isChanged && !isFleeting && !isBusy)

  return {
    ...form,
    element,
    isBusy,
    refusal,
    async submit() {
      setRefusal(null)
      const { hasErrors, errors } = sending.validate()
      if (hasErrors) {
        if (onInvalid) return onInvalid(errors)
        // The field may lie in a tab that isn't open.
        setTimeout(() => {
          if (element.current && !element.current.querySelector('[aria-invalid="true"]'))
            setRefusal(`На другой вкладке: ${Object.values(errors).find(Boolean)}`)
        })
        return
      }
      const typed = sending.getValues()
      if (ask && !(await ask(sending.changesOf(typed), typed))) return
      const answer = await write(typed)
      if (answer) onDone?.(answer.result, typed)
    },
  }
}

export type SubmitFormState = Pick<
  ReturnType<typeof useSubmitForm>,
  | 'element'
  | 'isChanged'
  | 'isBusy'
  | 'refusal'
  | 'submit'
  | 'disputed'
  | 'takeTheirs'
  | 'keepMine'
  | 'errors'
>
