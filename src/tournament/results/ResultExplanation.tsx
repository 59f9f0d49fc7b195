import { Alert, Modal } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { formatNumber, formatSigned } from '@/ui/format.ts'
import { PlainTable } from '@/ui/PlainTable.tsx'
import { WaitingState } from '@/ui/States.tsx'
import { previewResults } from './actions.ts'
import { PointsChange } from './PointsChange.tsx'
import type { StoredResult } from './queries.ts'

interface ResultExplanationProps {
  result: StoredResult | undefined
  opened: boolean
  onClose: () => void
}

/** Where the points of a result come from, rule by rule. */
export const ResultExplanation = ({ result, opened, onClose }: ResultExplanationProps) => (
  <Modal
    opened={opened}
    onClose={onClose}
    title={result && `${result.player?.name ?? 'Игрок'}: ${result.position} место`}
  >
    {result && <Reasons result={result} />}
  </Modal>
)

function Reasons({ result }: { result: StoredResult }) {
  const { tournament_id, player_id, elo_before, elo_after, elo_change } = result
  const { data: results, isPending } = useQuery({
    queryKey: ['tournament', tournament_id, 'reasons'],
    queryFn: () => previewResults(tournament_id ?? ''),
    enabled: Boolean(tournament_id),
    retry: false,
  })
  if (tournament_id && isPending) return <WaitingState />
  const counted = results?.find((one) => one.player_id === player_id)
  return (
    <>
      {counted && (
        <PlainTable>
          <tbody>
            {counted.parts.map(({ text, points }) => (
              <tr key={text}>
                <td>{text}</td>
                <td data-figure>{formatSigned(points)}</td>
              </tr>
            ))}
          </tbody>
          <tfoot>
            <tr>
              <td>
                Рейтинг: {formatNumber(counted.elo_before)} → {formatNumber(counted.elo_after)}
              </td>
              <td data-figure>
                <PointsChange points={counted.elo_change} />
              </td>
            </tr>
          </tfoot>
        </PlainTable>
      )}
      {counted?.elo_change !== elo_change && (
        <Alert color="warning" mt={counted && 'lg'}>
          {counted
            ? 'Записано другое: результат исправили вручную, или правила с тех пор изменились.'
            : 'Этот результат внесён вручную, турнир за ним не стоит.'}{' '}
          Рейтинг: {formatNumber(elo_before)} → {formatNumber(elo_after)}.
        </Alert>
      )}
    </>
  )
}
