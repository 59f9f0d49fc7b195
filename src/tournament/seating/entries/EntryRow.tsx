import { Crown, TriangleAlert } from 'lucide-react'
import { memo, useId, useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowTick } from '@/ui/lists/RowTick.tsx'
import type { Selection } from '@/ui/lists/selection.ts'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { getPlace } from '../ending/places.ts'
import type { Entry } from '../queries.ts'
import { EntryDetails, type StackMarks } from './EntryDetails.tsx'
import classes from './EntryRow.module.css'
import { isInPlay } from './entries.ts'
import { type ActOnEntry, RowButtons } from './RowButtons.tsx'
import { RowStack, type SetChips } from './RowStack.tsx'
import type { RowAction } from './row-actions.ts'

interface EntryRowProps {
  entry: Entry
  /** Which one he is in the list, where that is told. */
  number?: string
  playersPerTable: number | undefined
  paidPlaces: number
  /** Each has its place in the row; what finds none on a phone waits behind it. */
  rowActions: RowAction[]
  stacks?: StackMarks
  boughtLabel?: string
  isShort?: boolean
  /** What tells him from somebody else of his name. */
  apart?: string
  /** He has just left this list. */
  hasLeft: boolean
  isTicked?: boolean
  onTick?: Selection[1]
  act: ActOnEntry
  /** Missing where nothing is counted any more. */
  setChips?: SetChips
  onOpen: (id: string) => void
}

/** One player as a list shows him. Pressing the row opens everything that can be done with him. */
export const EntryRow = memo(function EntryRow(props: EntryRowProps) {
  const { entry, number, playersPerTable, paidPlaces, rowActions, stacks, isShort, apart, hasLeft } = props
  const { boughtLabel, isTicked, onTick, act, setChips, onOpen } = props
  const isPhone = useScreen('phone')
  // Whoever turns his device while he types goes on in the same field.
  const [isTyping, setIsTyping] = useState(false)
  const isOut = entry.status === 'eliminated'
  const place = getPlace(entry)
  const nameId = useId()
  return (
    <Row
      titleId={nameId}
      hasLeft={hasLeft}
      onClick={() => onOpen(entry.id)}
      leading={
        <>
          {onTick && <RowTick id={entry.id} isTicked={isTicked} onTick={onTick} />}
          {isOut && <PlaceBadge place={place} />}
          {number !== undefined && !isPhone && <span className={classes.number}>{number}</span>}
          <PlayerAvatar player={entry.player} size={isPhone ? 32 : undefined} drawn />
        </>
      }
      title={
        <>
          {entry.player?.name ?? 'Без имени'}
          {stacks?.leaderId === entry.id && (
            <Crown className={classes.mark} size={16} aria-label="Чиплидер" />
          )}
          {stacks?.shortestId === entry.id && (
            <TriangleAlert className={classes.mark} size={16} aria-label="Самый короткий стек" />
          )}
        </>
      }
      caption={
        <>
          {isPhone && number && <span>{number}</span>}
          {apart && <span className={classes.apart}>{apart}</span>}
          <EntryDetails
            entry={entry}
            playersPerTable={playersPerTable}
            stacks={stacks}
            boughtLabel={boughtLabel}
            isShort={isPhone || (isShort && isInPlay(entry))}
            hidesStack={!isPhone}
          />
        </>
      }
      figure={
        isOut
          ? place && place <= paidPlaces && <span className={classes.prize}>ПРИЗ</span>
          : (!isPhone || isTyping) && (
              <RowStack
                entry={entry}
                stacks={stacks}
                nameId={nameId}
                setChips={isInPlay(entry) ? setChips : undefined}
                onTyping={setIsTyping}
              />
            )
      }
      actions={
        rowActions.length > 0 && (
          <RowButtons entry={entry} rowActions={rowActions} nameId={nameId} act={act} />
        )
      }
    />
  )
})
