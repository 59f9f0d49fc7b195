import type { FormErrors } from '@mantine/form'
import type { QueryKey } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { randomId } from '../random-id.ts'
import type { Message, Messages } from '../writing/messages.ts'
import type { Write } from '../writing/run-write.ts'
import { SECOND_OFFER_MS } from '../writing/use-offer-back.ts'
import { useWrite } from '../writing/use-write.ts'
import { changedFields, type Values } from './form-changes.ts'
import { type StoredFormOptions, useStoredForm } from './use-stored-form.ts'

interface SubmitFormOptions<V extends Values, T>
  extends StoredFormOptions<V>,
    Pick<Messages<T>, 'failed'>,
    Pick<Write<T>, 'isUndoable'> {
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
  /** Empties values that outlive their dialog, also when that was closed meanwhile. */
  onStored?: () => void
  /** After it was stored, if the form is still there; usually closes the dialog. */
  onDone?: (result: T, values: V) => void
  /** What was typed may be lost without a question, as in a search or a sign-in. */
  isFleeting?: boolean
  /** Something is wrong: where the fields lie in several tabs, the one with the first of these has to be opened. */
  onInvalid?: (errors: FormErrors) => void
}

const UNHEARD = 'Страница открылась заново раньше, чем пришёл ответ. Возможно, всё уже сделано: проверьте'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** Gives fields that still hold what `was` says what `next` says. */
function replaceIn<V extends Values>(now: V, was: Partial<V>, next: Partial<V>) {
  const touched = changedFields(now, was as V)
  const same = Object.entries(next).filter(([name]) => name in was && !(name in touched))
  return Object.fromEntries(same) as Partial<V>
}

const pickEmpty = <V extends Values>(typed: V, defaults: Partial<V>) =>
  Object.fromEntries(Object.entries(defaults).filter(([name]) => typed[name] === '')) as Partial<V>

/** One press on the button: what it stores is settled, whatever is typed afterwards. */
interface Press<V extends Values, T> {
  changes: Partial<V>
  typed: V
  formId: string
  /** As it was then: it may know more than the values, such as whom a name has meant. */
  send: SubmitFormOptions<V, T>['submit']
}

/**
 * The usual kind of form. `field('name')` gives an input its value, its change and its message; `SubmitForm` draws
 * the rest: the button, what was refused, what somebody else has changed. It stays writable while it is stored.
 */
export function useSubmitForm<V extends Values, T>(options: SubmitFormOptions<V, T>) {
  const {
    submit: send,
    ask,
    isUndoable,
    defaults = {},
    afterwards = {},
    reloads,
    done,
    failed,
    onStored,
    onDone,
    onInvalid,
    isFleeting,
  } = options
  const { sending, ...form } = useStoredForm(options)
  const { id, sentBefore } = sending
  /** It stands there until the person has changed what was refused; what others save meanwhile leaves his changes as they are. */
  const [refused, setRefused] = useState<{ reason: string; changes: Partial<V> | null } | undefined>(
    sentBefore && { reason: UNHEARD, changes: sentBefore },
  )
  /** Missing once its dialog was closed, though what was typed is still being sent. */
  const element = useRef<HTMLFormElement>(null)
  const reason = useRef<string | null>(null)
  const lastPress = useRef<Press<V, T>>(undefined)
  /** What the person is being asked about, or will be as soon as the question is there. */
  const [asked, setAsked] = useState<V>()
  const isAsking = asked !== undefined && !Object.keys(changedFields(asked, form.values)).length
  /** Its fields are emptied at the press, and the next one can be written at once. */
  const takesNext = Object.keys(afterwards).length > 0

  const [write, isStoring] = useWrite(
    async ({ changes, formId, send, ...press }: Press<V, T>, settle: () => void) => {
      const typed = sending.withStored(press.typed, changes)
      const result = await send(changes, typed, formId)
      settle()
      // In an object: what was sent may have nothing to answer, and undefined means a failure.
      return { result, typed }
    },
    {
      reloads,
      isUndoable,
      done: typeof done === 'function' ? ({ result, typed }) => done(result, typed) : done,
      failed,
      showFailure: (text) => {
        reason.current = text
      },
    },
  )

  async function store(press: Press<V, T>) {
    const { changes, typed, formId } = press
    lastPress.current = press
    const { stored, ended } = sending.begin({ ...changes, ...afterwards }, press)
    form.set((now) => replaceIn(now, typed, afterwards))
    const hasGoneOn = () =>
      lastPress.current !== press || Object.keys(sending.changesOf(sending.getValues())).length > 0
    let isStale = false
    const answer = await write(press, () => {
      isStale = hasGoneOn()
      const filled = pickEmpty(sending.getValues(), defaults)
      form.set(filled)
      stored({ ...changes, ...afterwards, ...filled })
    })
    if (!answer) isStale = hasGoneOn()
    ended()
    if (answer) {
      // What was typed meanwhile is about the same thing, and is stored by another press.
      if (isStale) return
      id.current = randomId()
      onStored?.()
      if (element.current) onDone?.(answer.result, typed)
    } else if (element.current && !(takesNext && isStale)) {
      form.set((now) => replaceIn(now, afterwards, typed))
      id.current = formId
      setRefused({ reason: reason.current ?? '', changes: isStale ? null : changes })
    } else
      toast.error(failed ?? 'Не получилось', reason.current ?? '', {
        label: 'Повторить',
        accept: () => store(press),
        // Nobody else has what was typed.
        openMs: SECOND_OFFER_MS,
      })
  }

  useUnsavedWork(form.isChanged && !isFleeting && !isAsking)

  const isBusy = isAsking || (isStoring && !form.isChanged)
  const isRefused = refused && (!refused.changes || isSame(refused.changes, form.changes))
  return {
    ...form,
    element,
    /** What stands in it is being stored. */
    isBusy,
    /** Something is being stored, though others may have been typed by now. */
    isStoring,
    refusal: isRefused ? refused.reason : null,
    async submit() {
      if (isBusy) return
      setRefused(undefined)
      const { hasErrors, errors } = sending.validate()
      if (hasErrors) {
        if (onInvalid) return onInvalid(errors)
        // The field may lie in a tab that isn't open.
        setTimeout(() => {
          if (element.current && !element.current.querySelector('[aria-invalid="true"]'))
            setRefused({ reason: `На другой вкладке: ${Object.values(errors).find(Boolean)}`, changes: null })
        })
        return
      }
      const typed = sending.getValues()
      const changes = sending.changesOf(typed)
      form.keepMine()
      if (ask) {
        setAsked(typed)
        try {
          if (!(await ask(changes, typed))) return
        } finally {
          setAsked(undefined)
        }
      }
      // Somebody else has changed the same while the question stood there, and the form says so.
      if (sending.isDisputed(changes)) return
      // The one before is stored, probably, and stands in its list by now.
      if (takesNext && !lastPress.current && sentBefore && !isSame(sentBefore, changes))
        id.current = randomId()
      const formId = id.current
      // What is written after it is another one.
      if (takesNext) id.current = randomId()
      await store({ changes, typed, formId, send })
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
