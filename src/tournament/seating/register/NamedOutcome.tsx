import { Button } from '@mantine/core'
import { nameKey } from '@/core/same-name.ts'
import { describeApart, describeKnown, whyAsked } from '@/player/search/recognition.ts'
import { WhoIsIt } from '@/player/search/WhoIsIt.tsx'
import { OUTCOME_TEXTS } from './register-form.ts'
import type { NamedEntry } from './registration-lists.ts'

function describeWho({ player, player_id, name, phone, telegram, email, outcome }: NamedEntry) {
  if (!player) return outcome === 'new player' ? [phone, telegram, email].filter(Boolean) : []
  // The line begins with the name that was typed, and the outcome itself says that he has an entry.
  const isTyped = nameKey(player.club_name ?? '') === nameKey(name)
  const told = { ...player, club_name: isTyped ? null : player.club_name, note: undefined }
  const about = player_id ? describeApart(told) : describeKnown(told)
  // A number may be that of somebody else.
  return [nameKey(player.name) !== nameKey(name) && player.name, about]
}

/** A line that enters nobody unless the director says so. */
export const isAside = ({ aside, outcome }: NamedEntry) => aside !== undefined && outcome === aside

/** What will become of somebody who was typed in, whom he is taken for, and what of the line is left out. */
export function describeOutcome(line: NamedEntry) {
  const { outcome, found, remark } = line
  const text = outcome === 'asked' ? whyAsked(found) : OUTCOME_TEXTS[outcome]
  const [who, ...facts] = isAside(line) ? [remark] : describeWho(line)
  const told = [who ? `${text}: ${who}` : text, ...facts].filter(Boolean).join(' · ')
  return remark && !isAside(line) ? `${told} · без «${remark}»` : told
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
    {isAside(line) ? (
      <Button variant="default" size="compact-sm" onClick={() => onChoose([[line, '']])}>
        Записать
      </Button>
    ) : (
      line.found.length > 0 && (
        <WhoIsIt
          name={line.name}
          found={line.found}
          known={line.player}
          isInRow={isInRow}
          onChoose={(id) => onChoose([[line, id]])}
        />
      )
    )}
  </>
)
