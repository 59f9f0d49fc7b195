import { type ReactNode, useId, useState } from 'react'
import { useScreen } from '../theme/use-screen.ts'
import classes from './EditorDialog.module.css'
import { Modal } from './Modal.tsx'
import { mayLeave, UnsavedWorkContext, useUnsavedInside } from './unsaved-work.ts'

interface EditorDialogProps {
  opened: boolean
  onClose: () => void
  title: string
  /** One line under the title. */
  text?: ReactNode
  size?: string
  /** Mounted anew at each opening, so that it starts from what is stored then. */
  children: ReactNode
}

/**
 * A dialog in which something is made: it fills a phone's screen, and closing it asks first when work would be
 * lost. Inside a `Modal.Stack` it takes the place of the dialog that opened it until it closes.
 */
export function EditorDialog({ opened, onClose, title, text, size = 'lg', children }: EditorDialogProps) {
  const isPhone = useScreen('phone')
  const [unsaved, unsavedContext] = useUnsavedInside()
  // Opened again while it fades, it would still hold what it was closed with.
  const [opening, setOpening] = useState({ opened, count: 0 })
  if (opened !== opening.opened) setOpening({ opened, count: opening.count + (opened ? 1 : 0) })
  const close = async () => {
    if (await mayLeave(unsaved)) onClose()
  }
  return (
    <Modal
      stackId={useId()}
      opened={opened}
      onClose={close}
      size={size}
      fullScreen={isPhone}
      closeOnClickOutside={false}
      classNames={{ content: classes.content, header: classes.header, body: classes.body }}
      title={
        <>
          {title}
          {text && <span className={classes.text}>{text}</span>}
        </>
      }
    >
      <UnsavedWorkContext key={opening.count} value={unsavedContext}>
        {children}
      </UnsavedWorkContext>
    </Modal>
  )
}
