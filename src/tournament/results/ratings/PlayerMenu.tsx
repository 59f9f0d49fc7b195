import { Medal, Pencil, RotateCcw, Trash2 } from 'lucide-react'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import type { RatedPlayer } from './rated-players.ts'

interface PlayerMenuProps {
  player: RatedPlayer
  onAdjust: (player: RatedPlayer) => void
  /** Without it nobody here may give ranks. */
  onRank?: (player: RatedPlayer) => void
  onReset: (player: RatedPlayer) => void
  /** Without it nobody here may remove players. */
  onRemove?: (player: RatedPlayer) => void
}

/** What can be corrected about one player. */
export const PlayerMenu = ({ player, onAdjust, onRank, onReset, onRemove }: PlayerMenuProps) => (
  <RowActions
    of={player.name}
    actions={[
      { label: 'Корректировка рейтинга', icon: Pencil, run: () => onAdjust(player) },
      onRank !== undefined && { label: 'Назначение ранга', icon: Medal, run: () => onRank(player) },
      { label: 'Сбросить статистику', icon: RotateCcw, run: () => onReset(player) },
      onRemove !== undefined && { label: 'Удалить игрока', icon: Trash2, run: () => onRemove(player) },
    ]}
  />
)
