import { Button } from '@mantine/core'
import type { ReactNode } from 'react'
import { useLasting } from '../dialogs/left.ts'
import { useIsPrinted } from '../theme/use-screen.ts'

interface FirstRowsProps<T> {
  rows: readonly T[]
  /** How many are in sight at first. */
  shown: number
  /** In the language of the page. */
  texts?: { showAll: string; collapse: string }
  /** One of its own on the page, where another width draws the page anew: what was opened stays open. */
  name?: string
  children: (rows: readonly T[]) => ReactNode
}

const TEXTS = { showAll: 'Показать все', collapse: 'Свернуть' }

/** The beginning of a list; the rest comes with a press. */
export function FirstRows<T>({ rows, shown, texts = TEXTS, name = '', children }: FirstRowsProps<T>) {
  const [isWhole, setIsWhole] = useLasting(name, false)
  const isPrinted = useIsPrinted()
  return (
    <>
      {children(isWhole || isPrinted ? rows : rows.slice(0, shown))}
      {rows.length > shown && (
        <Button variant="subtle" color="gray" fullWidth onClick={() => setIsWhole(!isWhole)}>
          {isWhole ? texts.collapse : `${texts.showAll} (${rows.length})`}
        </Button>
      )}
    </>
  )
}
