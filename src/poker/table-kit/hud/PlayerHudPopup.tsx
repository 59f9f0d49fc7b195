import { Center, Loader, Popover } from '@mantine/core'
import type { ReactNode } from 'react'
import { useLayer } from '@/ui/dialogs/use-layer.ts'
import { PlayerHud } from './PlayerHud.tsx'
import { usePlayerStats } from './queries.ts'

interface PlayerHudPopupProps {
  playerId: string
  /** On which side of what it belongs to. */
  position: 'left' | 'right' | 'top' | 'bottom'
  /** The pointer has come to it, or has left it. */
  onPoint: (isInside: boolean) => void
  onClose: () => void
  /** What it belongs to: one element that takes a `ref`. */
  children: ReactNode
}

/** How a player at the table plays, beside his seat. */
export function PlayerHudPopup(props: PlayerHudPopupProps) {
  const { playerId, position, onPoint, onClose, children } = props
  const { data: stats, isFetching } = usePlayerStats(playerId)
  useLayer(true, onClose)
  return (
    <Popover
      opened
      onDismiss={onClose}
      clickOutsideEvents={['pointerdown']}
      position={position}
      offset={8}
      width={260}
      shadow="md"
      transitionProps={{ transition: 'pop', duration: 150 }}
    >
      <Popover.Target>{children}</Popover.Target>
      <Popover.Dropdown
        p="sm"
        onClick={(event) => event.stopPropagation()}
        onPointerOver={() => onPoint(true)}
        onPointerLeave={() => onPoint(false)}
      >
        {stats ? (
          <PlayerHud stats={stats} />
        ) : (
          <Center mih={80}>{isFetching ? <Loader size="sm" aria-label="Загрузка" /> : 'Нет данных'}</Center>
        )}
      </Popover.Dropdown>
    </Popover>
  )
}
