import { SimpleGrid } from '@mantine/core'
import type { ReactNode } from 'react'

/** Fields of a form side by side, as many as there is room for; `least` is how narrow one may become. */
export const FieldRow = ({ least = '9.5rem', children }: { least?: string; children: ReactNode }) => (
  <SimpleGrid minColWidth={least} autoFlow="auto-fit" verticalSpacing="lg">
    {children}
  </SimpleGrid>
)
