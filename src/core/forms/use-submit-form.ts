import { type FormErrors, type UseFormInput, type UseFormReturnType, useForm } from '@mantine/form'
import type { QueryKey } from '@tanstack/react-query'
import { useCallback, useEffect, useRef, useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { randomId } from '../random-id.ts'
import type { Message, Messages } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import { changedFields, mergeStored, type Values } from './form-changes.ts'

interface SubmitFormOptions<V extends Values, T> extends Pick<Messages<T>, 'failed'> {
  /** Said once it is stored. */
  done?: Message | ((result: T, values: V) => Message | undefined)
  /** What is stored, or what an empty form begins with. When somebody else saves meanwhile, the form follows. */
  stored: V
  /** What holds where a field is left empty: once that is stored, the field shows it. */
  defaults?: Partial<V>
  /** What fields hold once it is stored: empty for a key, which never comes back, or where the next one can be written. */
  afterwards?: Partial<V>
  /** By field: the message that stands at it, or null. */
  validate?: UseFormInput<V>['validate']
  /**
   * Sends only what was changed; all values stand beside it, for what is created anew. That takes `id` as its own,
   * which stays the same until it is stored: pressed again after a lost answer, the form makes no second one.
   */
  submit: (changes: Partial<V>, values: V, id: string) => Promise<T>
  /** What has to be read again afterwards. */
  reloads?: readonly QueryKey[]
  /** After it was stored; usually closes the dialog. */
  onDone?: (result: T, values: V) => void
  /** Settings without a button: each change is sent by itself, a text once the typing pauses. */
  savesAtOnce?: boolean
  /** What was typed may be lost without a question, as in a search or a sign-in. */
  isFleeting?: boolean
  /** Something is wrong: where the fields lie in several tabs, the one with the first of these has to be opened. */
  onInvalid?: (errors: FormErrors) => void
  /** Values that several forms share, in place of the form's own. */
  form?: UseFormReturnType<V>
}

const TYPING_PAUSE_MS = 700

const pickEmpty = <V extends Values>(typed: V, defaults: Partial<V> = {}) =>
  Object.fromEntries(Object.entries(defaults).filter(([name]) => typed[name] === '')) as Partial<V>

/** What the kit's inputs take; a switch gets `checked` in place of `value`. */
type InputProps = ReturnType<UseFormReturnType<Values>['getInputProps']>
type Field = InputProps & Required<Pick<InputProps, 'value'>> & { 'aria-invalid': true | undefined }

/**
 * The one kind of form. `field('name')` gives an input its value, its change and its message; `SubmitForm` draws
 * the rest: the button, what was refused, what somebody else has changed.
 */
export function useSubmitForm<V extends Values, T>(options: SubmitFormOptions<V, T>) {
  const { stored, defaults, validate, submit: send, reloads, onDone, onInvalid, savesAtOnce } = options
  const { afterwards, done, failed, isFleeting } = options
  const own = useForm<V>({ initialValues: stored, validate, clearInputErrorOnChange: true })
  const form = options.form ?? own
  const { values } = form
  const [base, setBase] = useState(stored)
  const [seen, setSeen] = useState(stored)
  const [disputed, setDisputed] = useState<(keyof V & string)[]>([])
  const [refusal, setRefusal] = useState<string | null>(null)

  const id = useRef(randomId())

  const changes = changedFields(base, values)
  const isChanged = Object.keys(changes).length > 0

  const [write, isBusy] = useWrite(
    async (typed: V) => {
      const result = await send(changedFields(base, typed), typed, id.current)
      id.current = randomId()
      const again = { ...pickEmpty(typed, defaults), ...afterwards }
      set(again)
      setBase({ ...typed, ...again })
      setDisputed([])
      // In an object: what was sent may have nothing to answer, and undefined means a failure.
      return { result, typed }
    },
    // A page that saves by itself has no place for a refusal beside a button.
    {
      reloads,
      done: typeof done === 'function' ? ({ result, typed }) => done(result, typed) : done,
      failed,
      ...(!savesAtOnce && { showFailure: setRefusal }),
    },
  )

  const latest = useRef({ base, values, seen, setValues: form.setValues })
  latest.current = { base, values, seen, setValues: form.setValues }
  /** Stays the same between drawings, so that long lists below it needn't be drawn anew. */
  const set = useCallback((change: Partial<V> | ((before: V) => Partial<V>)) => {
    latest.current.setValues((before) => ({
      ...before,
      ...(typeof change === 'function' ? change(before as V) : change),
    }))
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the record counts by what it holds
  useEffect(() => {
    const { base, values, seen } = latest.current
    if (!Object.keys(changedFields(seen, stored)).length) return
    const merged = mergeStored(base, values, seen, stored)
    setSeen(stored)
    setBase(merged.base)
    form.setValues(merged.values)
    setDisputed((before) => [...new Set([...before, ...merged.disputed])])
  }, [JSON.stringify(stored)])

  useUnsavedWork(isChanged && !isFleeting && !savesAtOnce && !isBusy)

  const submit = useCallback(async () => {
    setRefusal(null)
    const { hasErrors, errors } = form.validate()
    if (hasErrors) return onInvalid?.(errors)
    const typed = form.getValues()
    const answer = await write(typed)
    if (answer) onDone?.(answer.result, typed)
    else if (savesAtOnce) form.setValues(latest.current.base)
  }, [form, write, onDone, onInvalid, savesAtOnce])

  const changeKey = JSON.stringify(changes)
  const isText = Object.values(changes).some(
    (value) => typeof value === 'string' || typeof value === 'number',
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each change
  useEffect(() => {
    if (!savesAtOnce || !isChanged || isBusy) return
    const timer = setTimeout(submit, isText ? TYPING_PAUSE_MS : 0)
    return () => clearTimeout(timer)
  }, [changeKey, isBusy])
  // Whoever leaves while the typing pauses has not changed his mind.
  const unsent = useRef<() => void>(undefined)
  unsent.current = savesAtOnce && isChanged && !isBusy ? submit : undefined
  useEffect(() => () => unsent.current?.(), [])

  return {
    values,
    changes,
    isChanged,
    isBusy,
    refusal,
    errors: form.errors as FormErrors,
    submit,
    field<Name extends keyof V & string>(name: Name): Field {
      const type = typeof stored[name] === 'boolean' ? 'checkbox' : 'input'
      const props = form.getInputProps(name, { type }) as Field
      const error = props.error ?? (disputed.includes(name) && 'Это изменил и кто-то другой')
      // The kit's password field doesn't say it by itself.
      return { ...props, error, 'aria-invalid': Boolean(error) || undefined }
    },
    set,
    disputed,
    takeTheirs() {
      form.setValues(Object.fromEntries(disputed.map((name) => [name, stored[name]])) as Partial<V>)
      setDisputed([])
    },
    keepMine: () => setDisputed([]),
  }
}

export type SubmitFormState = Pick<
  ReturnType<typeof useSubmitForm>,
  'isChanged' | 'isBusy' | 'refusal' | 'submit' | 'disputed' | 'takeTheirs' | 'keepMine' | 'errors'
>
