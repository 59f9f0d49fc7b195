import { Button, Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { SideSheet } from '@/ui/dialogs/SideSheet.tsx'
import classes from './FilterSheet.module.css'

interface FilterSheetProps {
  opened: boolean
  onClose: () => void
  children: ReactNode
}

/** What is chosen here shows at once in the list behind it. */
export default function FilterSheet({ children, ...sheet }: FilterSheetProps) {
  return (
    <SideSheet title="Фильтры" {...sheet}>
      <Stack gap="lg" className={classes.choices}>
        {children}
        <Button onClick={sheet.onClose}>Показать турниры</Button>
      </Stack>
    </SideSheet>
  )
}
