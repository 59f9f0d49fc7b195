/*
 * Gathers the listed tournaments for a lobby, together with what the player can do about each. A
 * card asks `findStep` what to offer, then calls `join`, `enter` or `watch`. Joining goes through
 * the balance and perhaps a dialog before the entry is sent; the write names the own entries and
 * the list for reloading, and the next step is derived from these. Entering and watching both end
 * in the `openTable` of the caller, whose `texts` also decide whether a success is announced
 * first.
 */
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { useSignInAddress } from '@/core/sign-in/use-sign-in-address.ts'
import { sum } from '@/core/sum.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { usePurchase } from '@/profile/wallet/PurchaseInAddress.tsx'
import { readBalance, readSellsDiamonds } from '@/profile/wallet/queries.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { enterTournament } from '../../actions.ts'
import { formatPrice } from '../../facts.ts'
import { type EntryStep, findEntryStep, isInPlay, isOpen } from '../../online-entry.ts'
import type { OpenTable } from '../../open-table.ts'
import {
  findOwnStatus,
  type ListedTournament,
  ownEntriesKey,
  readTableToWatch,
  TOURNAMENTS_KEY,
  useOnlineTournaments,
  useOwnOnlineEntries,
} from '../../queries.ts'
import { GUEST_NAME } from '../GuestForms.tsx'
import type { LobbyTexts } from './texts.ts'

/** What a lobby's cards offer to do about their tournament. */
export interface SatelliteSteps {
  /** Null while nothing can be done. */
  findStep(tournament: ListedTournament): EntryStep | null
  /** Whether the entry is on its way. */
  isJoining(tournamentId: string): boolean
  join(tournament: ListedTournament): void
  enter(tournamentId: string): void
  watch(tournamentId: string): void
}

/** The online tournaments that are open or in play, and the player's way into them. */
export function useSatellites(playerId: string, texts: LobbyTexts, openTable: OpenTable) {
  const query = useOnlineTournaments()
  const own = useOwnOnlineEntries(playerId)
  // Ids from the click until the attempt is over. This covers the reading of the balance and the
  // open dialogs too, when no entry has been sent yet.
  const [joining, setJoining] = useState<readonly string[]>([])
  const [sendEntry, , isEntering] = useWrite(
    async (tournament: ListedTournament) => ({
      tournament,
      table: await enterTournament(tournament, playerId),
    }),
    {
      line: `online entries of ${playerId}`,
      // The status is the one the tournament had when `join` was called, so an entry begun during
      // registration gets the plain message. In any other status the lobby's own text is told,
      // with the table if there is one.
      done: ({ tournament, table }) =>
        tournament.status === 'registration'
          ? `Вы зарегистрировались на ${tournament.name}!`
          : texts.enteredLate(table),
      failed: texts.registrationFailed,
      reloads: [ownEntriesKey(playerId), TOURNAMENTS_KEY],
    },
  )
  const isJoining = (id: string) => joining.includes(id) || isEntering(id)
  const navigate = useNavigate()
  const signIn = useSignInAddress()
  const purchase = usePurchase()

  // Puts the cursor into the guest's name field where the page has one, and offers the way to sign
  // in besides.
  function askWhoItIs() {
    document.getElementById(GUEST_NAME)?.focus()
    toast.error(texts.noPlayer, undefined, { label: 'Войти', accept: () => navigate(signIn) })
  }

  /** Whether he has enough for the entry, and knows that a running tournament gives nothing back. */
  async function agreesToPay({ status, buy_in, name }: ListedTournament) {
    // A free entry needs neither the balance nor a question.
    if (!buy_in) return true
    const balance = await readBalance(playerId)
    const price = formatPrice({ buy_in })
    if (balance < buy_in) {
      const title = 'Недостаточно алмазов'
      const text = `Взнос ${price}, на балансе ${formatNumber(balance)} 💎.`
      // Whichever way this goes, the attempt ends with false: after buying diamonds he has to join
      // again. With 300 on the balance and a buy-in of 500 he gets the offer to buy only where
      // diamonds are sold.
      if (!(await readSellsDiamonds())) toast.error(title, text)
      else if (await confirm({ title, text, action: 'Купить алмазы' })) purchase.open()
      return false
    }
    // During registration `||` stops at true and nobody is asked. In any other status,
    // `late_registration` included, the answer to the dialog decides.
    return (
      status === 'registration' ||
      confirm({
        title: `Войти за ${price}?`,
        text: `«${name}» уже идёт: взнос не возвращается. На балансе ${formatNumber(balance)} 💎.`,
        action: 'Войти в турнир',
      })
    )
  }

  async function join(tournament: ListedTournament) {
    if (!playerId) return askWhoItIs()
    const { id } = tournament
    if (isJoining(id)) return
    // Added through a function, as several tournaments can be joined at once and each attempt must
    // keep the ids of the others.
    setJoining((others) => [...others, id])
    // Without an answer the entry itself says what is wrong.
    if (await agreesToPay(tournament).catch(() => true)) await sendEntry(tournament)
    // Reached after a refusal as well, or the card would go on showing an entry on its way.
    setJoining((all) => all.filter((other) => other !== id))
  }

  function enter(tournamentId: string) {
    const entry = own.data?.find(({ tournament_id }) => tournament_id === tournamentId)
    // No entry at all and an entry without a table get the same answer.
    if (!entry?.table_id) return toast.error(texts.noSeat)
    // Seats are counted from zero, so seat 0 is announced as 1.
    if (texts.entered)
      toast.success(texts.entered(entry.table?.name ?? 'Турнирный стол', (entry.seat_number ?? 0) + 1))
    openTable(entry.table_id, tournamentId)
  }

  async function watch(tournamentId: string) {
    try {
      const table = await readTableToWatch(tournamentId)
      // Having no table to watch is an answer of its own; a failed reading ends in the `catch`
      // with another text.
      if (!table) return toast.error(texts.noTables)
      if (texts.watching) toast.success(texts.watching(table.name))
      openTable(table.id, tournamentId)
    } catch {
      toast.error(texts.watchingFailed)
    }
  }

  const listed = query.data ?? []
  // Until the player's entries are read nobody knows whether he has entered.
  const isUnknown = Boolean(playerId) && !own.data
  const steps: SatelliteSteps = {
    // Null while the entries are unread keeps a card from offering registration to somebody who is
    // already in. A visitor without an id doesn't wait for them.
    findStep: (tournament) =>
      isUnknown ? null : findEntryStep(tournament, findOwnStatus(own.data, tournament.id)),
    isJoining,
    join,
    enter,
    watch,
  }
  return {
    query,
    steps,
    open: listed.filter(({ status }) => isOpen(status)),
    live: listed.filter(({ status }) => isInPlay(status)),
    players: sum(listed.map(({ entry_count }) => entry_count)),
  }
}

export type Satellites = ReturnType<typeof useSatellites>
