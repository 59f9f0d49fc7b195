/*
 * Lists poker players page by page, so that one can be chosen for a closer look. The sought text
 * comes from the address and goes both to the paging and to the query, whose answer gives the rows
 * and the number of all found. The choice isn't kept here: `chosen` comes in to mark a row, and a
 * click hands the player's id to `onChoose`.
 */
import { Badge, Stack, Text } from '@mantine/core'
import { UserSearch } from 'lucide-react'
import { useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Pages } from '@/ui/lists/Pages.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { usePage } from '@/ui/lists/use-page.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { HANDS } from '../../hands/words.ts'
import { usePokerPlayers } from '../players.ts'
import { PAGE } from '../queries.ts'
import { winRateOf } from './leaks.ts'
import classes from './PlayerAnalyticsTab.module.css'
import { WinRate } from './WinRate.tsx'

interface AnalyticsPlayersProps {
  /**
   * Null while nobody is chosen. An id that isn't on the page shown marks no row.
   */
  chosen: string | null
  onChoose: (id: string) => void
}

/** Everybody; who has played most comes first. */
export function AnalyticsPlayers({ chosen, onChoose }: AnalyticsPlayersProps) {
  // `typed` is what stands in the field, `sought` is what the query asks for; keep them apart when
  // changing either.
  const { sought, typed, type } = useSearchInAddress()
  const [page, turnTo] = usePage(sought)
  const players = usePokerPlayers({ sought, order: 'hands_played', page })
  // The count is read from the first row, so without rows it is 0. That is also so while the first
  // answer is awaited, which is why the heading names no number until there is data. The number of
  // pages is rounded up: if `PAGE` were 20, 41 found would make 3 pages.
  const found = players.data?.[0]?.found ?? 0
  return (
    <Stack gap="md" className={classes.players}>
      <SearchField label="Поиск игроков" placeholder="Поиск игроков..." value={typed} onChange={type} />
      <SectionHeading title={players.data ? `Игроки (${formatNumber(found)})` : 'Игроки'}>
        <RefreshButton onClick={() => players.refetch()} />
      </SectionHeading>
      <QueryState
        query={players}
        waiting={<WaitingRows />}
        empty={<EmptyState icon={UserSearch} title="Игроки не найдены" />}
      >
        {(list) => (
          <div className={classes.list}>
            <RowList rows={list}>
              {(player) => {
                // A profit of 0 counts as a gain and shows as `+0`. A loss gets no sign from the
                // badge, since the negative number brings its own.
                const { profit, bbPer100 } = winRateOf(player)
                return (
                  <Row
                    key={player.id}
                    title={player.name}
                    caption={
                      <>
                        <Text span inherit>
                          {counted(player.hands_played, HANDS)}
                        </Text>
                        <WinRate bbPer100={bbPer100} hasUnit />
                      </>
                    }
                    figure={
                      <Badge color={profit < 0 ? 'danger' : 'live'}>
                        {profit < 0 ? '' : '+'}
                        {formatNumber(profit)}
                      </Badge>
                    }
                    isSelected={player.id === chosen}
                    onClick={() => onChoose(player.id)}
                  />
                )
              }}
            </RowList>
          </div>
        )}
      </QueryState>
      <Pages total={Math.ceil(found / PAGE)} page={page} onPage={turnTo} />
    </Stack>
  )
}
