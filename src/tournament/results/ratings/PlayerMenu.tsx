import { Menu } from '@mantine/core'
import { Medal, Pencil, RotateCcw, Trash2 } from 'lucide-react'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import type { RatedPlayer } from './rated-players.ts'

interface PlayerMenuProps {
  player: RatedPlayer
  onAdjust: (player: RatedPlayer) => void
  /** Without it nobody here may give ranks. */
  onRank?: (player: RatedPlayer) => void
  onReset: (player: RatedPlayer) => void
  onRemove: (player: RatedPlayer) => void
}

/** What can be corrected about one player. */
export const PlayerMenu = ({ player, onAdjust, onRank, onReset, onRemove }: PlayerMenuProps) => (
  <RowMenu name={player.name}>
    <Menu.Item leftSection={<Pencil size={18} />} onClick={() => onAdjust(player)}>
      Корректировка рейтинга
    </Menu.Item>
    {onRank && (
      <Menu.Item leftSection={<Medal size={18} />} onClick={() => onRank(player)}>
        Назначение ранга
      </Menu.Item>
    )}
    <Menu.Item leftSection={<RotateCcw size={18} />} onClick={() => onReset(player)}>
      Сбросить статистику
    </Menu.Item>
    <Menu.Item color="danger" leftSection={<Trash2 size={18} />} onClick={() => onRemove(player)}>
      Удалить игрока
    </Menu.Item>
  </RowMenu>
)
