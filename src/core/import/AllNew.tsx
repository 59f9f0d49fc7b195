import { Button, Group, Text } from '@mantine/core'
import { randomId } from '../random-id.ts'
import type { Candidate } from '../who-is-meant.ts'

interface AskedLine {
  found?: readonly Candidate[]
  /** The same name stands before it: that may be the same person, or not. */
  repeats?: unknown
}

interface AllNewProps<Line extends AskedLine> {
  /** Lines of which only a person can tell whom they mean. */
  asked: readonly Line[]
  onChoose: (choices: [line: Line, id: string][]) => void
}

const ELSEWHERE = 'Так зовут только игроков других клубов'
const OTHER_CONTACTS = 'Так зовут игроков клуба с другими контактами'
const ALIKE = 'Похожие имена есть в клубе'
const OTHER_NAMES = 'Номера игроков с другими именами'

function kindOf({ found = [] }: AskedLine) {
  if (found.some(({ fits }) => fits)) return found.some(({ is_member }) => is_member) ? undefined : ELSEWHERE
  const [first] = found
  if (first?.found_by !== 'name' && first?.found_by !== 'alike') return OTHER_NAMES
  return found.some(({ found_by }) => found_by === 'alike') ? ALIKE : OTHER_CONTACTS
}

/** Where only one may be meant by each. */
const onlyOne = ({ found = [] }: AskedLine) => (found.length === 1 ? found[0] : undefined)

/**
 * Nobody has to answer for each common name that others have it, too, be it on the platform or in a large club, nor for each first
 * name that it is the regular's.
 */
export function AllNew<Line extends AskedLine>({ asked, onChoose }: AllNewProps<Line>) {
  const kinds = [ELSEWHERE, OTHER_CONTACTS, OTHER_NAMES, ALIKE].map(
    (about) => [about, asked.filter((line) => kindOf(line) === about)] as const,
  )
  return kinds.map(([about, lines]) => {
    const meant = lines.filter(({ repeats }) => !repeats)
    const known = about === ELSEWHERE || about === OTHER_NAMES ? [] : meant.filter(onlyOne)
    return (
      meant.length > 1 && (
        <Group key={about} gap="sm" justify="space-between" mb="xs">
          <Text c="dimmed">
            {about}: {meant.length}
          </Text>
          <Group gap="xs">
            {known.length > 0 && (
              <Button
                variant="default"
                onClick={() => onChoose(known.map((line) => [line, onlyOne(line)?.id ?? '']))}
              >
                Это они
              </Button>
            )}
            <Button variant="default" onClick={() => onChoose(meant.map((line) => [line, randomId()]))}>
              Это новые игроки
            </Button>
          </Group>
        </Group>
      )
    )
  })
}
