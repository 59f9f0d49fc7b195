/*
 * Shows in a dialog what each remaining player would get under a deal, and hands the chosen split
 * to the caller. Players are sorted by chips once, and all else goes by that order: the chips, the
 * ICM values, the shares and the planned prize beside each row share one index. The mode picks one
 * of three lists of shares; typed ones must add up to the prize pool before they can be proposed.
 */
import { Badge, Button, Group, Stack, Text } from '@mantine/core'
import { useMemo, useState } from 'react'
import { sum } from '@/core/sum.ts'
import { useSame } from '@/core/use-same.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { ActionBar } from '@/ui/surfaces/ActionBar.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber, formatSigned } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { maskBotNameById } from '../../bots/nicknames.ts'
import classes from './IcmDealCalculator.module.css'
import { calculateChipChop, calculateIcm, roundShares } from './icm.ts'

/**
 * One of the players who divide the money; `id` also keys the typed shares and marks the row of
 * whoever is looking.
 */
interface DealPlayer {
  /** The player's, not that of his entry. */
  id: string
  name: string
  avatarUrl?: string | null
  chips: number
}

interface DealShare {
  playerId: string
  amount: number
}

interface IcmDealCalculatorProps {
  isOpen: boolean
  onClose: () => void
  /** Those still in, in any order. */
  players: readonly DealPlayer[]
  /** Place 1 first. */
  payoutStructure: readonly { position: number; amount: number }[]
  /**
   * Divided by chip-chop, and the exact sum that typed shares have to reach. ICM works from
   * `payoutStructure` instead.
   */
  prizePoolRemaining: number
  currentPlayerId?: string
  /** Takes the shares, from the largest stack to the smallest. */
  onProposeDeal?: (shares: DealShare[]) => void
}

/**
 * The values are also the keys of `shares` below, so a new mode needs its list there.
 */
const MODES = [
  { value: 'icm', label: 'ICM' },
  { value: 'chip-chop', label: 'Chip Chop' },
  { value: 'custom', label: 'Custom' },
] as const

const diamonds = (amount: number) => `${formatNumber(amount)} 💎`

