import { describeApart, describeKnown } from '@/player/search/recognition.ts'
import { WhoIsIt } from '@/player/search/WhoIsIt.tsx'
import { plainText } from '@/ui/lists/search.ts'
import { OUTCOME_TEXTS } from './register-form.ts'
import type { NamedEntry } from './registration-lists.ts'

/** What will become of somebody who was typed in, and whom he is taken for. */
export function describeOutcome({ outcome, player, player_id, name }: NamedEntry) {
  if (!player) return OUTCOME_TEXTS[outcome]
  // No note: the outcome itself says that he has an entry.
  const about = player_id ? describeApart({ ...player, note: undefined }) : describeKnown(player)
  // A number may be that of somebody else.
  const isCalledOtherwise = plainText(player.name) !== plainText(name)
  const who = [isCalledOtherwise && player.name, about].filter(Boolean).join(' · ')
  return [OUTCOME_TEXTS[outcome], who].filter(Boolean).join(': ')
}

interface NamedOutcomeProps {
  line: NamedEntry
  isInRow?: boolean
  /** The director says who it is. */
  onChoose: (choices: [line: NamedEntry, id: string][]) => void
}

export const NamedOutcome = ({ line, isInRow, onChoose }: NamedOutcomeProps) => (
  <>
    <span>{describeOutcome(line)}</span>{' '}
    {line.found.length > 0 && (
      <WhoIsIt
        name={line.name}
        found={line.found}
        known={line.player}
        isInRow={isInRow}
        onChoose={(id) => onChoose([[line, id]])}
      />
    )}
  </>
)
