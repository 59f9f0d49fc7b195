import { Button } from '@mantine/core'
import { useHotkeys } from '@mantine/hooks'
import { useState } from 'react'
import classes from './ToastText.module.css'

/** What can still be done about it, such as taking it back. */
export interface ToastOffer {
  label: string
  accept: () => unknown
  /** It takes back what was just done, so the usual key does it, too. */
  isUndo?: true
}

interface ToastTextProps {
  title: string
  text?: string
  offer: ToastOffer
  close: () => void
}

export function ToastText({ title, text, offer, close }: ToastTextProps) {
  // It can still be pressed while it fades.
  const [isAccepted, setIsAccepted] = useState(false)
  return (
    <div className={classes.offer}>
      <div>
        <strong>{title}</strong>
        {text}
      </div>
      <Button
        variant="default"
        data-undo={offer.isUndo}
        disabled={isAccepted}
        onClick={() => {
          setIsAccepted(true)
          close()
          offer.accept()
        }}
      >
        {offer.label} {offer.isUndo && <kbd>Ctrl+Z</kbd>}
      </Button>
    </div>
  )
}

/** A toast is gone before Tab has reached its button, so Ctrl+Z presses the newest one. */
export const useUndoKey = () =>
  useHotkeys([
    [
      'mod+Z',
      ({ repeat }) => {
        const undos = document.querySelectorAll<HTMLElement>('[data-undo]:enabled')
        if (!repeat) undos[undos.length - 1]?.click()
      },
      { usePhysicalKeys: true },
    ],
  ])
