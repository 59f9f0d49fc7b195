import { Button, Text } from '@mantine/core'
import { useState } from 'react'
import { AccentTheme } from '../theme/AccentTheme.tsx'
import classes from './ConfirmHost.module.css'
import { useQuestion } from './confirm.tsx'
import { Modal } from './Modal.tsx'

/** Questions are also asked by dialogs, which lie at 200, and those of a stack a little higher. */
const ABOVE_DIALOGS = 210

/** Puts the questions of `confirm`; mounted once by the application. */
export function ConfirmHost() {
  const question = useQuestion()
  // The closing dialog keeps its words while it fades.
  const [last, setLast] = useState(question)
  if (question && question !== last) setLast(question)

  // Enter then refuses: whoever was asked by mistake loses nothing.
  const isStaying = Boolean(last?.danger && last.refusal)

  return (
    <AccentTheme color={last?.accent}>
      <Modal
        opened={Boolean(question)}
        onClose={() => question?.answer()}
        title={last?.title}
        size="sm"
        zIndex={ABOVE_DIALOGS}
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
            data-autofocus={isStaying || undefined}
          >
            {last?.refusal ?? 'Отмена'}
          </Button>
          <Button
            color={last?.danger ? 'danger' : 'accent'}
            onClick={() => question?.answer(true)}
            data-autofocus={!(isStaying || last?.isChoice) || undefined}
          >
            {last?.action}
          </Button>
        </div>
      </Modal>
    </AccentTheme>
  )
}
