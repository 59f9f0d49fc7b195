import { Button, Group, Select, Stack, Text, UnstyledButton } from '@mantine/core'
import { useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { useClubNames } from '@/player/search/club-names.ts'
import { NameApart } from '@/player/search/NameApart.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { isKnockout } from '../../record/formats.ts'
import { isInPlay } from '../entries/entries.ts'
import { nameEntries } from '../entries/entry-names.ts'
import type { Entry } from '../queries.ts'
import { getTableNumber } from '../seats/seats.ts'
import { type EarlierExit, getPlaces } from './earlier-exits.ts'
import classes from './KnockoutDialog.module.css'
import { getPossibleKnockers, type TournamentBountyTarget } from './knockouts.ts'
import { PlaceChoice } from './PlaceChoice.tsx'

export interface KnockoutAnswer {
  knocker?: Entry
  /** Without it he goes out now. */
  goneAt?: string
}

/** Who is to be named as the one who knocked this player out, and as of when. */
export interface KnockoutQuestion {
  entry: Entry
  asksKnocker: boolean
  /** He may have gone out a while ago. */
  earlier: EarlierExit<Entry> | undefined
  /** He buys back in and stays among the players. */
  isReentry: boolean
  pressedAt: string
  /** Who was in play by then: others may leave while it stands open. */
  present: ReadonlySet<string>
  answer(answer: KnockoutAnswer | null): void
}

interface KnockoutDialogProps {
  tournament: Tables<'tournaments'>
  entries: Entry[]
  targets: TournamentBountyTarget[]
  question: KnockoutQuestion | null
  /** A club's director is asked in other words. */
  isClub: boolean
}

/** Of a larger field the others are found by name. */
const OFFERED = 100

/** Who sits at the same table; one of them it was. */
function findNeighbours(knockers: Entry[], { seat_number }: Entry, playersPerTable?: number) {
  const tableOf = (seat: number | null) => seat && getTableNumber(seat, playersPerTable)
  return seat_number ? knockers.filter((entry) => tableOf(entry.seat_number) === tableOf(seat_number)) : []
}

/** A touch only marks who did it: nobody is out before the director has confirmed. */
export function KnockoutDialog({ tournament, entries, targets, question, isClub }: KnockoutDialogProps) {
  const [markedId, setMarkedId] = useState<string | null>(null)
  const [isEarlier, setIsEarlier] = useState(false)
  const clubNames = useClubNames(question ? tournament.clan_id : null)
  // The closing dialog keeps its words while it fades.
  const [last, setLast] = useState(question)
  if (question && question !== last) {
    setLast(question)
    setMarkedId(null)
    setIsEarlier(Boolean(question.earlier?.isLikely))
  }
  if (!last) return null

  const { isReentry, asksKnocker, pressedAt, present, answer } = last
  // A player who has just been brought back gets his seat a moment later.
  const entry = entries.find(({ id, seat_number }) => id === last.entry.id && seat_number) ?? last.entry
  const nameOf = nameEntries(entries, tournament.players_per_table)
  const name = nameOf(entry)
  const target = targets.find((one) => one.player_id === entry.player_id)
  // Others may go out while it is open.
  const earlier = question?.earlier
    ? { ...question.earlier, ...getPlaces(entries, entry, question.earlier.at, pressedAt) }
    : last.earlier
  const goneAt = isEarlier ? earlier?.at : undefined
  const knockers = getPossibleKnockers(entries, entry.id, goneAt, present)
  const knownAs = (id: string) => clubNames[knockers.find((one) => one.id === id)?.player_id ?? '']
  const neighbours = findNeighbours(knockers, entry, tournament.players_per_table ?? undefined)
  // Nobody has to be chosen where there is but one. Who has just left his seat may have done it, too.
  const [only, ...others] = neighbours.length && !goneAt && knockers.every(isInPlay) ? neighbours : knockers
  const knocker = markedId ? knockers.find(({ id }) => id === markedId) : others.length ? undefined : only
  return (
    <Modal
      opened={Boolean(question)}
      onClose={() => answer(null)}
      title={
        !asksKnocker
          ? `Исключить: ${name}`
          : isReentry
            ? '🥊 Кто выбил игрока? (Re-entry)'
            : '🥊 Кто выбил игрока?'
      }
    >
      <Stack gap="md">
        {asksKnocker && (
          <>
            <Text>
              {!isReentry
                ? `Выберите игрока, который выбил ${name}.`
                : isClub
                  ? `Игрок ${name} делает re-entry. Укажите, кто его выбил.`
                  : `Игрок делает re-entry. Кто его выбил? ${name}.`}
            </Text>
            {isKnockout(tournament.tournament_format) && (
              <Text fw={700}>Баунти: {tournament.knockout_bounty ?? 0} RPS</Text>
            )}
            {target && (
              <Text fw={700}>
                🎯 Охота на {name}: {target.bounty_rps} RPS
              </Text>
            )}
            {neighbours.length > 0 && (
              <div className={classes.neighbours}>
                {neighbours.map((one) => (
                  <UnstyledButton
                    key={one.id}
                    aria-pressed={one === knocker}
                    onClick={() => setMarkedId(one.id)}
                  >
                    <PlayerAvatar player={one.player} size={26} drawn />
                    {nameOf(one)}
                  </UnstyledButton>
                ))}
              </div>
            )}
            <Select
              label="Выбивший игрок"
              placeholder="Выберите игрока..."
              data={knockers.map((one) => ({ value: one.id, label: nameOf(one) }))}
              value={knocker?.id ?? null}
              onChange={setMarkedId}
              allowDeselect={false}
              renderOption={({ option }) => (
                <Group gap="sm" wrap="nowrap">
                  <PlayerAvatar
                    player={knockers.find(({ id }) => id === option.value)?.player ?? null}
                    size={26}
                    drawn
                  />
                  <div>
                    <NameApart name={option.label} clubName={knownAs(option.value)} />
                  </div>
                </Group>
              )}
              searchable
              filter={({ options, search, limit }) =>
                options
                  .filter((one) => 'value' in one && isFound(search, one.label, knownAs(one.value)))
                  .slice(0, limit)
              }
              limit={OFFERED}
              nothingFoundMessage="Такого игрока нет среди активных"
            />
          </>
        )}
        {earlier && (
          <PlaceChoice
            earlier={earlier}
            leaving={entry}
            nameOf={nameOf}
            isEarlier={isEarlier}
            onChoose={setIsEarlier}
          />
        )}
        <div className={classes.answers}>
          <Button variant="default" onClick={() => answer(null)}>
            Отмена
          </Button>
          <Button
            disabled={asksKnocker && !knocker}
            onClick={() => answer({ knocker: asksKnocker ? knocker : undefined, goneAt })}
          >
            {!asksKnocker ? 'Исключить' : isReentry ? '🥊 Подтвердить и Re-entry' : '🥊 Подтвердить нокаут'}
          </Button>
        </div>
      </Stack>
    </Modal>
  )
}
