import { Modal } from '@mantine/core'
import { type ReactNode, useId } from 'react'
import classes from './EditorDialog.module.css'
import { mayLeave, UnsavedWorkContext, useUnsavedInside } from './unsaved-work.ts'
import { useScreen } from './use-screen.ts'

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
      <UnsavedWorkContext value={unsavedContext}>{children}</UnsavedWorkContext>
    </Modal>
  )
}
