/*
 * Corrects one result of a tournament: its place and rating change, or, after a switch, the person
 * it belongs to. A typed place goes to useNewPlace, which finds its present holder and asks for
 * the points of the exchange; an effect then writes those points into the form, where they can
 * still be changed by hand. Saving sends the correction together with the other player and his new
 * points, so both sides of the exchange are stored from one submit.
 */
import { Alert, Anchor, Text } from '@mantine/core'
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { formatNumber, formatSigned } from '@/ui/text/format.ts'
import { previewPlaces } from '../actions.ts'
import type { StoredResult } from '../queries.ts'
import { saveEditedResult } from './corrections.ts'
import { type CorrectionProps, GiveResult } from './GiveResult.tsx'

/**
 * Once somebody else is said to have played, GiveResult takes the place of the form, and nothing
 * here switches back.
 */
export function EditResult(props: CorrectionProps) {
  const [isOthers, setIsOthers] = useState(false)
  return isOthers ? <GiveResult {...props} /> : <CorrectPlace {...props} onOther={() => setIsOthers(true)} />
}

interface CorrectPlaceProps extends Omit<CorrectionProps, 'clubId'> {
  onOther: () => void
}

function CorrectPlace({ result, results, onClose, onOther }: CorrectPlaceProps) {
  const before = result.elo_before ?? 0
  const others = results.filter(({ id }) => id !== result.id)
  // Places can have gaps, so the count of results alone isn't enough: with 8 results and another
  // player at place 12 the limit is 12. The result's own place is left out, as it is about to
  // change.
  const lastPlace = Math.max(results.length, ...others.map(({ position }) => position ?? 0))
  const form = useSubmitForm({
    of: result.id,
    stored: { position: result.position ?? 1, change: result.elo_change ?? 0 },
    validate: {
      position(place) {
        if (place < 1) return 'Место начинается с первого'
        // A stored place beyond the limit stays valid while it is unchanged, so that the points
        // alone can be corrected.
        const isBeyond = place > lastPlace && place !== result.position
        return isBeyond ? `Последнее место в этом турнире — ${lastPlace}` : null
      },
    },
    // The other player and his points are declared further down, because they depend on the form's
    // values. That works since this runs on submit, when the render has finished.
    submit: (_, correction) => saveEditedResult(result, { ...correction, other, othersChange: othersPoints }),
    done: ['Результат обновлен', 'Результат турнира успешно изменен'],
    failed: 'Не удалось изменить результат',
    onDone: onClose,
  })
  const { set, values } = form
  const { other, points, othersPoints, isCounting } = useNewPlace(result, results, values.position)
  // Undefined means that the points aren't known yet, and the typed change is left alone. As the
  // effect follows the value of points, a number typed afterwards stays until another value
  // arrives. Going back to the stored place brings the stored change back.
  useEffect(() => {
    if (points !== undefined) set({ change: points })
  }, [points, set])
  // Saving waits while points are counted; otherwise the new place could be stored with the points
  // of the previous one.
  return (
    <SubmitForm form={form} action="Сохранить" onCancel={onClose} isBlocked={isCounting}>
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
      {other && (
        <Alert color="warning" title={`${values.position} место сейчас у игрока ${other.player?.name}`}>
          Они поменяются местами: {other.player?.name} — {result.position} место
          {othersPoints !== undefined && `, ${formatSigned(othersPoints)} RPS`}.
        </Alert>
      )}
      <Text size="sm" c="dimmed">
        Очки нового места подставятся сами, рейтинг изменится сразу.{' '}
        <Anchor component="button" type="button" inherit onClick={onOther}>
          Играл кто-то другой
        </Anchor>
      </Text>
    </SubmitForm>
  )
}

/**
 * Who has the place that somebody is to get, and what the exchange brings both: undefined until it is known, and the stored
 * points where he has the place already.
 */
function useNewPlace(result: StoredResult, results: readonly StoredResult[], place: number) {
  const { tournament_id, position, elo_change } = result
  const isMoved = place !== position
  // He has it already once that is stored, while the dialog still closes.
  const other = isMoved ? results.find((one) => one.position === place && one.id !== result.id) : undefined
  // A colleague may be moving others while this stands open.
  const places = results.map(({ id, player_id, position: had }) => ({
    player_id,
    position: id === result.id ? place : id === other?.id ? position : had,
  }))
  const { data, isFetching } = useQuery({
    queryKey: ['tournament', tournament_id, 'points of place', places],
    // The exchange is counted as a whole: when the fifth moves to place 2, its holder is sent as
    // the fifth, and everybody else keeps his place. If place 2 is free, only the one result
    // moves.
    queryFn: () => previewPlaces(tournament_id ?? '', places),
    // Points that were typed by hand stay where others move somebody else.
    placeholderData: keepPreviousData,
    enabled: isMoved && place >= 1,
    staleTime: 0,
  })
  return {
    other,
    points: isMoved ? data?.get(result.player_id) : (elo_change ?? 0),
    othersPoints: other && data?.get(other.player_id),
    isCounting: isFetching,
  }
}
