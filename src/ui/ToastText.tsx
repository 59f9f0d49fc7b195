import { Button } from '@mantine/core'
import { useHotkeys } from '@mantine/hooks'
import { useState } from 'react'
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
        data-offer
        disabled={isAccepted}
        onClick={() => {
          setIsAccepted(true)
          close()
          offer.accept()
        }}
      >
        {offer.label} <kbd>Ctrl+Z</kbd>
      </Button>
    </div>
  )
}

/** A message stands at the page's end and is gone before the keyboard gets there, so a key takes what the newest offers. */
export const useOfferKey = () =>
  useHotkeys([
    [
      'mod+Z',
      ({ repeat }) => {
        const offers = document.querySelectorAll<HTMLElement>('[data-offer]:enabled')
        if (!repeat) offers[offers.length - 1]?.click()
      },
      { usePhysicalKeys: true },
    ],
  ])
