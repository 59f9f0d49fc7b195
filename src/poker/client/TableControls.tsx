/*
 * Chooses what stands in the place of the controls, and the first match wins: a purchase under
 * way, then the player's own controls, then those of an onlooker. Everything is read from the game
 * connection and the props; nothing is stored here except the seat rotation, which goes to the
 * poker preferences. The same props are handed down whole, so OwnActions gets what the table's
 * screen passed in.
 */
import { Button, Loader } from '@mantine/core'
import { Link } from 'react-router'
import { signInAddress } from '@/core/sign-in/next-page.ts'
import type { PlayerEntry, Snapshot, TableSettings } from '../protocol.ts'
import { usePokerPreferences } from '../table-kit/preferences.ts'
import type { PokerSounds } from '../table-kit/sounds.ts'
import { Message } from './notices/Message.tsx'
import { SitOutNotice } from './notices/SitOutNotice.tsx'
import classes from './OnlinePokerTableScreen.module.css'
import { OwnActions } from './OwnActions.tsx'
import { SeatRotationControl } from './seating/SeatRotationControl.tsx'
import type { GameServerTable } from './use-game-table.ts'

interface TableControlsProps {
  game: GameServerTable
  tableId: string
  playerId: string | null
  maxSeats: number
  isSpectator: boolean
  isTournament: boolean
  isInHand: boolean
  sounds: PokerSounds
  settings: Partial<TableSettings>
  /** What is being bought right now, in words. */
  buying: string | null
  /** Where chips are sold. */
  onTopUp?: () => void
  isToppedUp: boolean
}

/** What somebody can do at the table: as a player, or as one who looks on. */
export function TableControls(props: TableControlsProps) {
  const { game, buying, isSpectator } = props
  const { tableState: state, myPlayer: me, isRefused } = game
  // Comes before any other choice, so nobody can act or press anything else here while the words
  // of a purchase are set.
  if (buying)
    return (
      <Message text={buying}>
        <Loader size="sm" color="gray" mx="auto" />
      </Message>
    )
  // All four must hold to play. The first two also narrow the types, since Playing takes a
  // snapshot and a player that can't be null. Before the first snapshot even a seated player gets
  // the onlooker's side.
  return state && me && !isSpectator && !isRefused ? (
    <Playing {...props} state={state} me={me} />
  ) : (
    <LookingOn {...props} />
  )
}

function Playing(props: TableControlsProps & { state: Snapshot; me: PlayerEntry }) {
  // SitOutNotice is told of every status, but the buttons come up for 'active' alone; with another
  // status there is nothing to press but what the notice offers.
  const { status } = props.me
  return (
    <>
      <SitOutNotice status={status} isTournament={props.isTournament} onReturn={props.game.sitIn} />
      {status === 'active' && <OwnActions {...props} />}
    </>
  )
}

function LookingOn({ game, tableId, playerId, maxSeats, isSpectator }: TableControlsProps) {
  const { preferences, updatePreference } = usePokerPreferences()
  // A refused connection gives its closing reason and nothing else: if that is empty, game.error
  // isn't shown in its stead. Without a refusal only game.error counts.
  const refusal = game.isRefused ? game.closedBecause : game.error
  return (
    <div className={classes.onlooker}>
      {refusal && <p role="alert">{refusal}</p>}
      {isSpectator && playerId === null && (
        <Button component={Link} to={signInAddress(`/table/${tableId}`)}>
          Войти, чтобы играть
        </Button>
      )}
      {game.isElsewhere && (
        <Message text="Стол открыт в другом окне">
          <Button size="lg" onClick={game.connect}>
            Играть здесь
          </Button>
        </Message>
      )}
      {game.tableState && (
        <SeatRotationControl
          currentRotation={preferences.preferredSeatRotation}
          maxSeats={maxSeats}
          onChange={(rotation) => updatePreference('preferredSeatRotation', rotation)}
        />
      )}
    </div>
  )
}
