import { OtherPerson } from '@/player/search/OtherPerson.tsx'
import { describeKnown } from '@/player/search/recognition.ts'
import { OUTCOME_TEXTS } from './register-form.ts'
import type { NamedEntry } from './registration-lists.ts'

/** What will become of somebody who was typed in, and whom he is taken for. */
export const describeOutcome = ({ outcome, player }: NamedEntry) =>
  [OUTCOME_TEXTS[outcome], player && describeKnown(player)].filter(Boolean).join(': ')

interface NamedOutcomeProps {
  line: NamedEntry
  /** The director says that it is somebody else of that name. */
  onOther: (line: NamedEntry) => void
}

export const NamedOutcome = ({ line, onOther }: NamedOutcomeProps) => (
  <>
    {describeOutcome(line)} {line.player && <OtherPerson onPress={() => onOther(line)} />}
  </>
)
