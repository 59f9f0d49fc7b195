/*
 * Shows the form that sets a player's rating by hand, with the reason for it and the corrections
 * made so far. The configured limits bound the input, the form keeps the new rating and the
 * reason, and saving hands both to adjustPlayerRating, after which the dialog is closed through
 * onClose.
 */
import { Textarea, TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useRatingSystemConfig } from '../use-rating-settings.ts'
import { adjustPlayerRating } from './corrections.ts'
import { RatingCorrections } from './RatingCorrections.tsx'
import type { RatedPlayer } from './rated-players.ts'

interface AdjustRatingProps {
  player: RatedPlayer
  /** The club whose rating it is; without one the rating over all clubs. */
  clubId?: string
  onClose: () => void
}

export function AdjustRating({ player, clubId, onClose }: AdjustRatingProps) {
  const { min_rating, max_rating } = useRatingSystemConfig().config
  // The form starts from the present rating and an empty reason. The reason has to be typed anew
  // for each correction, as saving is blocked while it is empty or only spaces.
  const form = useSubmitForm({
    of: player.id,
    stored: { rating: player.elo_rating, reason: '' },
    // The rating passed on is the new value itself, not the difference; the whole player goes
    // along with it.
    submit: (_, { rating, reason }) => adjustPlayerRating(player, rating, reason, clubId),
    done: (text) => ['Рейтинг обновлен', text],
    failed: 'Не удалось обновить рейтинг',
    onDone: onClose,
  })
  return (
    <SubmitForm
      form={form}
      action="Сохранить изменения"
      onCancel={onClose}
      isBlocked={!form.values.reason.trim()}
    >
      <TextInput label="Текущий рейтинг" value={formatNumber(player.elo_rating)} readOnly />
      <WholeNumberInput
        label="Новый рейтинг"
        description="Очки следующих турниров прибавятся к нему"
        min={min_rating}
        max={max_rating}
        data-autofocus
        {...form.field('rating')}
      />
      <Textarea
        label="Причина корректировки"
        placeholder="Укажите причину изменения рейтинга..."
        autosize
        minRows={2}
        {...form.field('reason', 1000)}
      />
      <RatingCorrections playerId={player.id} clubId={clubId} />
    </SubmitForm>
  )
}
