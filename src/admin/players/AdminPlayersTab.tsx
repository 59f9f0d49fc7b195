/*
 * Shows the players page by page with their contacts, rating, games and account, above them the
 * totals of the platform. The search, the order and the page number together decide what the
 * list's query reads; the totals are a second query that takes none of them, so searching leaves
 * them alone. From a row a player can be deleted or chosen for the dialog that returns him to his
 * owner. That dialog's subject is the chosen player, and its form loads separately.
 */
import { Badge, Group, Stack, Text } from '@mantine/core'
import { Trash2, UserRoundCheck, UserRoundX } from 'lucide-react'
import { Suspense, useCallback, useDeferredValue, useState } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { PagedList } from '@/ui/lists/PagedList.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { DataTable } from '@/ui/tables/DataTable.tsx'
import type { Column, Order } from '@/ui/tables/data-table.ts'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { formatDayOfYear, formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { contactsOf } from './contacts.ts'
import {
  PAGE,
  type PlayerWithAccount,
  usePlayerDeletion,
  usePlayersAndAccounts,
  usePlayerTotals,
} from './queries.ts'

/**
 * Loaded apart from this tab, so it has to be drawn inside the `Suspense` of the dialog, which
 * shows a waiting state meanwhile.
 */
const ReturnPlayer = lazyPart(() => import('./ReturnPlayer.tsx'))

/**
 * A missing role is read as having no account. An administrator gets two badges, one for the
 * profile and one for the role. Phones do without the icons, and the badge for a missing profile
 * is worded in full there.
 */
function Account({ role }: Pick<PlayerWithAccount, 'role'>) {
  const isPhone = useScreen('phone')
  return (
    <Group gap="xs">
      {role ? (
        <Badge variant="default" leftSection={!isPhone && <UserRoundCheck size={12} aria-hidden />}>
          Профиль
        </Badge>
      ) : (
        <Badge color="gray" leftSection={!isPhone && <UserRoundX size={12} aria-hidden />}>
          {isPhone ? 'Нет профиля' : 'Нет'}
        </Badge>
      )}
      {role === 'admin' && <Badge color="danger">Админ</Badge>}
    </Group>
  )
}

/**
 * Kept outside the component so that the table gets the same array at each render. Ids serve as
 * names for the order too: the tab starts with `created_at`, which has to match a column here.
 */
const COLUMNS: Column<PlayerWithAccount>[] = [
  {
    id: 'name',
    heading: 'Игрок',
    cell: (player) => (
      <>
        {player.name}
        <br />
        <Text span c="dimmed" size="sm" fw={400}>
          <FactLine facts={contactsOf(player)} />
        </Text>
      </>
    ),
  },
  {
    id: 'elo_rating',
    heading: 'ELO',
    // `value` gives the bare number and `cell` the text made from it, so formatting does not get
    // into the value.
    value: ({ elo_rating }) => elo_rating,
    cell: ({ elo_rating }) => formatNumber(elo_rating),
    isFigure: true,
    isMain: true,
  },
  { id: 'games_played', heading: 'Игр', value: ({ games_played }) => games_played, isFigure: true },
  {
    id: 'wins',
    heading: 'Побед',
    value: ({ wins }) => wins,
    // Wins with their share of the games: 7 out of 20 reads «7 (35%)». Without games the share is
    // left out, which also avoids dividing by zero; missing wins count as 0 in the share.
    cell: ({ wins, games_played }) =>
      `${formatNumber(wins)}${games_played ? ` (${Math.round(((wins ?? 0) / games_played) * 100)}%)` : ''}`,
    isFigure: true,
  },
  {
    id: 'account',
    heading: 'Профиль',
    saysItself: true,
    cell: ({ role }) => <Account role={role} />,
  },
  {
    id: 'created_at',
    heading: 'Дата',
    saysItself: true,
    value: ({ created_at }) => created_at,
    cell: ({ created_at }) => formatDayOfYear(created_at),
    isFigure: true,
  },
]

const showAvatar = (player: PlayerWithAccount) => <PlayerAvatar player={player} />
const addressOf = ({ id }: PlayerWithAccount) => `/player/${id}`

/** Everybody on the platform, with the account that he signs in with. */
export default function AdminPlayersTab() {
  const [typed, setTyped] = useState('')
  // The field shows each keystroke at once, while the query, the page and the table follow this
  // value, which React may let lag behind so that typing stays smooth.
  const sought = useDeferredValue(typed)
  // Newest players first until another column is chosen.
  const [order, setOrder] = useState<Order>({ by: 'created_at', isDescending: true })
  // Has to come before the query, which needs the page along with the search and the order.
  const [page, turnTo] = usePage(sought, order)
  const query = usePlayersAndAccounts(sought, order, page)
  const totals = usePlayerTotals()
  // The second entry of the result is not needed here. `isRemoving` is asked about one player at a
  // time, so each row learns of its own deletion.
  const [remove, , isRemoving] = usePlayerDeletion()
  const returning = useDialog<PlayerWithAccount>('return')
  // Taken out so that the callback below can depend on this function alone and not on the whole
  // dialog object.
  const { open } = returning
  // Stays the same function until one of its three dependencies changes, which spares the table a
  // new `actions` at every render. Whatever else it comes to use has to join that list, or rows
  // would act on old values.
  const actions = useCallback(
    (player: PlayerWithAccount) => (
      <RowActions
        of={player.name}
        actions={[
          { label: 'Вернуть владельцу', icon: UserRoundCheck, run: () => open(player) },
          { label: 'Удалить игрока', icon: Trash2, run: () => remove(player), isBusy: isRemoving(player) },
        ]}
      />
    ),
    [remove, isRemoving, open],
  )
  // The number of all matches travels with the rows and is read from the first one. No rows, or
  // none read yet, both give 0, so the heading adds the number only once there is data.
  const found = query.data?.[0]?.found ?? 0
  // These defaults stand in for undefined but let null through, which is why the subtraction below
  // guards against null again. With 120 players and 45 accounts it shows 75 without a profile.
  const { players = 0, accounts = 0, average_rating, games, wins } = totals.data ?? {}
  // Refreshing reads both queries again, though the button looks busy only for the list. A search
  // of blanks alone counts as no search when the words for an empty table are chosen. The dialog's
  // form is drawn only while there is a subject, so `ReturnPlayer` can rely on having a player.
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="Управление игроками"
        caption="Список всех зарегистрированных игроков и их статистика"
      >
        <RefreshButton
          isBusy={query.isRefetching}
          onClick={() => Promise.all([query.refetch(), totals.refetch()])}
        />
      </SectionHeading>
      {totals.data && (
        <Figures
          items={[
            ['Всего игроков', formatNumber(players)],
            ['С профилями', formatNumber(accounts)],
            ['Без профилей', formatNumber((players ?? 0) - (accounts ?? 0))],
            ['Средний ELO', formatNumber(average_rating)],
            ['Всего игр', formatNumber(games)],
            ['Всего побед', formatNumber(wins)],
          ]}
        />
      )}
      <SearchField
        label="Поиск игроков"
        placeholder="Поиск по имени, email, телефону или Telegram..."
        value={typed}
        onChange={setTyped}
      />
      <PagedList found={found} size={PAGE} page={page} onPage={turnTo}>
        <SectionHeading title={query.data ? `Список игроков (${formatNumber(found)})` : 'Список игроков'} />
        <DataTable
          label="Игроки платформы"
          rows={query.data}
          query={query}
          failed="Не удалось загрузить список игроков"
          columns={COLUMNS}
          leading={showAvatar}
          order={order}
          onOrder={setOrder}
          linkTo={addressOf}
          actions={actions}
          staysPut={`${sought} ${page}`}
          empty={
            <EmptyState title={sought.trim() ? 'Игроки не найдены' : 'Нет зарегистрированных игроков'} />
          }
        />
      </PagedList>
      <Modal
        opened={returning.isOpen}
        onClose={returning.close}
        title={`Вернуть владельцу: ${returning.subject?.name}`}
      >
        <Suspense fallback={<WaitingState />}>
          {returning.subject && <ReturnPlayer player={returning.subject} onDone={returning.close} />}
        </Suspense>
      </Modal>
    </Stack>
  )
}
