/*
 * Lists hands with a sign for their state, the pot, the time they began and the phase. The rows
 * are shown in the order `useHands` gives them, and QueryState covers waiting and an empty
 * history.
 */
import { ScrollArea } from '@mantine/core'
import { Ban, CircleCheck, History } from 'lucide-react'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { formatNumber, formatTime } from '@/ui/text/format.ts'
import { HandPhase } from '../../HandPhase.tsx'
import { type ConsoleHandRow, GONE_TABLE, useHands } from '../../queries.ts'

/**
 * The end is tested first: a hand without `completed_at` gets the live dot whatever `is_void`
 * says, and the flag then tells a cancelled hand from one played to its end.
 */
function Sign({ completed_at, is_void }: ConsoleHandRow) {
  if (!completed_at) return <LiveDot />
  const Icon = is_void ? Ban : CircleCheck
  return <Icon size={18} aria-hidden />
}

export function LatestHands() {
  const hands = useHands()
  // A hand can outlive its table. GONE_TABLE then takes the place of the name, and the second `?.`
  // is needed because a table that is still there may belong to no tournament.
  return (
    <Card title="Последние раздачи (Live)">
      <QueryState
        query={hands}
        waiting={<WaitingRows />}
        empty={
          <EmptyState
            icon={History}
            title="Раздач ещё не было"
            text="Первая появится, когда начнётся игра."
          />
        }
      >
        {(list) => (
          <ScrollArea.Autosize mah="min(34rem, 60dvh)" mx="-md">
            <RowList rows={list}>
              {(hand) => (
                <Row
                  key={hand.id}
                  leading={<Sign {...hand} />}
                  title={`#${hand.hand_number}`}
                  caption={
                    <FactLine
                      facts={[
                        hand.table?.name ?? GONE_TABLE,
                        `${formatNumber(hand.pot)} pot`,
                        formatTime(hand.created_at),
                        hand.table?.tournament?.name,
                      ]}
                    />
                  }
                  figure={<HandPhase hand={hand} />}
                />
              )}
            </RowList>
          </ScrollArea.Autosize>
        )}
      </QueryState>
    </Card>
  )
}
