/*
 * Shows a button and, once it is pressed, the dialog with the result as a card. Whether it is open
 * is kept here and handed to both OnceOpen and the dialog, and either can close it.
 */
import { Button } from '@mantine/core'
import { Share2 } from 'lucide-react'
import { useState } from 'react'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { ResultCard } from './card.ts'

/**
 * Imported on demand, so the button doesn't bring the drawing code with it.
 */
const ResultCardDialog = optional(async () => (await import('./ResultCardDialog.tsx')).ResultCardDialog)

/** The button that opens a result as a card to show off. */
export function ShareResultCard(card: ResultCard) {
  const [isOpen, setIsOpen] = useState(false)
  // Phones get the icon alone; the aria-label still names the button.
  const isPhone = useScreen('phone')
  return (
    <>
      <Button variant="default" aria-label="Поделиться" onClick={() => setIsOpen(true)}>
        <Share2 size={18} />
        {!isPhone && <span style={{ marginLeft: 'var(--spacing-sm)' }}>Поделиться</span>}
      </Button>
      <OnceOpen isOpen={isOpen} onClose={() => setIsOpen(false)}>
        <ResultCardDialog card={card} opened={isOpen} onClose={() => setIsOpen(false)} />
      </OnceOpen>
    </>
  )
}
