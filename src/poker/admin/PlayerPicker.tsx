import { Select, Text } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { type ReactNode, useState } from 'react'
import { ownEmail } from '@/core/made-up-email.ts'
import { type PokerPlayer, telegramOf, usePokerPlayers } from './players.ts'

/** The search waits until nothing was typed for this long. */
const TYPING_MS = 200
const MOST_SHOWN = 10

interface PlayerPickerProps {
  label: string
  placeholder?: string
  player: PokerPlayer | undefined
  onPick: (player: PokerPlayer) => void
  /** Whether a found player may be picked; all may without it. */
  isOffered?: (player: PokerPlayer) => boolean
  /** What the list calls a player; his name without it. */
  nameOf?: (player: PokerPlayer) => string
  error?: ReactNode
}

/** Tells people of one name apart. */
const contactOf = (player: PokerPlayer) => ownEmail(player.email) || telegramOf(player)

/** One of all players, found by his name. */
export function PlayerPicker(props: PlayerPickerProps) {
  const { player, onPick, isOffered = () => true, nameOf = ({ name }) => name, ...field } = props
  const [typed, setTyped] = useState('')
  // The name of the picked player stands in the field: that is no search.
  const [sought] = useDebouncedValue(player && typed === nameOf(player) ? '' : typed.trim(), TYPING_MS)
  const { data = [], isError, isFetching, refetch } = usePokerPlayers({ sought })
  const found = data.filter(isOffered).slice(0, MOST_SHOWN)
  return (
    <Select
      placeholder="Введите имя..."
      {...field}
      description={player && `Выбран: ${[player.name, contactOf(player)].filter(Boolean).join(' · ')}`}
      inputWrapperOrder={['label', 'input', 'description', 'error']}
      searchable
      allowDeselect={false}
      openOnFocus={false}
      data={found.map((one) => ({ value: one.id, label: nameOf(one) }))}
      filter={({ options }) => options}
      nothingFoundMessage={
        isError ? 'Не удалось найти игроков' : isFetching ? 'Загрузка…' : 'Игроки не найдены'
      }
      renderOption={({ option }) => {
        const one = found.find(({ id }) => id === option.value)
        return (
          <div>
            {option.label}
            <Text size="sm" c="dimmed">
              {one && contactOf(one)}
            </Text>
          </div>
        )
      }}
      value={player?.id ?? null}
      onSearchChange={setTyped}
      onDropdownOpen={() => isError && refetch()}
      onChange={(id) => {
        const picked = found.find((one) => one.id === id)
        if (picked) onPick(picked)
      }}
    />
  )
}
