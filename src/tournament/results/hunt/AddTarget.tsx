/*
 * A form for putting a price on one player's head. The search narrows the eligible entries, a
 * click on a row stores the chosen entry and player in the form, and the price is typed or taken
 * from a preset button. Submitting passes the player, price and tournament to addBountyTarget, and
 * onDone closes the form.
 */
import { Button, Group, Text } from '@mantine/core'
import { useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { useClubNames } from '@/player/search/club-names.ts'
import { describeClubName } from '@/player/search/recognition.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { Entry } from '../../seating/queries.ts'
import classes from './AddTarget.module.css'
import { addBountyTarget } from './actions.ts'

interface AddTargetProps {
  tournament: Pick<Tables<'tournaments'>, 'id' | 'clan_id'>
  /** Who has no price on his head. */
  eligible: Entry[]
  /**
   * Also used for the row titles, so players are named here as the caller names them, while the
   * search itself looks at the player's name and the club name.
   */
  nameOf: (entry: Entry) => string
  onClose: () => void
}

/**
 * Shortcuts only, any whole number above zero can be typed. A button is highlighted when its price
 * equals the current one, so 50 is lit at the start.
 */
const USUAL_PRICES = [25, 50, 100, 200]

export function AddTarget({ tournament, eligible, nameOf, onClose }: AddTargetProps) {
  const [searched, setSearched] = useState('')
  // Two ids are kept for one choice: entryId marks the selected row and is checked against
  // eligible, while playerId is what gets sent. Both are cleared afterwards, but the price is
  // kept.
  const form = useSubmitForm({
    // Who is chosen may get an account meanwhile, and is another player then, in the same entry.
    stored: { entryId: '', playerId: '', bounty: 50 },
    validate: { bounty: (points) => (points > 0 ? null : 'Укажите корректное количество RPS') },
    submit: (_, { playerId, bounty }, id) =>
      addBountyTarget({ id, tournament_id: tournament.id, player_id: playerId, bounty_rps: bounty }),
    done: (_, { bounty }) => `🎯 Цель назначена: ${formatNumber(bounty)} RPS`,
    // Whoever is chosen from then on is another target.
    afterwards: { entryId: '', playerId: '' },
    isFleeting: true,
    onDone: onClose,
  })
  const { entryId, bounty } = form.values
  const clubNames = useClubNames(tournament.clan_id)
  // Filtering leaves the selection alone, so a chosen player stays chosen when the search hides
  // his row.
  const found = eligible.filter((entry) => isFound(searched, entry.player?.name, clubNames[entry.player_id]))
  // Submitting is blocked unless the chosen entry is still in eligible. That covers both the empty
  // starting choice and a player who leaves the list while the form is open. The two empty
  // messages differ for a reason: one means the search found nobody, the other that there is
  // nobody left to choose.
  return (
    <SubmitForm
      form={form}
      action="Назначить цель"
      onCancel={onClose}
      isBlocked={!eligible.some(({ id }) => id === entryId)}
    >
      <SearchField
        label="Поиск игрока"
        placeholder="Поиск игрока..."
        value={searched}
        onChange={setSearched}
        isFirst
      />
      <div className={classes.found}>
        {found.length ? (
          <StillRowList rows={found} answerTo={searched}>
            {(entry, hasLeft) => (
              <Row
                key={entry.id}
                hasLeft={hasLeft}
                leading={<PlayerAvatar player={entry.player} />}
                title={nameOf(entry)}
                caption={describeClubName(clubNames[entry.player_id])}
                isSelected={entry.id === entryId}
                onClick={() => form.set({ entryId: entry.id, playerId: entry.player_id })}
              />
            )}
          </StillRowList>
        ) : (
          <Text c="dimmed">{eligible.length ? 'Игроки не найдены' : 'Все игроки уже назначены целями'}</Text>
        )}
      </div>
      <WholeNumberInput label="RPS очки за голову" hideControls {...form.field('bounty')} />
      <Group gap="sm">
        {USUAL_PRICES.map((price) => (
          <Button
            key={price}
            variant={price === bounty ? 'light' : 'default'}
            aria-pressed={price === bounty}
            onClick={() => form.set({ bounty: price })}
          >
            {price}
          </Button>
        ))}
      </Group>
    </SubmitForm>
  )
}
