import { Button } from '@mantine/core'

/** What can still be done about it, such as taking it back. */
export interface ToastOffer {
  label: string
  accept: () => unknown
}

interface ToastTextProps {
  text?: string
  offer: ToastOffer
  close: () => void
}

export const ToastText = ({ text, offer, close }: ToastTextProps) => (
  <>
    {text}
    <Button
      display="block"
      mt="sm"
      variant="default"
      onClick={() => {
        close()
        offer.accept()
      }}
    >
      {offer.label}
    </Button>
  </>
)
