import { OtherPerson } from '@/player/search/OtherPerson.tsx'
import { describeKnown } from '@/player/search/recognition.ts'
import { OUTCOME_TEXTS } from './register-form.ts'
import type { NamedEntry } from './registration-lists.ts'

interface NamedOutcomeProps {
  line: NamedEntry
  /** The director says that it is somebody else of that name; left out, it is too late for that. */
  onOther?: (line: NamedEntry) => void
}

/** What will become of somebody who was typed in: whom he is taken for, and the way out when he isn't. */
export const NamedOutcome = ({ line, onOther }: NamedOutcomeProps) => (
  <>
    {[OUTCOME_TEXTS[line.outcome], line.player && describeKnown(line.player)].filter(Boolean).join(': ')}{' '}
    {line.player && onOther && <OtherPerson onPress={() => onOther(line)} />}
  </>
)
