import { Alert, Text, Textarea, TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { counted, formatNumber, formatSigned } from '@/ui/format.ts'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import { STARTING_RATING } from '../points.ts'
import { adjustPlayerRating, usePlayerRecords } from './corrections.ts'
import type { RatedPlayer } from './rated-players.ts'

export interface CorrectionProps {
  player: RatedPlayer
  /** The club whose rating it is; without one the rating over all clubs. */
  clanId?: string
  onClose: () => void
}

export function AdjustRating({ player, clanId, onClose }: CorrectionProps) {
  const form = useSubmitForm({
    stored: { rating: player.elo_rating, reason: '' },
    submit: (_, { rating }) => adjustPlayerRating(player, rating, clanId),
    done: (text) => ['Рейтинг обновлен', text],
    failed: 'Не удалось обновить рейтинг',
    onDone: onClose,
  })
  const { rating, reason } = form.values
  return (
    <SubmitForm form={form} action="Сохранить изменения" onCancel={onClose} isBlocked={!reason.trim()}>
      <TextInput label="Текущий рейтинг" value={player.elo_rating} readOnly />
      <WholeNumberInput label="Новый рейтинг" min={100} max={3000} data-autofocus {...form.field('rating')} />
      <Textarea
        label="Причина корректировки"
        placeholder="Укажите причину изменения рейтинга..."
        autosize
        minRows={2}
        {...form.field('reason')}
      />
      <NextCount player={player} clanId={clanId} rating={rating} />
    </SubmitForm>
  )
}

/** A rating by hand holds until the ratings are counted again; this says what will be then. */
function NextCount({ player, clanId, rating }: Omit<CorrectionProps, 'onClose'> & { rating: number }) {
  const { data } = usePlayerRecords(player, clanId)
  if (!data?.results) return null
  const points = data.points ?? 0
  const next = Math.max(0, (clanId ? rating || STARTING_RATING : STARTING_RATING) + points)
  const games = counted(data.tournaments ?? 0, ['турнира', 'турниров', 'турниров'])
  return (
    <Alert color="gray">
      <Text size="sm">
        {clanId
          ? `Очки ${games} (${formatSigned(points)}) прибавятся к нему при следующем пересчёте: станет ${formatNumber(next)}.`
          : `При следующем пересчёте рейтинг снова сложится из очков ${games}: станет ${formatNumber(next)}.`}
      </Text>
    </Alert>
  )
}
