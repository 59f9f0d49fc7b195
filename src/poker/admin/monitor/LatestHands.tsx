/*
 * Shows the latest hands in a scrolling card, with pot, table, time and phase. completed_at
 * decides the look of a row: with it, a check mark and a grey badge; without it, a live dot and
 * the colour of the phase.
 */
import { Badge, ScrollArea } from '@mantine/core'
import { CircleCheck, History } from 'lucide-react'
import { Card } from '@/ui/Card.tsx'
import { formatNumber, formatTime } from '@/ui/format.ts'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { phaseColour } from '../phases.ts'
import { useHands } from '../queries.ts'

/**
 * The list is cut here and not sorted, so the order is the one useHands delivers. Of 35 hands the
 * first 20 are drawn; a shorter list is shown whole.
 */
const SHOWN = 20

export function LatestHands() {
  const hands = useHands()
  // The scroll area is as tall as the smaller of its two limits: in a window 700 pixels high,
  // 60dvh is 420 pixels and wins over 34rem at the usual font size. A hand without a table name
  // reads 'Unknown', and the tournament line stays empty for a table without one.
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
            <RowList rows={list.slice(0, SHOWN)}>
              {(hand) => (
                <Row
                  key={hand.id}
                  leading={hand.completed_at ? <CircleCheck size={18} aria-label="Завершена" /> : <LiveDot />}
                  title={`#${hand.hand_number}`}
                  caption={
                    <>
                      <span>{`${hand.table?.name ?? 'Unknown'} • ${formatNumber(hand.pot)} pot • ${formatTime(hand.created_at)}`}</span>
                      {hand.table?.tournament?.name}
                    </>
                  }
                  figure={
                    <Badge variant="light" color={hand.completed_at ? 'gray' : phaseColour(hand.phase)}>
                      {hand.phase}
                    </Badge>
                  }
                />
              )}
            </RowList>
          </ScrollArea.Autosize>
        )}
      </QueryState>
    </Card>
  )
}
