import { Modal } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { UserSearch } from 'lucide-react'
import { useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { counted, formatNumber, GAMES } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { useScreen } from '@/ui/use-screen.ts'
import classes from './HeadToHead.module.css'
import { HeadToHead, type Rival } from './HeadToHead.tsx'
import { useOpponents } from './queries.ts'

interface HeadToHeadDialogProps {
  player: Rival
  open: boolean
  onClose: () => void
}

/** Compares a player with somebody whom the visitor picks. */
export const HeadToHeadDialog = ({ player, open, onClose }: HeadToHeadDialogProps) => (
  <Modal opened={open} onClose={onClose} title="Head-to-Head" size="lg" fullScreen={useScreen('phone')}>
    <Comparison player={player} />
  </Modal>
)

const TYPING_MS = 250

/** It starts anew each time that the dialog opens. */
function Comparison({ player }: { player: Rival }) {
  const [opponent, setOpponent] = useState<Rival>()
  const [typed, setTyped] = useState('')
  const [sought] = useDebouncedValue(typed, TYPING_MS)
  const opponents = useOpponents(player.id, sought, !opponent)
  if (opponent) {
    const chooseAnother = () => {
      setOpponent(undefined)
      setTyped('')
    }
    return <HeadToHead player={player} opponent={opponent} onChooseAnother={chooseAnother} />
  }
  return (
    <div className={classes.dialog}>
      <p>Выберите соперника для сравнения с {player.name}</p>
      <SearchField
        label="Поиск игрока"
        placeholder="Поиск игрока..."
        value={typed}
        onChange={setTyped}
        isFirst
      />
      <QueryState
        query={opponents}
        waiting={<WaitingRows />}
        empty={<EmptyState icon={UserSearch} title="Игроки не найдены" />}
      >
        {(rows) => (
          <RowList rows={rows}>
            {(one) => (
              <Row
                key={one.id}
                leading={<PlayerAvatar player={one} letter />}
                title={one.name}
                caption={`${formatNumber(one.elo_rating)} ELO • ${counted(one.games_played ?? 0, GAMES)}`}
                onClick={() => setOpponent(one)}
              />
            )}
          </RowList>
        )}
      </QueryState>
    </div>
  )
}
