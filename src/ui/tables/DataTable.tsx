import { type ReactNode, useDeferredValue, useMemo, useState } from 'react'
import { EmptyState, WaitingRows } from '../feedback/States.tsx'
import { type Reading, Unread } from '../feedback/Unread.tsx'
import { SearchField } from '../lists/SearchField.tsx'
import { isFound } from '../lists/search.ts'
import { useStayingPut } from '../lists/use-staying-put.ts'
import { useScreen } from '../theme/use-screen.ts'
import classes from './DataTable.module.css'
import { DataTableCards } from './DataTableCards.tsx'
import { DataTableColumns } from './DataTableColumns.tsx'
import { type Order, type RowSettings, sortRows } from './data-table.ts'

const NOBODY: never[] = []

interface DataTableProps<Row> extends RowSettings<Row> {
  /** Undefined while they are being read. */
  rows: readonly Row[] | undefined
  /** Where the rows come from, so that a failure is shown and can be tried again. */
  query?: Reading & { isPlaceholderData?: boolean }
  /** Headline of that failure. */
  failed?: string
  /** How it is sorted at first; otherwise the rows stand as they come. */
  order?: Order
  /** For rows that are sorted where they come from: asks for another order, which then stands in `order`. */
  onOrder?: (order: Order) => void
  /** The texts of a row that the search looks through; without them there is no search field. */
  searchedBy?: (row: Row) => (string | number | null | undefined)[]
  /** Beside the search field, usually `Choices`. What they leave out is not in `rows`. */
  filters?: ReactNode
  /**
   * For rows that are pressed one after another: none moves under the finger because an earlier press was answered. Names what else
   * was asked for, such as page and search, where the rows come so.
   */
  staysPut?: string
  /** Shown when there are no rows, usually an `EmptyState`. */
  empty: ReactNode
}

/**
 * Rows that are compared, sorted and searched; on a phone each becomes a card. Several thousand stay smooth.
 *
 *     const COLUMNS: Column<Member>[] = [
 *       { id: 'name', heading: 'Игрок', value: (member) => member.name },
 *       { id: 'games', heading: 'Игры', value: (member) => member.games, isFigure: true, isHiddenOnPhone: true },
 *       { id: 'joined', heading: 'В клубе с', value: (member) => member.joined_at, cell: (member) => formatDate(member.joined_at) },
 *     ]
 *
 *     <DataTable
 *       label="Участники"
 *       rows={members.data}
 *       query={members}
 *       columns={COLUMNS}
 *       searchedBy={(member) => [member.name, member.phone]}
 *       onOpen={openMember}
 *       empty={<EmptyState title="Пока нет участников" />}
 *     />
 */
export function DataTable<Row extends { id: string }>(props: DataTableProps<Row>) {
  const {
    rows: given,
    query,
    failed,
    searchedBy,
    filters,
    empty,
    order: givenOrder,
    onOrder: askFor,
    staysPut,
    ...settings
  } = props
  const { columns } = settings
  const isPhone = useScreen('phone')
  // Hundreds of new ones are drawn without holding up the screen.
  const rows = useDeferredValue(given)
  const [chosen, setOrder] = useState(givenOrder)
  const order = askFor ? givenOrder : chosen
  const [page, onPage] = useState(1)
  const [typed, setTyped] = useState('')
  const searched = useDeferredValue(typed)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `searchedBy` tells the same of a row each time
  const found = useMemo(() => {
    const matching = searchedBy ? rows?.filter((row) => isFound(searched, ...searchedBy(row))) : rows
    return askFor ? [...(matching ?? [])] : sortRows(matching ?? [], columns, order)
  }, [rows, searched, columns, order])

  // It comes together with the rows.
  const asked = useDeferredValue([staysPut, query?.isPlaceholderData].join())
  const answerTo = [asked, searched, order?.by, order?.isDescending].join()
  const [shown, left, list] = useStayingPut(staysPut === undefined ? NOBODY : found, answerTo)

  const search = (text: string) => {
    setTyped(text)
    onPage(1)
  }
  const onOrder = (next: Order) => {
    ;(askFor ?? setOrder)(next)
    onPage(1)
  }

  const draw = () => {
    if (!rows) return <Unread query={query} failed={failed} waiting={<WaitingRows />} />
    if (!rows.length && !left.size) return empty
    if (!found.length && !left.size)
      return <EmptyState title="Не найдено" text={`По запросу «${searched.trim()}»`} />
    const arrangement = {
      ...settings,
      rows: staysPut === undefined ? found : shown,
      left,
      order,
      onOrder,
      page,
      onPage,
    }
    return isPhone ? <DataTableCards {...arrangement} /> : <DataTableColumns {...arrangement} />
  }
  return (
    <div className={classes.whole}>
      {(searchedBy || filters) && (
        <div className={classes.tools}>
          {searchedBy && <SearchField label="Поиск" value={typed} onChange={search} />}
          {filters}
        </div>
      )}
      <div ref={list} className={classes.list}>
        {draw()}
      </div>
    </div>
  )
}
