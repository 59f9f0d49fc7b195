/*
 * Lets the user pick one seat by its number, counted from 0, and set the x and y of that seat or
 * of its bet. The component keeps no state: a pick leaves through onSelect, and an edited
 * coordinate leaves through onMove as an object with that one axis, so the receiver has to merge
 * it into the point it holds. Without a point only the choice of seats is left.
 */
import { Badge, Text } from '@mantine/core'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { SeatPosition } from '../places.ts'
import { CoordinateField } from './CoordinateField.tsx'

interface SpotEditorProps {
  /** How many there are. */
  seats: number
  selected: number
  onSelect: (seat: number) => void
  isBet: boolean
  /** Missing where a smaller table has no such seat. */
  point: SeatPosition | undefined
  onMove: (change: Partial<SeatPosition>) => void
}

const SEAT = { labels: ['X (горизонталь)', 'Y (вертикаль)'], range: { min: 0, max: 100 } }
/**
 * A bet is measured from its avatar, so unlike a seat it may be negative. Both label lists must
 * stay in the order x, y, because they are read by the index of the axis.
 */
const BET = { labels: ['X смещение', 'Y смещение'], range: { min: -100, max: 100, reach: 30 } }

/** Where one seat stands, or its bet. */
export function SpotEditor({ seats, selected, onSelect, isBet, point, onMove }: SpotEditorProps) {
  const { labels, range } = isBet ? BET : SEAT
  return (
    <Card
      title={`Seat ${selected}${selected ? '' : ' (Hero)'}`}
      actions={<Badge>{isBet ? '$ Ставка' : 'Аватар'}</Badge>}
    >
      <Choices
        label="Место"
        options={Array.from({ length: seats }, (_, value) => ({ value, label: String(value) }))}
        value={selected}
        onChange={onSelect}
      />
      {point && isBet && (
        <Text size="sm" c="dimmed">
          Смещение ставки от аватара (в % от размера стола)
        </Text>
      )}
      {point &&
        (['x', 'y'] as const).map((axis, index) => (
          <CoordinateField
            key={axis}
            label={labels[index] ?? ''}
            value={point[axis]}
            {...range}
            onChange={(value) => onMove({ [axis]: value })}
          />
        ))}
    </Card>
  )
}
