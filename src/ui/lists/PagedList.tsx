import { Stack } from '@mantine/core'
import { type ReactNode, useEffect, useRef } from 'react'
import { Pages } from './Pages.tsx'

interface PagedListProps {
  /** How many rows there are in all; unknown until the first page was read. */
  found: number | null | undefined
  /** How many a page has. */
  size: number
  /** From 1. */
  page: number
  onPage: (page: number) => void
  /** The list, and above it what is looked for. */
  children: ReactNode
}

/** A list that is read in pages; each begins at its top. */
export function PagedList({ found, size, page, onPage, children }: PagedListProps) {
  const top = useRef<HTMLDivElement>(null)
  const pages = Math.ceil((found ?? 0) / size)
  // The only row of the last page may have been deleted.
  useEffect(() => {
    if (pages && page > pages) onPage(pages)
  }, [pages, page, onPage])
  return (
    <Stack gap="md" ref={top} style={{ scrollMarginTop: 'calc(var(--page-top) + var(--spacing-md))' }}>
      {children}
      <Pages
        total={pages}
        page={page}
        onPage={(next) => {
          onPage(next)
          top.current?.scrollIntoView()
        }}
      />
    </Stack>
  )
}
