import { Button, Text } from '@mantine/core'
import { type KeyboardEvent, useState } from 'react'
import { AccentTheme } from '../theme/AccentTheme.tsx'
import classes from './ConfirmHost.module.css'
import { type Asked, useQuestion } from './confirm.tsx'
import { comesLate } from './hands.ts'
import { Modal } from './Modal.tsx'

/** Questions are also asked by dialogs, which lie at 200, and those of a stack a little higher. */
const ABOVE_DIALOGS = 210

/** Who has pressed a key once more while nothing came doesn't answer what he hasn't read. */
const DEAF_MS = 1000
const appear = (question: Asked | null) => ({
  question,
  hearsFrom: performance.now() + (comesLate() ? DEAF_MS : 0),
})

/** Puts the questions of `confirm`; mounted once by the application. */
export function ConfirmHost() {
  const question = useQuestion()
  // The closing dialog keeps its words while it fades.
  const [{ question: last, hearsFrom }, setLast] = useState(() => appear(question))
  if (question && question !== last) setLast(appear(question))
  const bearWithKeys = (event: KeyboardEvent) => {
    if (performance.now() < hearsFrom && (event.key === 'Enter' || event.key === ' ')) event.preventDefault()
  }

  return (
    <AccentTheme color={last?.accent}>
      <Modal
        opened={Boolean(question)}
        onClose={() => question?.answer()}
        title={last?.title}
        size="sm"
        zIndex={ABOVE_DIALOGS}
        onKeyDownCapture={bearWithKeys}
      >
        {last?.text && (
          <Text key={last.number} component="div" c="dimmed" mb="lg">
            {last.text}
          </Text>
        )}
        <div className={classes.answers}>
          <Button
            variant="default"
            onClick={() => question?.answer(false)}
            // Enter then refuses: whoever was asked by mistake loses nothing.
            data-autofocus={(last?.danger && !last.isChoice) || undefined}
          >
            {last?.refusal ?? 'Отмена'}
          </Button>
          <Button
            // Of two deeds neither looks like the usual one.
            variant={last?.isChoice ? 'default' : undefined}
            color={last?.danger ? 'danger' : 'accent'}
            onClick={() => question?.answer(true)}
            data-autofocus={!(last?.danger || last?.isChoice) || undefined}
          >
            {last?.action}
          </Button>
        </div>
      </Modal>
    </AccentTheme>
  )
}
