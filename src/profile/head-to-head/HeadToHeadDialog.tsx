/*
 * Holds the comparison in a modal with two steps: a search for an opponent, then the comparison
 * itself. Which step is shown follows from `opponent` alone, so there is no separate state to keep
 * in line with it. Picking a person calls `onChoose` with him, and asking for another calls it
 * with nothing, which should bring the search back once the parent has dropped the opponent.
 */
import { UserSearch } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { PeopleSearch } from '@/player/search/PeopleSearch.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { counted, formatNumber, GAMES } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import classes from './HeadToHead.module.css'
import { HeadToHead, type Rival } from './HeadToHead.tsx'

interface HeadToHeadDialogProps {
  player: Rival
  /**
   * May be missing while the dialog is open; the search is shown then.
   */
  opponent?: Rival
  open: boolean
  onClose: () => void
  /** Without a rival: another one is to be chosen. */
  onChoose: (rival?: Rival) => void
}

/** Compares a player with somebody whom the visitor picks. */
export const HeadToHeadDialog = ({ open, onClose, ...rivals }: HeadToHeadDialogProps) => (
  <Modal opened={open} onClose={onClose} title="Head-to-Head" size="lg" fullScreen={useScreen('phone')}>
    <Comparison {...rivals} />
  </Modal>
)

/**
 * Gets everything but `open` and `onClose`, which the modal keeps for itself. The search is
 * limited by `metBy` to the player's id and asks for 10 people at most.
 */
function Comparison({
  player,
  opponent,
  onChoose,
}: Pick<HeadToHeadDialogProps, 'player' | 'opponent' | 'onChoose'>) {
  // The arrow drops whatever the button passes on. `HeadToHead` gives `onChooseAnother` straight
  // to `onClick`, so without the arrow the click event would arrive in `onChoose` as if it were a
  // rival.
  if (opponent) return <HeadToHead player={player} opponent={opponent} onChooseAnother={() => onChoose()} />
  return (
    <div className={classes.dialog}>
      <p>Выберите соперника для сравнения с {player.name}</p>
      <PeopleSearch
        label="Поиск игрока"
        placeholder="Поиск игрока..."
        among={{ metBy: player.id, most: 10 }}
        notFound={<EmptyState icon={UserSearch} title="Игроки не найдены" />}
      >
        {(found) => (
          <RowList rows={found}>
            {(one) => (
              <Row
                key={one.id}
                leading={<PlayerAvatar player={one} />}
                title={one.name}
                caption={`${formatNumber(one.elo_rating)} ELO • ${counted(one.games_played, GAMES)}`}
                onClick={() => onChoose(one)}
              />
            )}
          </RowList>
        )}
      </PeopleSearch>
    </div>
  )
}
