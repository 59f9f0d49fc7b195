/*
 * Keeps filter choices behind a button that tells how many are in use, and shows them in a side
 * sheet. The choices come in as children; neither the button nor the sheet stores what is chosen.
 */
import { Button } from '@mantine/core'
import { SlidersHorizontal } from 'lucide-react'
import { lazy, type ReactNode } from 'react'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'

/**
 * `lazy` needs the default export of that file, and a Suspense boundary above where the sheet is
 * rendered.
 */
const FilterSheet = lazy(() => import('./FilterSheet.tsx'))

interface MoreFiltersProps {
  /** How many of them narrow the list. */
  chosen: number
  children: ReactNode
}

/** The choices for which a phone has no room above a list. */
export function MoreFilters({ chosen, children }: MoreFiltersProps) {
  const sheet = useDialog()
  // The count is compared with 0 because React would print a bare 0.
  return (
    <>
      <Button
        variant={chosen ? 'light' : 'default'}
        px="md"
        aria-label={chosen ? `Фильтры: ${chosen}` : 'Фильтры'}
        onClick={() => sheet.open()}
      >
        <SlidersHorizontal size={18} aria-hidden />
        {chosen > 0 && <>&nbsp;{chosen}</>}
      </Button>
      <OnceOpen isOpen={sheet.isOpen}>
        <FilterSheet opened={sheet.isOpen} onClose={sheet.close}>
          {children}
        </FilterSheet>
      </OnceOpen>
    </>
  )
}
