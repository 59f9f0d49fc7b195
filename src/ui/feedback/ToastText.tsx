import { Button } from '@mantine/core'
import classes from './ToastText.module.css'

/** What can still be done about it, such as taking it back. */
export interface ToastOffer {
  label: string
  accept: () => unknown
  /** It takes back what was just done, so the usual key does it, too. */
  isUndo?: boolean
  /** How long it can be taken, if not as long as others. */
  openMs?: number
}

interface ToastTextProps {
  title: string
  text?: string
  offer: ToastOffer
}

export const ToastText = ({ title, text, offer: { label, accept, isUndo } }: ToastTextProps) => (
  <div className={classes.offer}>
    <div>
      <strong>{title}</strong>
      {text}
    </div>
    <Button variant="default" onClick={accept}>
      {label} {isUndo && <kbd>Ctrl+Z</kbd>}
    </Button>
  </div>
)
