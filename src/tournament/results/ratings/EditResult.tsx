import { Text } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { previewPlace } from '../actions.ts'
import type { StoredResult } from '../queries.ts'
import { saveEditedResult } from './corrections.ts'

interface EditResultProps {
  result: StoredResult
  /** All of the tournament. */
  results: readonly StoredResult[]
  onClose: () => void
}

export function EditResult({ result, results, onClose }: EditResultProps) {
  const before = result.elo_before ?? 0
  const form = useSubmitForm({
    stored: { position: result.position ?? 1, change: result.elo_change ?? 0 },
    validate: { position: (place) => (place >= 1 ? null : 'Место начинается с первого') },
    submit: (_, { position, change }) => saveEditedResult(result.id, position, change),
    done: ['Результат обновлен', 'Результат турнира успешно изменен'],
    failed: 'Не удалось изменить результат',
    onDone: onClose,
  })
  const { set, values } = form
  const points = usePointsOfPlace(result, results, values.position)
  useEffect(() => {
    if (points !== undefined) set({ change: points })
  }, [points, set])
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose}>
      <FieldRow>
        <WholeNumberInput label="Место в турнире" min={1} data-autofocus {...form.field('position')} />
        <WholeNumberInput label="Изменение рейтинга" allowNegative {...form.field('change')} />
      </FieldRow>
      <Figures
        items={[
          ['Рейтинг до', formatNumber(before)],
          ['Рейтинг после', formatNumber(before + values.change)],
        ]}
      />
      <Text size="sm" c="dimmed">
        Очки нового места подставятся сами. Изменится только этот игрок, его рейтинг — сразу.
      </Text>
    </SubmitForm>
  )
}

/** What another place brings; the stored points where he has it already, and undefined until it is known. */
function usePointsOfPlace(result: StoredResult, results: readonly StoredResult[], place: number) {
  const { tournament_id, player_id, position, elo_change } = result
  const isMoved = place !== position
  const { data } = useQuery({
    queryKey: ['tournament', tournament_id, 'points of place', player_id, place],
    queryFn: () => previewPlace(tournament_id ?? '', results, { player_id, position: place }),
    enabled: isMoved && place >= 1,
    staleTime: 0,
  })
  return isMoved ? data : (elo_change ?? 0)
}
