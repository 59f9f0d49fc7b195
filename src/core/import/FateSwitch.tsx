import { Button } from '@mantine/core'
import { createContext, use } from 'react'
import { type Selection, tickOther } from '@/ui/lists/selection.ts'

/** Which rows of the preview are ticked, for the cells in it. */
export const TickedRows = createContext<Selection>([new Set(), () => undefined])

interface FateSwitchProps {
  /** The row's. */
  id: string
  /** What becomes of it when it is ticked: «Создать». */
  wanted: string
}

/** Says what will become of a row where that is a decision; a press takes the other one. */
export function FateSwitch({ id, wanted }: FateSwitchProps) {
  const [ticked, setTicked] = use(TickedRows)
  const isWanted = ticked.has(id)
  return (
    <Button
      size="compact-sm"
      variant={isWanted ? 'light' : 'default'}
      onClick={() => setTicked((before) => tickOther(before, id))}
    >
      {isWanted ? wanted : 'Пропустить'}
    </Button>
  )
}
