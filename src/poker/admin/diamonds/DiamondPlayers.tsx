/*
 * Lists the wallets page by page and opens the dialog that adds to or takes from one of them. Each
 * row button stores the player and the operation as the dialog's subject. On rendering, the player
 * in that subject is exchanged for his current row, so a balance that changes while the dialog is
 * open shows there as well. The search comes from the address and decides, with the page, which
 * players are loaded.
 */
import { Text } from '@mantine/core'
import { Minus, Plus, UserSearch } from 'lucide-react'
import { ownEmail } from '@/core/made-up-email.ts'
import { useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { asListed, useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column } from '@/ui/tables/data-table.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { type PokerPlayer, telegramOf, usePokerPlayers } from '../players.ts'
import { PAGE } from '../queries.ts'
import { type Adjustment, AdjustmentDialog } from './AdjustmentDialog.tsx'

const COLUMNS: Column<PokerPlayer>[] = [
  {
    id: 'name',
    heading: 'Игрок',
    // The line below the name is the player's Telegram, or his e-mail by way of `ownEmail` when
    // there is none.
    cell: (player) => (
      <>
        {player.name}
        <Text size="sm" fw={400} c="dimmed">
          {telegramOf(player) || ownEmail(player.email)}
        </Text>
      </>
    ),
  },
  {
    id: 'diamonds',
    heading: 'Баланс',
    cell: ({ diamonds }) => `${formatNumber(diamonds)} 💎`,
    isFigure: true,
    isMain: true,
  },
  {
    id: 'purchased',
    heading: 'Куплено',
    // Bought, spent and won are separate totals from the player's row; nothing here adds them up
    // to the balance.
    cell: ({ purchased }) => formatNumber(purchased),
    isFigure: true,
  },
  {
    id: 'spent',
    heading: 'Потрачено',
    cell: ({ spent }) => formatNumber(spent),
    isFigure: true,
  },
  {
    id: 'won',
    heading: 'Выиграно',
    cell: ({ diamonds_won }) => formatNumber(diamonds_won),
    isFigure: true,
  },
]

/** Everybody's wallet, with a button to add to it and one to take from it. */
export function DiamondPlayers() {
  const search = useSearchInAddress()
  const [page, turnTo] = usePage(search.sought)
  // The search and the page form the request. No order is passed, unlike in the list of credits,
  // so this list takes the default.
  const players = usePokerPlayers({ sought: search.sought, page }, 'online:wallets')
  // The subject is a player together with an operation, because two buttons of the same row share
  // this one dialog.
  const dialog = useDialog<Adjustment>('diamonds')
  // The dialog takes the player's listed row first and falls back to the one stored at the press.
  // Without the fallback, a player who leaves the loaded page, through a new search for instance,
  // would leave the open dialog without a player.
  return (
    <PagedList found={players.data?.[0]?.found} size={PAGE} page={page} onPage={turnTo}>
      <SearchField
        label="Поиск игрока"
        placeholder="Поиск игрока..."
        value={search.typed}
        onChange={search.type}
      />
      <DataTable
        label="Алмазы игроков"
        rows={players.data}
        query={players}
        columns={COLUMNS}
        leading={(player) => <PlayerAvatar player={player} />}
        actions={(player) => (
          <RowActions
            of={player.name}
            actions={[
              {
                label: 'Начислить алмазы',
                icon: Plus,
                run: () => dialog.open({ player, operation: 'admin_add' }),
              },
              {
                label: 'Списать алмазы',
                icon: Minus,
                // Disabled when the balance is 0 or missing, as there is nothing to take. For 0
                // diamonds only adding is left.
                run: () => dialog.open({ player, operation: 'admin_remove' }),
                isDisabled: !player.diamonds,
              },
            ]}
          />
        )}
        staysPut={`${search.sought} ${page}`}
        empty={<EmptyState icon={UserSearch} title="Игроки не найдены" />}
      />
      <AdjustmentDialog
        adjustment={
          dialog.subject && {
            ...dialog.subject,
            player: asListed(players.data ?? [], dialog.subject.player) ?? dialog.subject.player,
          }
        }
        opened={dialog.isOpen}
        onClose={dialog.close}
      />
    </PagedList>
  )
}
