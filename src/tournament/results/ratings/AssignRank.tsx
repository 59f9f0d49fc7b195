/*
 * Lets somebody give a player a fixed rank or return him to the automatic one. One select holds
 * both choices, so the automatic one needs a value of its own in the form, which is translated
 * back when the form is submitted.
 */
import { Alert, Group, Select, Text } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { PLAYER_STATUSES } from '@/player/ranks/player-statuses.ts'
import { RankBadge } from '@/player/ranks/RankBadge.tsx'
import { assignPlayerRank } from './corrections.ts'
import type { RatedPlayer } from './rated-players.ts'

interface AssignRankProps {
  player: RatedPlayer
  onClose: () => void
}

/**
 * Must differ from the ids in PLAYER_STATUSES: findRank has to find nothing for it, and that is
 * what marks the automatic choice everywhere below.
 */
const AUTOMATIC = 'auto'

const CHOICES = [
  { value: AUTOMATIC, label: 'Автоматический расчёт' },
  ...PLAYER_STATUSES.map(({ id, name }) => ({ value: id, label: name })),
]

const findRank = (id: string) => PLAYER_STATUSES.find((rank) => rank.id === id)

export function AssignRank({ player, onClose }: AssignRankProps) {
  const form = useSubmitForm({
    of: player.id,
    stored: { rank: player.manual_rank ?? AUTOMATIC },
    // For the automatic choice findRank gives undefined, so no rank is passed on.
    submit: (_, { rank }) => assignPlayerRank(player.id, findRank(rank)),
    done: (text) => ['Ранг назначен', text],
    failed: 'Не удалось назначить ранг',
    onDone: onClose,
  })
  // Undefined for the automatic choice, which therefore shows no warning about unlocked
  // achievements.
  const chosen = findRank(form.values.rank)
  return (
    <SubmitForm form={form} action="Назначить ранг" onCancel={onClose}>
      <Select
        label="Выберите ранг"
        placeholder="Выберите ранг"
        allowDeselect={false}
        data={CHOICES}
        maxDropdownHeight={360}
        renderOption={({ option }) => {
          // The automatic choice has no badge or title to draw, so it falls back to its plain
          // label.
          const rank = findRank(option.value)
          return rank ? (
            <Group gap="sm">
              <RankBadge rank={rank} />
              <Text c="dimmed">— {rank.title}</Text>
            </Group>
          ) : (
            option.label
          )
        }}
        {...form.field('rank')}
      />
      {chosen && (
        <Alert color="warning">
          При назначении ранга "{chosen.name}" все предыдущие достижения будут считаться разблокированными
          автоматически.
        </Alert>
      )}
    </SubmitForm>
  )
}
