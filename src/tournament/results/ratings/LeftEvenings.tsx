/*
 * Lists the evenings of a club whose tournaments were deleted while their results still count, and
 * lets somebody remove them. The list comes from the backend; a press on the bin asks for
 * confirmation first, then removes the evening there and reloads the list under the same key.
 */
import { ActionIcon } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { Trash2 } from 'lucide-react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatDate, PLAYERS } from '@/ui/text/format.ts'

/**
 * Shared by the query and by the reload after a removal; if the two keys differed, a removed
 * evening would stay in the list.
 */
const keyOf = (clubId: string) => ['left evenings', clubId]

const readLeftEvenings = (clubId: string) =>
  unwrap(backendClient.rpc('get_left_evenings', { p_clan_id: clubId }))

/**
 * Taken from what the call returns, so it changes along with the backend's types.
 */
type LeftEvening = Awaited<ReturnType<typeof readLeftEvenings>>[number]

/** What deleted tournaments have left in the ratings. Whoever has entered such an evening anew finds it twice there. */
export function LeftEvenings({ clubId }: { clubId: string }) {
  const { data: evenings } = useQuery({
    queryKey: keyOf(clubId),
    queryFn: () => readLeftEvenings(clubId),
    staleTime: 0,
  })
  const [remove] = useWrite(
    async ({ result_id, played_at }: LeftEvening) => {
      // The evening is named by its result_id alone, the same value that keys its row.
      await unwrap(backendClient.rpc('remove_left_evening', { p_result_id: result_id ?? '' }))
      return formatDate(played_at ?? '')
    },
    {
      done: (day) => [`Результаты вечера ${day} убраны`, 'Рейтинги стали такими, как без них'],
      failed: 'Не удалось убрать результаты',
      reloads: [keyOf(clubId)],
    },
  )
  // Names the day and the number of players, so that the right evening can be recognised before
  // something that can't be undone.
  const ask = async (evening: LeftEvening) => {
    const { played_at, players } = evening
    const question = {
      title: 'Убрать результаты?',
      text: `Результаты вечера ${formatDate(played_at ?? '')} (${counted(players ?? 0, PLAYERS)}) уйдут из рейтингов и истории. Это действие нельзя отменить.`,
      action: 'Убрать результаты',
      danger: true,
    }
    // The removal starts only after a yes; a refusal leaves everything as it was.
    if (await confirm(question)) remove(evening)
  }
  // The whole card is absent while the list loads, when it couldn't be read at first, and when
  // nothing is left over, so most of its text can assume at least one evening.
  if (!evenings?.length) return null
  return (
    <Card
      title="Результаты удалённых турниров"
      caption="Они остались в рейтингах. Если вечер введён заново, прежние результаты лишние"
    >
      <RowList rows={evenings}>
        {(evening) => (
          <Row
            key={evening.result_id}
            title={formatDate(evening.played_at ?? '')}
            caption={[counted(evening.players ?? 0, PLAYERS), evening.winner && `победил ${evening.winner}`]
              .filter(Boolean)
              .join(' • ')}
            actions={
              <ActionIcon
                color="danger"
                aria-label={`Убрать результаты ${formatDate(evening.played_at ?? '')}`}
                onClick={() => ask(evening)}
              >
                <Trash2 size={18} />
              </ActionIcon>
            }
          />
        )}
      </RowList>
    </Card>
  )
}
