import { Tooltip } from '@mantine/core'
import type { ReactElement } from 'react'

/** What an icon without its label stands for. */
export function SidebarHint({ label, children }: { label: string; children: ReactElement }) {
  return (
    <Tooltip label={label} position="right">
      {children}
    </Tooltip>
  )
}
