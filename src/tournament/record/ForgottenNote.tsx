import { Text } from '@mantine/core'

interface ForgottenNoteProps {
  tournament: { is_published: boolean; is_forgotten: boolean }
}

/** Tells those who run a tournament why the players no longer see it. */
export const ForgottenNote = ({ tournament }: ForgottenNoteProps) =>
  tournament.is_published &&
  tournament.is_forgotten && (
    <Text size="sm" c="warning">
      Давно без игры: игроки не видят турнир и не могут записаться. Завершите его или перенесите.
    </Text>
  )
