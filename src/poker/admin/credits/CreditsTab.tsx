/*
 * Lists the players' credit balances page by page and starts every change to them. The search
 * text, the order and the page form one `wanted` object, which both loads the list and builds the
 * key that `useCreditActions` uses to show an expected balance in that same list. Taking credits
 * and resetting go straight from the row to those actions, adding opens a dialog for the row's
 * player, and the button for everybody opens its dialog through the address.
 */
import { Button } from '@mantine/core'
import { Coins, Minus, Plus, RotateCcw } from 'lucide-react'
import { useDeferredValue, useState } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column, Order } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { type PokerPlayer, playersKey, usePokerPlayers } from '../players.ts'
import { PAGE } from '../queries.ts'
import { AddCreditsDialog } from './AddCreditsDialog.tsx'
import { CREDITS_WORTH, useCreditActions } from './actions.ts'

/**
 * The ids of the columns with a `value` are exactly the members of `Sorted`; won and lost have
 * none. `onOrder` casts the column id to `Sorted` unchecked, so a `value` on a further column
 * needs its id in that type as well.
 */
const COLUMNS: Column<PokerPlayer>[] = [
  { id: 'name', heading: 'Игрок', value: ({ name }) => name },
  {
    id: 'credits',
    heading: 'Баланс',
    // The bare number, beside the formatted text in `cell`.
    value: ({ credits }) => credits,
    cell: ({ credits }) => formatNumber(credits),
    isFigure: true,
    isMain: true,
  },
  {
    id: 'won',
    heading: 'Выигрыш',
    // The sign is put on here, so a total of 0 reads "+0", and "-0" in the column of losses.
    cell: ({ total_won }) => `+${formatNumber(total_won)}`,
    isFigure: true,
  },
  {
    id: 'lost',
    heading: 'Проигрыш',
    cell: ({ total_lost }) => `-${formatNumber(total_lost)}`,
    isFigure: true,
  },
  {
    id: 'hands_played',
    heading: 'Раздач',
    value: ({ hands_played }) => hands_played,
    cell: ({ hands_played }) => formatNumber(hands_played),
    isFigure: true,
  },
]

type Sorted = 'name' | 'credits' | 'hands_played'

/** Everybody's play credits, with what he has won and lost at the tables. */
export default function CreditsTab() {
  const [typed, setTyped] = useState('')
  // Trimmed, so a trailing space starts no new search, and deferred, so the field keeps up with
  // typing while the list follows.
  const sought = useDeferredValue(typed.trim())
  const [sorted, setSorted] = useState<Sorted>('name')
  // Depends on the search and the order because both decide which rows a page number stands for.
  const [page, turnTo] = usePage(sought, sorted)
  // Shared by the query and `playersKey` below. If the two were given different values, an
  // expected balance would be written to a list that isn't on the screen.
  const wanted = { sought, order: sorted, page }
  const query = usePokerPlayers(wanted, 'online:credits')
  // Opens the dialog for everybody by name through the address; `adding` below holds the one row
  // whose player gets credits.
  const everybody = useInAddress('dialog')
  const adding = useDialog<PokerPlayer>('credits')
  const { removePlayerCredits, resetPlayerBalance } = useCreditActions(playersKey(wanted))
  // Figures begin with the largest, names with the first letter.
  const order: Order = { by: sorted, isDescending: sorted !== 'name' }
  // The total for the pager is read from the first row, as each row type carries `found`; with no
  // rows it is undefined.
  return (
    <PagedList found={query.data?.[0]?.found} size={PAGE} page={page} onPage={turnTo}>
      <SectionHeading
        title="Управление кредитами"
        caption={`Добавляйте и снимайте кредиты с балансов игроков. ${CREDITS_WORTH}`}
      >
        <Button
          variant="default"
          leftSection={<Coins size={18} aria-hidden />}
          onClick={() => everybody.open('credits')}
        >
          Массовое начисление
        </Button>
      </SectionHeading>
      <SearchField label="Поиск игрока" placeholder="Поиск игрока..." value={typed} onChange={setTyped} />
      <DataTable
        label="Балансы игроков"
        rows={query.data}
        query={query}
        failed="Не удалось загрузить балансы"
        columns={COLUMNS}
        order={order}
        staysPut={`${sought} ${page}`}
        onOrder={({ by }) => setSorted(by as Sorted)}
        actions={(player) => (
          <RowActions
            of={player.name}
            actions={[
              { label: 'Добавить кредиты', icon: Plus, run: () => adding.open(player) },
              { label: 'Снять 1 000', icon: Minus, run: () => removePlayerCredits(player) },
              { label: 'Сбросить до 10 000', icon: RotateCcw, run: () => resetPlayerBalance(player) },
            ]}
          />
        )}
        empty={<EmptyState title="Игроки не найдены" />}
      />
      <AddCreditsDialog
        opened={adding.isOpen}
        onClose={adding.close}
        // His balance may change while the dialog is open.
        player={asListed(query.data ?? [], adding.subject)}
      />
    </PagedList>
  )
}
