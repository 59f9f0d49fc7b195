import { Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { useScreen } from '@/ui/use-screen.ts'
import classes from './Columns.module.css'

interface ColumnsProps {
  /** Beside the page where there is room; on narrower screens it is left out, or stands below. */
  aside: ReactNode
  keepsAside?: boolean
  children: ReactNode
}

/** Two thirds for what a tab is about, one for what goes with it. */
export function Columns({ aside, keepsAside, children }: ColumnsProps) {
  const isWide = useScreen('desktop')
  return (
    <div className={classes.columns}>
      <Stack gap="lg">{children}</Stack>
      {(isWide || keepsAside) && (
        <Stack component="aside" gap="lg">
          {aside}
        </Stack>
      )}
    </div>
  )
}
