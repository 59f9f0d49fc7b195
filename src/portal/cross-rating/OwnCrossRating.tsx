import { RowList } from '@/ui/lists/RowList.tsx'
import { CrossRatingRow } from './CrossRatingRow.tsx'
import { type CrossRatingOptions, useCrossRating } from './queries.ts'

/** Where the signed-in player stands among all that the list holds, however far below. */
export function OwnCrossRating(props: Pick<CrossRatingOptions, 'clubId' | 'byMonth'> & { playerId: string }) {
  const { data } = useCrossRating({ ...props, sought: '', limit: 1 })
  if (!data?.players.length) return null
  return <RowList rows={data.players}>{(own) => <CrossRatingRow key={own.id} player={own} isOwn />}</RowList>
}
