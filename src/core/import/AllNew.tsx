import { Button, Group, Text } from '@mantine/core'
import { randomId } from '../random-id.ts'
import type { Candidate } from '../who-is-meant.ts'

interface AskedLine {
  found?: readonly Candidate[]
  /** The same name stands before it: that may be the same person, or not. */
  repeats?: unknown
}

interface AllNewProps<Line extends AskedLine> {
  /** Lines whose name more than one player has. */
  asked: readonly Line[]
  /** Lines with the name of a member who has another contact. */
  likeMembers?: readonly Line[]
  onChoose: (choices: [line: Line, id: string][]) => void
}

/** Nobody has to answer for each common name that others have it, too, be it on the platform or in a large club. */
export function AllNew<Line extends AskedLine>({ asked, likeMembers = [], onChoose }: AllNewProps<Line>) {
  const strangers = asked.filter(({ found }) => !found?.some(({ is_member }) => is_member))
  const kinds = [
    ['Так зовут только игроков других клубов', strangers],
    ['Так зовут игроков клуба с другими контактами', likeMembers],
  ] as const
  return kinds.map(([about, lines]) => {
    const meant = lines.filter(({ repeats }) => !repeats)
    return (
      meant.length > 1 && (
        <Group key={about} gap="sm" justify="space-between">
          <Text c="dimmed">
            {about}: {meant.length}
          </Text>
          <Button variant="default" onClick={() => onChoose(meant.map((line) => [line, randomId()]))}>
            Это новые игроки
          </Button>
        </Group>
      )
    )
  })
}
