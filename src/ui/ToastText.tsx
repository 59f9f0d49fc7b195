import { Button } from '@mantine/core'
import classes from './ToastText.module.css'

/** What can still be done about it, such as taking it back. */
export interface ToastOffer {
  label: string
  accept: () => unknown
}

interface ToastTextProps {
  title: string
  text?: string
  offer: ToastOffer
  close: () => void
}

export const ToastText = ({ title, text, offer, close }: ToastTextProps) => (
  <div className={classes.offer}>
    <div>
      <strong>{title}</strong>
      {text}
    </div>
    <Button
      variant="default"
      onClick={() => {
        close()
        offer.accept()
      }}
    >
      {offer.label}
    </Button>
  </div>
)
