import { Button, Menu, Text } from '@mantine/core'
import type { ImportRow } from '@/core/import/import-rows.ts'
import { randomId } from '@/core/random-id.ts'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { describeApart, type KnownPlayer } from './recognition.ts'

interface WhoIsItProps {
  /** As it was typed. */
  name: string
  found: readonly KnownPlayer[]
  /** Whom he is taken for; null for somebody new, undefined while that has to be said. */
  known: KnownPlayer | null | undefined
  /** Among many rows only those speak up that wait for an answer. */
  isInRow?: boolean
  /** Given a new id for somebody whom nobody knows yet. */
  onChoose: (id: string) => void
}

/** Stands wherever somebody was typed in whose name others have, too: says who it is. */
export function WhoIsIt({ name, found, known, isInRow, onChoose }: WhoIsItProps) {
  const isAsked = known === undefined
  const label = known ? 'Это другой человек' : 'Кто это?'
  const others = found.filter((player) => player !== known)
  const chooseNew = () => onChoose(randomId())
  // Then it can only be somebody new, and there is nothing to choose from.
  if (known && !others.length && !isInRow)
    return (
      <Button variant="default" mih="2.75rem" onClick={chooseNew}>
        {label}
      </Button>
    )
  return (
    <RowMenu name={name} label={isAsked || !isInRow ? label : undefined} isDue={isAsked}>
      {others.map((player) => (
        <Menu.Item key={player.id} onClick={() => onChoose(player.id)}>
          {player.name}
          <Text size="sm" c="dimmed">
            {describeApart(player)}
          </Text>
        </Menu.Item>
      ))}
      {known !== null && <Menu.Item onClick={chooseNew}>Новый игрок</Menu.Item>}
    </RowMenu>
  )
}

interface WhoInRowProps<Row> {
  row: Row
  name: string
  onChoose: (choices: [row: Row, id: string][]) => void
}

/** The same in a file's preview, for whom others are known or stand there under his name. */
export const WhoInRow = <Row extends ImportRow<KnownPlayer>>({ row, name, onChoose }: WhoInRowProps<Row>) =>
  row.found &&
  (row.found.length > 0 || row.repeats) && (
    <WhoIsIt
      name={name}
      found={row.found}
      known={row.problem ? undefined : row.known}
      isInRow
      onChoose={(id) => onChoose([[row, id]])}
    />
  )

/** Which of several it is. */
export const ChosenPerson = ({ row: { known, chosen } }: { row: ImportRow<KnownPlayer> }) =>
  known &&
  chosen && (
    <Text size="sm" c="dimmed">
      {describeApart(known)}
    </Text>
  )
