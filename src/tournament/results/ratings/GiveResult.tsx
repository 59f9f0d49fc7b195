/*
 * Hands a stored result over to another player. The search offers people, each found one gets a
 * row with a button, and pressing it gives him the result and closes the dialog.
 */
import { Box, Button } from '@mantine/core'
import { useId } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { PeopleSearch } from '@/player/search/PeopleSearch.tsx'
import { describeFound, type FoundPlayer } from '@/player/search/queries.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import type { StoredResult } from '../queries.ts'
import { giveGameResult } from './corrections.ts'

export interface CorrectionProps {
  result: StoredResult
  /** All of the tournament. */
  results: readonly StoredResult[]
  /** Whose tournament it was. */
  clubId: string | null
  onClose: () => void
}

/** A namesake was entered, or two people were taken for one: the evening belongs to whoever is chosen here. */
export function GiveResult({ result, results, clubId, onClose }: CorrectionProps) {
  // The order matters: the dialog closes only after the result has been given, so a rejected call
  // leaves it open for another try. The returned name goes into the message of success.
  const [give] = useWrite(
    async (receiver: FoundPlayer) => {
      await giveGameResult(result, receiver.id)
      onClose()
      return receiver.name
    },
    {
      done: (name) => [
        `Результат теперь у игрока ${name}`,
        `Место, очки и нокауты игрока ${result.player?.name} перешли к нему`,
      ],
      failed: 'Не удалось передать результат',
      // Who has pressed the wrong name presses the right one.
      line: result.id,
    },
  )
  // Everybody with a result in this tournament is left out of the search, its present owner
  // included, so nobody can end up with two results of one evening.
  return (
    <Box px="lg" pb="lg">
      <PeopleSearch
        label="Кто играл"
        placeholder="Кто играл?"
        among={{ clubId: clubId ?? undefined, without: results.map(({ player_id }) => player_id) }}
      >
        {(found) => (
          <RowList rows={found}>
            {(one) => <Receiver key={one.id} player={one} onChoose={() => give(one)} />}
          </RowList>
        )}
      </PeopleSearch>
    </Box>
  )
}

interface ReceiverProps {
  player: FoundPlayer
  onChoose: () => void
}

function Receiver({ player, onChoose }: ReceiverProps) {
  // The buttons of all rows read the same; the id ties each one to the name beside it for screen
  // readers.
  const nameId = useId()
  return (
    <Row
      leading={<PlayerAvatar player={player} drawn />}
      titleId={nameId}
      title={player.name}
      caption={describeFound(player).filter(Boolean).join(' • ')}
      actions={
        <Button variant="default" aria-describedby={nameId} onClick={onChoose}>
          Передать
        </Button>
      }
    />
  )
}
