import { Alert, Button, Loader } from '@mantine/core'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useWrite } from '../writing/use-write.ts'
import classes from './SubmitForm.module.css'

interface SubmitFormProps {
  action: () => Promise<unknown>
  /** Message when the backend gave no answer. */
  failed: string
  label: string
  busyLabel: string
  isReady?: boolean
  children: ReactNode
}

/** Fields with one button. A refusal stands above them, and what was typed stays. */
export function SubmitForm({ action, failed, label, busyLabel, isReady = true, children }: SubmitFormProps) {
  const [failure, setFailure] = useState<string | null>(null)
  const [submit, isBusy] = useWrite(action, { failed, showFailure: setFailure })
  const lastFocus = useRef<HTMLElement | null>(null)

  // A field loses it when it is disabled, and a phone then puts its keyboard away.
  useEffect(() => {
    if (!isBusy) lastFocus.current?.focus()
  }, [isBusy])

  return (
    <form
      className={classes.form}
      // The browser would complain in its own language.
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
        lastFocus.current = document.activeElement as HTMLElement | null
        submit()
      }}
    >
      {failure && (
        <Alert className={classes.failure} color="danger" role="alert">
          {failure}
        </Alert>
      )}
      <fieldset className={classes.fields} disabled={isBusy}>
        {children}
      </fieldset>
      <Button
        type="submit"
        size="lg"
        fullWidth
        disabled={isBusy || !isReady}
        leftSection={isBusy && <Loader size="xs" color="gray" />}
      >
        {isBusy ? busyLabel : label}
      </Button>
    </form>
  )
}
