import { Button, Group, Menu, Text } from '@mantine/core'
import type { ImportRow } from '@/core/import/import-rows.ts'
import { randomId } from '@/core/random-id.ts'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { PlayerAvatar } from '../PlayerAvatar.tsx'
import { describeApart, type KnownPlayer } from './recognition.ts'

interface WhoIsItProps {
  /** As it was typed. */
  name: string
  found: readonly KnownPlayer[]
  /** The player who is meant; null for a new one, undefined while it has to be chosen. */
  known: KnownPlayer | null | undefined
  /** Stands in a list, where the button has a text only while a choice is due. */
  isInRow?: boolean
  /** Given a new id for somebody whom nobody knows yet. */
  onChoose: (id: string) => void
}

/** Lets the user say which player is meant by a typed name that several have. */
export function WhoIsIt({ name, found, known, isInRow, onChoose }: WhoIsItProps) {
  const isAsked = known === undefined
  const label = known ? 'Это другой человек' : 'Кто это?'
  const others = found.filter((player) => player !== known)
  const chooseNew = () => onChoose(randomId())
  // With no other player to choose, all that is left is a new one.
  if (known && !others.length && !isInRow)
    return (
      <Button variant="default" mih="2.75rem" onClick={chooseNew}>
        {label}
      </Button>
    )
  const [one] = others
  // A single press answers.
  if (isAsked && one && others.length === 1)
    return (
      <Group
        gap={6}
        justify={isInRow ? 'flex-end' : undefined}
        component="span"
        display={isInRow ? undefined : 'inline-flex'}
      >
        {[one, undefined].map((player) => (
          <Button
            key={player?.id ?? 'new'}
            variant={player && isInRow ? 'light' : 'default'}
            color={player && isInRow ? 'warning' : undefined}
            mih="2.75rem"
            px="sm"
            aria-label={`${name}: ${player?.name ?? 'Новый игрок'}`}
            onClick={() => (player ? onChoose(player.id) : chooseNew())}
          >
            {player?.name ?? 'Новый'}
          </Button>
        ))}
      </Group>
    )
  return (
    <RowMenu name={name} label={isAsked || !isInRow ? label : undefined} isDue={isAsked}>
      {others.map((player) => (
        <Menu.Item
          key={player.id}
          leftSection={<PlayerAvatar player={player} size={36} drawn />}
          onClick={() => onChoose(player.id)}
        >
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

/** `WhoIsIt` in the preview of a file, for rows whose name fits known players or other rows. */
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

/** Tells the chosen player from his namesakes. */
export const ChosenPerson = ({ row: { known, chosen } }: { row: ImportRow<KnownPlayer> }) =>
  known &&
  chosen && (
    <Text size="sm" c="dimmed">
      {describeApart(known)}
    </Text>
  )
