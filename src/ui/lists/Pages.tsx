import { Pagination } from '@mantine/core'

const CONTROLS = { first: 'Первая', previous: 'Предыдущая', next: 'Следующая', last: 'Последняя' }

interface PagesProps {
  total: number
  page: number
  onPage: (page: number) => void
}

/** The way through a list that is read in pages; a short one has none. */
export const Pages = ({ total, page, onPage }: PagesProps) =>
  total > 1 && (
    <Pagination
      total={total}
      value={page}
      onChange={onPage}
      getControlProps={(control) => ({ 'aria-label': CONTROLS[control] })}
      getItemProps={(number) => ({ 'aria-label': `Страница ${number}` })}
    />
  )
