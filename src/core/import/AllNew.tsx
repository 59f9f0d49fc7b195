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
  onChoose: (choices: [line: Line, id: string][]) => void
}

/** A club that comes with its first list need not answer for each common name that others on the platform have it, too. */
export function AllNew<Line extends AskedLine>({ asked, onChoose }: AllNewProps<Line>) {
  const strangers = asked.filter(
    ({ found, repeats }) => !repeats && !found?.some(({ is_member }) => is_member),
  )
  if (strangers.length < 2) return null
  return (
    <Group gap="sm" justify="space-between">
      <Text c="dimmed">Так зовут только игроков других клубов: {strangers.length}</Text>
      <Button variant="default" onClick={() => onChoose(strangers.map((line) => [line, randomId()]))}>
        Это новые игроки
      </Button>
    </Group>
  )
}
