/*
 * Turns a demand for an email into a dialog and a promise. The handler registered under
 * `WANTS_EMAIL` opens the modal with the demand and the promise's `resolve` as `answer`, and
 * whoever made the demand waits on it. An account that has its email answers true, closing the
 * dialog answers false.
 */
import { Stack, Text } from '@mantine/core'
import { useEffect } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { useLacksEmail } from '../session/lacks-email.ts'
import { useAuth } from '../session/session.tsx'
import { connectDemand, type Demand, WANTS_EMAIL } from '../writing/demands.ts'
import { AddEmail } from './forms/AddEmail.tsx'

interface Asked extends Demand {
  answer(isAdded: boolean): void
}

/** Asks for an address where nothing goes on without one; mounted once by the application. */
export function EmailHost() {
  const { subject: asked, isOpen, open, close } = useDialog<Asked>()
  const { user } = useAuth()
  const lacksEmail = useLacksEmail()
  useEffect(() => {
    connectDemand(WANTS_EMAIL, (demand) => new Promise((answer) => open({ ...demand, answer })))
  }, [open])
  // He may have opened the letter in another tab.
  const isAdded = Boolean(user) && !lacksEmail()
  // Without a dependency list this runs after each render, so an email added by another route ends
  // the wait, too.
  useEffect(() => {
    if (!isOpen || !isAdded) return
    close()
    asked?.answer(true)
  })
  return (
    <Modal
      opened={isOpen}
      onClose={() => {
        close()
        asked?.answer(false)
      }}
      size="md"
      title={asked?.message}
    >
      <Stack gap="md">
        <Text>{asked?.details}</Text>
        <AddEmail isFirst />
      </Stack>
    </Modal>
  )
}
