/*
 * Draws texts as a list whose lines share one icon and colour.
 */
import { List } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'

interface PointListProps {
  icon: LucideIcon
  colour: string
  /**
   * Each text is also its React key, so no two may be equal.
   */
  points: readonly string[]
}

/** Short advice, one point a line. */
export const PointList = ({ icon: Icon, colour, points }: PointListProps) => (
  <List icon={<Icon size={18} color={colour} style={{ marginTop: 4 }} aria-hidden />} spacing="sm">
    {points.map((point) => (
      <List.Item key={point}>{point}</List.Item>
    ))}
  </List>
)
