import { Button } from '@mantine/core'
import { Share2 } from 'lucide-react'
import { lazy, useState } from 'react'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { ResultCard } from './card.ts'

const ResultCardDialog = lazy(() =>
  import('./ResultCardDialog.tsx').then((module) => ({ default: module.ResultCardDialog })),
)

/** The button that opens a result as a card to show off. */
export function ShareResultCard(card: ResultCard) {
  const [isOpen, setIsOpen] = useState(false)
  const isPhone = useScreen('phone')
  return (
    <>
      <Button variant="default" aria-label="Поделиться" onClick={() => setIsOpen(true)}>
        <Share2 size={18} />
        {!isPhone && <span style={{ marginLeft: 'var(--spacing-sm)' }}>Поделиться</span>}
      </Button>
      <OnceOpen isOpen={isOpen}>
        <ResultCardDialog card={card} opened={isOpen} onClose={() => setIsOpen(false)} />
      </OnceOpen>
    </>
  )
}
