/*
 * Turns the player's step in a tournament into a button, a badge or both. The steps object decides
 * which step applies and also carries out joining, entering and watching, so this component only
 * picks the look and the words. With isFeatured the texts are longer and the controls larger; in a
 * row they stay short.
 */
import { Badge, Button, type ButtonProps, Text } from '@mantine/core'
import { Check, Eye, LogIn } from 'lucide-react'
import { formatPrice } from '../../facts.ts'
import { WAITS_FOR_REBUY } from '../../online-entry.ts'
import type { ListedTournament } from '../../queries.ts'
import type { SatelliteSteps } from './use-satellites.ts'

interface SatelliteActionButtonProps {
  tournament: ListedTournament
  steps: SatelliteSteps
  /** The tournament has a card of its own, or a dialog, where there is room for words. */
  isFeatured?: boolean
}

/** The one step that is open to the player, or what he has done. */
export function SatelliteActionButton({ tournament, steps, isFeatured }: SatelliteActionButtonProps) {
  const { id } = tournament
  const size = isFeatured ? 'lg' : 'md'
  // The extra look is spread after the size and the width, so it can override them, but before the
  // loading state and the handler, which it can't replace. The loading state is asked for by id,
  // to tie it to this tournament's button.
  const join = (text: string, look?: ButtonProps) => (
    <Button
      size={size}
      fullWidth={isFeatured}
      {...look}
      loading={steps.isJoining(id)}
      onClick={() => steps.join(tournament)}
    >
      {text}
    </Button>
  )
  // Used for three steps: eliminated, waiting for a rebuy, and plain watching.
  const watch = (
    <Button
      size={size}
      variant="default"
      leftSection={<Eye size={18} aria-hidden />}
      onClick={() => steps.watch(id)}
    >
      Наблюдать
    </Button>
  )
  // In a row the join button is toned down; undefined leaves the library's normal look on a card
  // or in a dialog. Late registration doesn't use this and keeps its warning color in both.
  const quiet: ButtonProps | undefined = isFeatured ? undefined : { variant: 'default' }

  switch (steps.findStep(tournament)) {
    case 'enter table':
      return (
        <Button
          size={size}
          fullWidth={isFeatured}
          color="live"
          leftSection={<LogIn size={18} aria-hidden />}
          onClick={() => steps.enter(id)}
        >
          Войти за стол
        </Button>
      )
    case 'register late':
      return join('Поздняя рег.', { color: 'warning' })
    case 'register free':
      return join(isFeatured ? 'Участвовать бесплатно' : 'Играть', quiet)
    case 'register':
      // The price is part of the label only where there is room for it.
      return join(isFeatured ? `Регистрация (${formatPrice(tournament)})` : 'Регистрация', quiet)
    case 'registered':
      return (
        <div>
          <Badge size="lg" color="live" leftSection={<Check size={14} aria-hidden />}>
            Зарегистрирован
          </Badge>
        </div>
      )
    // Being out doesn't end the player's interest in the table, so the badge comes with the button
    // for watching.
    case 'eliminated':
      return (
        <>
          <div>
            <Badge size="lg" color="gray">
              Выбыли
            </Badge>
          </div>
          {watch}
        </>
      )
    // A row has no room for the explanation and shows the button alone.
    case 'wait for a rebuy':
      return (
        <>
          {isFeatured && <Text size="sm">{WAITS_FOR_REBUY}</Text>}
          {watch}
        </>
      )
    case 'watch':
      return watch
    case 'tried out':
      return (
        <div>
          <Badge size="lg" color="gray">
            {isFeatured ? 'Турнир проверяется: запись закрыта' : 'Проверяется'}
          </Badge>
        </div>
      )
    // No step, or one not listed above, draws nothing.
    default:
      return null
  }
}