/** How the last players could share what is left in place of playing on. */
export function IcmDealCalculator(props: IcmDealCalculatorProps) {
  const { isOpen, onClose, players, payoutStructure, prizePoolRemaining, currentPlayerId } = props
  const [mode, setMode] = useState<(typeof MODES)[number]['value']>('icm')
  // By player id and not by row, so an amount stays with its player when the order of stacks
  // changes. Amounts also outlast a change of mode.
  const [custom, setCustom] = useState<Record<string, number>>({})
  const isPhone = useScreen('phone')

  // Copied first, since `sort` works in place and the list belongs to the caller. Equal stacks
  // keep the order they came in.
  const sorted = [...players].sort((one, other) => other.chips - one.chips)
  // `map` makes a new array at each render; without `useSame` the memo below would never find its
  // inputs unchanged.
  const chips = useSame(sorted.map((player) => player.chips))
  // Isn't sorted here: index 0 has to be place 1, as it is set against the largest stack below.
  const payouts = useSame(payoutStructure.map(({ amount }) => amount))
  // Thousands of draws: done again only for other figures.
  const icm = useMemo(
    () => (isOpen ? roundShares(calculateIcm(chips, payouts)) : []),
    [isOpen, chips, payouts],
  )

  // All three lists are built at each render and one is picked, each in the order of `sorted`. Who
  // has no typed amount counts with 0, and an amount typed for somebody no longer in the list
  // isn't counted.
  const shares = {
    icm,
    'chip-chop': calculateChipChop(chips, prizePoolRemaining),
    custom: sorted.map(({ id }) => custom[id] ?? 0),
  }[mode]
  const total = sum(shares)
  // Only typed shares are checked. With 1000 to share, 600 and 300 make 900, and the button stays
  // disabled until the last 100 is given out.
  const isWrong = mode === 'custom' && total !== prizePoolRemaining

  // Closes the dialog whether or not a handler was passed, and doesn't wait for it.
  function propose() {
    // Pairs player and share by index, which holds because both follow `sorted`.
    props.onProposeDeal?.(sorted.map(({ id }, index) => ({ playerId: id, amount: shares[index] ?? 0 })))
    onClose()
  }

  return (
    <Modal opened={isOpen} onClose={onClose} size="xl" fullScreen={isPhone} title="ICM Deal Calculator">
      <Stack gap="lg">
        <Text>
          Призовой фонд: <b>{diamonds(prizePoolRemaining)}</b> · Игроков: <b>{players.length}</b>
        </Text>
        <Choices label="Как делить" options={MODES} value={mode} onChange={setMode} />
        <PlainTable>
          <thead>
            <tr>
              <th>#</th>
              <th>Игрок</th>
              <th data-figure>Фишки</th>
              <th data-figure>%</th>
              <th data-figure>ICM</th>
              <th data-figure>Сделка</th>
            </tr>
          </thead>
          <tbody>
            {sorted.map(({ id, name: known, avatarUrl, chips: stack }, index) => {
              // Also used for the avatar and the input's label, so the name as it came in doesn't
              // show up beside the masked one.
              const name = maskBotNameById(id, known)
              // Always the ICM value, whatever mode is chosen, so that another split can be
              // compared with it.
              const value = icm[index] ?? 0
              // Against the prize of the place his stack holds now: with prizes of 500 and 300, a
              // leader whose ICM value is 430 shows -70, and a second with 370 shows +70. Places
              // without a prize count as 0.
              const gain = value - (payouts[index] ?? 0)
              return (
                <tr key={id} aria-current={id === currentPlayerId || undefined} className={classes.row}>
                  <td>
                    <PlaceBadge place={index + 1} />
                  </td>
                  <td>
                    <span className={classes.player}>
                      {!isPhone && (
                        <PlayerAvatar player={{ id, name, avatar_url: avatarUrl ?? null }} size={32} />
                      )}
                      {name}{' '}
                      {id === currentPlayerId && (
                        <Badge variant="filled" size="sm">
                          Вы
                        </Badge>
                      )}
                    </span>
                  </td>
                  <td data-figure>{formatNumber(stack)}</td>
                  <td data-figure>{((100 * stack) / (sum(chips) || 1)).toFixed(1)}</td>
                  <td data-figure>
                    {formatNumber(value)}
                    <small className={classes.gain} data-sign={Math.sign(gain)}>
                      {formatSigned(gain)}
                    </small>
                  </td>
                  <td data-figure>
                    {mode === 'custom' ? (
                      <WholeNumberInput
                        aria-label={`Доля: ${name}`}
                        className={classes.share}
                        placeholder="0"
                        min={0}
                        value={custom[id] ?? ''}
                        onChange={(amount) => setCustom({ ...custom, [id]: Number(amount) || 0 })}
                      />
                    ) : (
                      <b className={classes.gain} data-sign={1}>
                        {formatNumber(shares[index])}
                      </b>
                    )}
                  </td>
                </tr>
              )
            })}
          </tbody>
        </PlainTable>
        {mode === 'custom' && (
          <Text className={classes.gain} data-sign={isWrong ? -1 : 1}>
            Итого: {formatNumber(total)} / {diamonds(prizePoolRemaining)}
          </Text>
        )}
        <div>
          <Text size="sm" mb="sm">
            Запланированные призы (без сделки):
          </Text>
          <Group gap="sm">
            {payoutStructure.slice(0, players.length).map(({ position, amount }) => (
              <Badge key={position} size="lg" variant="default">
                {position} место: {diamonds(amount)}
              </Badge>
            ))}
          </Group>
        </div>
      </Stack>
      <ActionBar>
        <Button variant="default" onClick={onClose}>
          Отмена
        </Button>
        <Button disabled={isWrong} onClick={propose}>
          Предложить сделку
        </Button>
      </ActionBar>
    </Modal>
  )
}
