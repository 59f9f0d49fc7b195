import { Alert, Button, Loader } from '@mantine/core'
import { type ReactNode, useState } from 'react'
import { useAction } from '../use-action.ts'
import classes from './SubmitForm.module.css'

interface SubmitFormProps {
  action: () => Promise<unknown>
  /** Said when the backend gave no answer. */
  failed: string
  label: string
  busyLabel: string
  isReady?: boolean
  children: ReactNode
}

/** Fields with one button. A refusal stands above them, and what was typed stays. */
export function SubmitForm({ action, failed, label, busyLabel, isReady = true, children }: SubmitFormProps) {
  const [failure, setFailure] = useState<string | null>(null)
  const [submit, isBusy] = useAction(action, { failed, showFailure: setFailure })
  return (
    <form
      className={classes.form}
      // The browser would complain in its own language.
      noValidate
      onSubmit={(event) => {
        event.preventDefault()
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
