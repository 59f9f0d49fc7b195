import { type FormErrors, type UseFormInput, type UseFormReturnType, useForm } from '@mantine/form'
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { randomId } from '../random-id.ts'
import { changedFields, mergeStored, type Values } from './form-changes.ts'
import { refuseLength } from './refuse-length.ts'

export interface StoredFormOptions<V extends Values> {
  /** What is stored, or what an empty form begins with. When somebody else saves meanwhile, the form follows. */
  stored: V
  /** By field: the message that stands at it, or null. */
  validate?: UseFormInput<V>['validate']
  /** Values that several forms share, in place of the form's own. */
  form?: UseFormReturnType<V>
  /** Which record it changes, where the same form opens for several: loaded anew, a page brings back what was typed about this one. */
  of?: string | number
}

/** What a page that is loaded anew finds of a form. */
interface Left<V extends Values> {
  base: V
  changes: Partial<V>
  id: string
  /** Changed by somebody else, too, and not decided yet. */
  disputed?: (keyof V & string)[]
  /** It was pressed, and the page went before the answer. */
  isSent?: boolean
}

/** These are typed anew: nothing that opens an account or speaks for a bot is left on a device. */
const SECRET = /password|repeated|code|token|api_key|sign_key/

const withoutSecrets = <V extends Values>(values: V) =>
  Object.fromEntries(Object.entries(values).filter(([name]) => !SECRET.test(name))) as V

/** What was pressed and isn't answered yet, though its fields may be empty by now. */
type Unanswered<V extends Values> = Pick<Left<V>, 'changes'> & { formId: string }

/** What the kit's inputs take; a switch gets `checked` in place of `value`. */
type InputProps = ReturnType<UseFormReturnType<Values>['getInputProps']>
type Field = InputProps & Required<Pick<InputProps, 'value'>> & { 'aria-invalid': true | undefined }

