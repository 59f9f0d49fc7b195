/*
 * Opens a dialog that compares a stored result with what the rules give for it now. `Reasons`
 * splits off results without a tournament; for the others `CountedReasons` previews the
 * tournament's results, finds the player's and lists its parts above the total. `Recorded` shows
 * the stored ratings where there is no such count or where its change differs from the stored one.
 */
import { Alert } from '@mantine/core'
import type { ReactNode } from 'react'
import { failureText } from '@/core/writing/write.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { PointsChange } from '@/ui/marks/PointsChange.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber, formatSigned } from '@/ui/text/format.ts'
import { type StoredResult, usePreviewedResults } from './queries.ts'

interface ResultExplanationProps {
  /**
   * Undefined leaves the dialog without title and body, so it can stay mounted while no result is
   * chosen.
   */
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
  // The preview needs a tournament id, and a hook can't be called conditionally. Returning here,
  // before `CountedReasons` is mounted, keeps the query from running without one.
  if (!result.tournament_id) return <Recorded result={result}>Турнира за этим результатом нет.</Recorded>
  return <CountedReasons result={result} tournamentId={result.tournament_id} />
}

function CountedReasons({ result, tournamentId }: { result: StoredResult; tournamentId: string }) {
  const { data: results, isPending, error } = usePreviewedResults(tournamentId)
  if (isPending) return <WaitingState />
  const counted = results?.find((one) => one.player_id === result.player_id)
  // A found player wins over an error, so results already loaded are still shown if a later read
  // fails. Without him, an error gives its own text; a successful read that lacks him means that
  // the result was entered by hand.
  if (!counted)
    return <Recorded result={result}>{error ? failureText(error) : 'Он внесён вручную.'}</Recorded>
  // The part texts are React keys, so they must differ within one result. Only the change is
  // compared below: stored +12 against counted +15 adds the notice, while equal changes with other
  // ratings before and after don't.
  return (
    <>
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
      {counted.elo_change !== result.elo_change && (
        <Recorded result={result}>
          Это не то, что посчитано выше: результат исправили вручную, или правила с тех пор изменились.
        </Recorded>
      )}
    </>
  )
}

/** What is stored, where the rules don't explain it. */
const Recorded = ({ result, children }: { result: StoredResult; children: ReactNode }) => (
  <Alert
    color="warning"
    mt="lg"
    title={`Записано: ${formatNumber(result.elo_before)} → ${formatNumber(result.elo_after)}`}
  >
    {children}
  </Alert>
)
