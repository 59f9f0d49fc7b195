import { Badge, Stack, Text } from '@mantine/core'
import { UserSearch } from 'lucide-react'
import { useSearchInAddress } from '@/core/site/filter-in-address.ts'
import { counted, formatNumber } from '@/ui/format.ts'
import { Pages } from '@/ui/Pages.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { usePage } from '@/ui/use-page.ts'
import { PAGE, usePokerPlayers } from '../players.ts'
import { winRateOf } from './leaks.ts'
import classes from './PlayerAnalyticsTab.module.css'
import { WinRate } from './WinRate.tsx'

const HANDS = ['рука', 'руки', 'рук'] as const

interface AnalyticsPlayersProps {
  chosen: string | null
  onChoose: (id: string) => void
}

/** Everybody; who has played most comes first. */
export function AnalyticsPlayers({ chosen, onChoose }: AnalyticsPlayersProps) {
  const { sought, typed, type } = useSearchInAddress()
  const [page, turnTo] = usePage(sought)
  const players = usePokerPlayers({ sought, order: 'hands_played', page })
  const found = players.data?.[0]?.found ?? 0
  return (
    <Stack gap="md" className={classes.players}>
      <SearchField label="Поиск игроков" placeholder="Поиск игроков..." value={typed} onChange={type} />
      <SectionHeading title={players.data ? `Игроки (${formatNumber(found)})` : 'Игроки'} />
      <QueryState
        query={players}
        waiting={<WaitingRows />}
        empty={<EmptyState icon={UserSearch} title="Игроки не найдены" />}
      >
        {(list) => (
          <div className={classes.list}>
            <RowList rows={list}>
              {(player) => {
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
                      <Badge variant="light" color={profit < 0 ? 'danger' : 'live'}>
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