/** The values of a form, and in what they differ from what is stored. How they are sent is up to its two kinds. */
export function useStoredForm<V extends Values>(options: StoredFormOptions<V>) {
  const { stored, validate, form: shared, of = '' } = options
  const name = `${of} ${Object.keys(stored)}`
  const left = useLeft<Left<V>>(name)
  const id = useRef(left?.id ?? randomId())
  const [begun] = useState(() => ({ ...stored, ...left?.base }))
  const initialValues = { ...begun, ...left?.changes }
  const own = useForm<V>({ initialValues, validate, clearInputErrorOnChange: true })
  const form = shared ?? own
  const { values, setValues } = form
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, where others have begun them
  useLayoutEffect(() => {
    if (shared && left) setValues(initialValues)
  }, [])
  /** What is stored, as far as this form knows. */
  const [base, setBase] = useState(begun)
  /** What was pressed and isn't answered yet. */
  const [sent, setSent] = useState<readonly Partial<V>[]>([])
  const [seen, setSeen] = useState(begun)
  const [disputed, setDisputed] = useState(left?.disputed ?? [])
  /** For what goes on after an answer, before anything is drawn anew. */
  const latest = useRef({ base, sent, seen, stored, disputed })
  latest.current = { base, sent, seen, stored, disputed }
  const longest = useRef<{ [Name in keyof V & string]?: number }>({})

  const follow = useEffectEvent(() => {
    if (!Object.keys(changedFields(seen, stored)).length) return
    const merged = mergeStored(base, values, seen, stored)
    setSeen(stored)
    setBase(merged.base)
    setValues(merged.values)
    setDisputed((before) => [...new Set([...before, ...merged.disputed])])
  })
  const content = JSON.stringify(stored)
  const isSending = sent.length > 0
  // Until an own change is answered, what is read may be from before it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the record counts by what it holds
  useEffect(() => {
    if (!isSending) follow()
  }, [content, isSending])

  /** Stays the same between drawings, so that long lists below it needn't be drawn anew. */
  const set = useCallback(
    (change: Partial<V> | ((before: V) => Partial<V>)) =>
      setValues((before) => ({
        ...before,
        ...(typeof change === 'function' ? change(before as V) : change),
      })),
    [setValues],
  )
  const changesOf = (typed: V) => {
    const { base, sent } = latest.current
    return changedFields<V>(Object.assign({ ...base }, ...sent), typed)
  }
  const changes = changesOf(values)

  const unanswered = useRef<Unanswered<V>>(undefined)
  useLeaving(name, () => {
    const base = withoutSecrets(latest.current.base)
    const press = unanswered.current
    // What needs no button goes out all the same. Sent again by a later page, it would undo what others have changed since.
    const known = press ? base : Object.assign({ ...base }, ...latest.current.sent)
    const typed = changedFields(known, withoutSecrets(form.getValues()))
    const [changes, formId] =
      press && !Object.keys(typed).length
        ? [withoutSecrets(press.changes), press.formId]
        : [typed, id.current]
    if (!Object.keys(changes).length) return undefined
    const isSent = JSON.stringify(changes) === JSON.stringify(press?.changes)
    return { base, changes, id: formId, disputed, isSent }
  })

  const keepMine = () => {
    latest.current.disputed = []
    setDisputed([])
  }

  const textOf = (name: keyof V & string, from: V) => String(from[name] ?? '')
  /** What was stored longer may stay so. */
  const checkLength = (name: keyof V & string, typed: V) =>
    refuseLength(textOf(name, typed), Math.max(longest.current[name] ?? Infinity, textOf(name, base).length))
  function field<Name extends keyof V & string>(name: Name, limit?: number): Field {
    if (limit) longest.current[name] = limit
    const type = typeof stored[name] === 'boolean' ? 'checkbox' : 'input'
    const props = form.getInputProps(name, { type }) as Field
    const error =
      props.error ?? checkLength(name, values) ?? (disputed.includes(name) && 'Это изменил и кто-то другой')
    // The kit's password field doesn't say it by itself.
    return { ...props, error, 'aria-invalid': Boolean(error) || undefined }
  }

  return {
    values,
    changes,
    isChanged: Object.keys(changes).length > 0,
    errors: form.errors as FormErrors,
    /** What a field's input takes. A text longer than `limit` is refused there. */
    field,
    /** The same for a `CountedInput`. */
    counted: <Name extends keyof V & string>(name: Name, limit: number) => ({ ...field(name, limit), limit }),
    set,
    disputed,
    takeTheirs() {
      set(Object.fromEntries(disputed.map((name) => [name, stored[name]])) as Partial<V>)
      setDisputed([])
    },
    keepMine,
    /** For those that send it. */
    sending: {
      /** What is created with it is one thing, however often it is sent. */
      id,
      /** What an earlier page has sent without hearing whether it was stored. */
      sentBefore: left?.isSent ? left.changes : undefined,
      validate() {
        const { errors } = form.validate()
        const typed = form.getValues()
        for (const name of Object.keys(longest.current)) errors[name] ??= checkLength(name, typed)
        return { errors, hasErrors: Object.values(errors).some(Boolean) }
      },
      getValues: form.getValues,
      changesOf,
      /** All values as they were typed, with these changes: also where others have saved something since then. */
      withStored(typed: V, changes: Partial<V>): V {
        const { seen, stored } = latest.current
        return { ...typed, ...changedFields(seen, stored), ...changes }
      },
      /** Whether somebody else has just changed the same. */
      isDisputed: (changes: Partial<V>) => latest.current.disputed.some((name) => name in changes),
      /** It was pressed: what is typed from now on is compared with it. Answers what to call when it has ended. */
      begin(changes: Partial<V>, press?: Unanswered<V>) {
        unanswered.current = press
        const note = (sent: readonly Partial<V>[]) => {
          latest.current.sent = sent
          setSent(sent)
        }
        note([...latest.current.sent, changes])
        keepMine()
        return {
          stored(outcome: Partial<V>) {
            const { base, seen, stored } = latest.current
            latest.current.base = { ...base, ...outcome }
            setBase(latest.current.base)
            // What was read of these fields by now is older.
            const older = Object.keys(outcome).map((name) => [name, stored[name]])
            latest.current.seen = { ...seen, ...Object.fromEntries(older) }
            setSeen(latest.current.seen)
          },
          ended() {
            if (unanswered.current === press) unanswered.current = undefined
            note(latest.current.sent.filter((one) => one !== changes))
          },
        }
      },
      /** These were refused, and nobody is going to press again. What was typed stays, and so does what was pressed since. */
      takeBack: (changes: Partial<V>) =>
        set((now) => {
          const later = changedFields(now, changes as V)
          const back = Object.keys(changes).filter(
            (name) => !(name in later) && typeof now[name] !== 'string',
          )
          return Object.fromEntries(back.map((name) => [name, latest.current.base[name]])) as Partial<V>
        }),
    },
  }
}
