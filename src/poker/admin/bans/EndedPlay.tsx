/*
 * Warns what a ban would end for the player, one line for each tournament, table or registration.
 * It only draws the query that `BanForm` runs, including its failure.
 */
import { Alert, List } from '@mantine/core'
import { failureText } from '@/core/writing/write.ts'
import { CHIPS, counted, formatDateTime } from '@/ui/text/format.ts'
import type { PlayEndedByBan, usePlayEndedByBan } from './queries.ts'

/**
 * Whatever is neither a tournament nor a table is worded as a registration, with its start where
 * one is known. Missing chips count as 0.
 */
function describe({ kind, name, starts_at, chips }: PlayEndedByBan) {
  const stack = counted(chips ?? 0, CHIPS)
  if (kind === 'tournament')
    return `Вылетит из турнира «${name}» и потеряет ${stack}. Вернуть его туда будет нельзя, даже если снять бан.`
  if (kind === 'table') return `Встанет из-за стола «${name}»: ${stack} вернутся в его кошелёк алмазами.`
  return `Запись на «${name}»${starts_at ? `, ${formatDateTime(starts_at)},` : ''} отменится, взнос вернётся.`
}

/** What the player is in, and what a ban costs him there. */
export function EndedPlay({ ended: { data, error } }: { ended: ReturnType<typeof usePlayEndedByBan> }) {
  // Comes before the check for an empty list, so that a failed read is not taken for a player who
  // is in nothing.
  if (error) return <Alert color="warning">Где он играет, неизвестно. {failureText(error)}</Alert>
  if (!data?.length) return null
  return (
    <Alert color="warning" title="Сейчас он играет или записан">
      <List>
        {data.map((one) => (
          <List.Item key={`${one.kind} ${one.name} ${one.starts_at}`}>{describe(one)}</List.Item>
        ))}
      </List>
    </Alert>
  )
}
