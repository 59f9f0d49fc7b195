import { Button, Text } from '@mantine/core'
import { type KeyboardEvent, useRef, useState } from 'react'
import { AccentTheme } from '../theme/AccentTheme.tsx'
import classes from './ConfirmHost.module.css'
import { useQuestion } from './confirm.tsx'
import { Modal } from './Modal.tsx'

/** Questions are also asked by dialogs, which lie at 200, and those of a stack a little higher. */
const ABOVE_DIALOGS = 210

/** Who has pressed a key once more while nothing came doesn't answer what he hasn't read. */
const DEAF_MS = 1000

/** Puts the questions of `confirm`; mounted once by the application. */
export function ConfirmHost() {
  const question = useQuestion()
  // The closing dialog keeps its words while it fades.
  const [last, setLast] = useState(question)
  const shownAt = useRef(0)
  if (question && question !== last) {
    setLast(question)
    shownAt.current = performance.now()
  }
  const bearWithKeys = (event: KeyboardEvent) => {
    const isDeaf = last?.isLate && performance.now() - shownAt.current < DEAF_MS
    if (isDeaf && (event.key === 'Enter' || event.key === ' ')) event.preventDefault()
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
