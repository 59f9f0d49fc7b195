import { Alert, Button, Group, Loader, Text } from '@mantine/core'
import {
  type FocusEvent,
  type FormEvent,
  type MouseEvent,
  type ReactNode,
  use,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { mayLeave, UnsavedWorkContext } from '@/ui/dialogs/unsaved-work.ts'
import { ArrivingContext } from './arriving.ts'
import classes from './SubmitForm.module.css'
import { useRoomAbove } from './use-room-above.ts'
import type { SubmitFormState } from './use-submit-form.ts'

interface SubmitFormProps {
  form: SubmitFormState
  /** What the main button says. */
  action: string
  /** What it says meanwhile; without it a sign turns in its place. */
  busyAction?: string
  /** Gives the second button, and the place of both at the lower edge of a dialog. */
  onCancel?: () => void
  /** What that one says where nothing is left to be cancelled. */
  cancelLabel?: string
  /** There is nothing yet that could be sent. */
  isBlocked?: boolean
  children: ReactNode
}

/** Nobody has read yet what appeared so long ago: a press was meant for what lay there before. */
const READING_MS = 1000

/** Of a text browsers only bring the line into view. */
const showWhole = ({ target }: FocusEvent) => {
  if (target instanceof HTMLTextAreaElement) target.scrollIntoView({ block: 'nearest' })
}

/** Fields with their button. A refusal stands at it, leads to the first wrong field, and what was typed stays. */
export function SubmitForm(props: SubmitFormProps) {
  const { form, action, busyAction, onCancel, cancelLabel = 'Отмена', isBlocked, children } = props
  const { element } = form
  const [arriving, setArriving] = useState(0)
  /** Below a long form the button comes into reach as soon as it can be pressed. */
  const isInReach = form.isBusy || (form.isChanged && !isBlocked)
  const footer = useRoomAbove<HTMLElement>(isInReach)

  const isDisputed = form.disputed.length > 0
  const disputedAt = useRef(0)
  useLayoutEffect(() => {
    if (isDisputed) disputedAt.current = performance.now()
  }, [isDisputed])
  const bearWithPresses = (event: MouseEvent) => {
    if (!isDisputed || performance.now() - disputedAt.current > READING_MS) return
    event.preventDefault()
    event.stopPropagation()
  }

  const unsaved = use(UnsavedWorkContext).at(-1)
  const cancel = async () => {
    if (await mayLeave(unsaved)) onCancel?.()
  }
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    // React also tells the form of the dialog that this one was opened from.
    event.stopPropagation()
    // What stands in a field that can't be read yet would be lost.
    const unread = element.current?.querySelector<HTMLElement>('[data-unread]')
    if (unread) return unread.focus()
    form.submit()
    setTimeout(() => element.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus())
  }
  return (
    <form
      ref={element}
      className={onCancel ? classes.dialog : classes.form}
      // The browser would complain in its own language.
      noValidate
      onSubmit={submit}
    >
      <fieldset className={classes.fields} onFocus={showWhole}>
        <ArrivingContext value={setArriving}>{children}</ArrivingContext>
      </fieldset>
      <footer
        ref={footer}
        className={classes.footer}
        data-in-reach={isInReach || undefined}
        onClickCapture={bearWithPresses}
      >
        {isDisputed && (
          <Alert
            className={classes.notice}
            color="warning"
            title="Кто-то изменил это одновременно с вами"
            role="alert"
          >
            <Text mb="sm">Введённое здесь заменит его изменения.</Text>
            <Group gap="sm">
              <Button variant="default" px="md" onClick={form.takeTheirs}>
                Загрузить его версию
              </Button>
              <Button variant="subtle" color="gray" px="md" onClick={form.keepMine}>
                Оставить мою
              </Button>
            </Group>
          </Alert>
        )}
        {form.refusal && (
          <Alert className={classes.notice} color="danger" role="alert">
            {form.refusal}
          </Alert>
        )}
        {onCancel && (
          <Button variant="default" onClick={cancel}>
            {cancelLabel}
          </Button>
        )}
        <Button
          type="submit"
          size={onCancel ? undefined : 'lg'}
          fullWidth={!onCancel}
          disabled={!form.isBusy && (isBlocked || arriving > 0)}
          // It keeps the focus meanwhile.
          aria-disabled={form.isBusy || undefined}
          data-disabled={form.isBusy || undefined}
          leftSection={(form.isBusy || arriving > 0) && <Loader size="xs" color="gray" />}
        >
          {arriving > 0 ? 'Файл ещё загружается…' : (form.isBusy && busyAction) || action}
        </Button>
      </footer>
    </form>
  )
}
