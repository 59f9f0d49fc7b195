import { Button } from '@mantine/core'
import type { FormEvent, ReactNode } from 'react'
import classes from './EditorDialog.module.css'

interface DialogFormProps {
  /** What the main button says. */
  action: string
  onSubmit: () => void
  onCancel: () => void
  isBusy?: boolean
  /** There is nothing yet that could be submitted. */
  isBlocked?: boolean
  children: ReactNode
}

/** The content of an `EditorDialog`: its buttons are always in sight, and a refusal leads to the first wrong field. */
export function DialogForm({ action, onSubmit, onCancel, isBusy, isBlocked, children }: DialogFormProps) {
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    // React also tells the form of the dialog that this one was opened from.
    event.stopPropagation()
    const form = event.currentTarget
    onSubmit()
    setTimeout(() => form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus())
  }
  return (
    <form className={classes.form} noValidate onSubmit={submit}>
      <div className={classes.fields}>{children}</div>
      <footer className={classes.footer}>
        <Button variant="default" onClick={onCancel}>
          Отмена
        </Button>
        <Button type="submit" loading={isBusy} disabled={isBlocked}>
          {action}
        </Button>
      </footer>
    </form>
  )
}
