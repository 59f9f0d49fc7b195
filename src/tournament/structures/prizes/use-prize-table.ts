import { useState } from 'react'
import type { Message } from '@/core/writing/messages.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { useLasting } from '@/ui/dialogs/left.ts'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { findField } from '../../record/attendance.ts'
import { calculateRatings } from '../../record/calculate-ratings.ts'
import { confirmRecount } from '../../record/confirm-recount.ts'
import { calculateRpsPool } from '../../record/money.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { isFinished } from '../../record/statuses.ts'
import { usePayoutWriter } from '../actions.ts'
import { type PrizeData, prizesKey } from '../queries.ts'
import { confirmShares } from './confirm-shares.ts'
import type { PayoutPlace } from './payouts.ts'
import { defaultPrizes, type PrizePlace, sameShares, splitPool, toPrizePlaces } from './prize-structure.ts'

interface Draft {
  places: PrizePlace[]
  /** The stored rows that it was made from. */
  from: PayoutPlace[]
}

/**
 * The table that a director has made or, without one, the usual one, which follows the field; and its editing.
 * `saved` is said once so many places are stored; none, when the table follows the field again.
 */
export function usePrizeTable(data: PrizeData, saved: (places: number) => Message) {
  const { tournament, registrations, payouts } = data
  const [draft, setDraft] = useLasting<Draft | undefined>(`prizes ${tournament.id}`, undefined)

  const isOver = isFinished(tournament.status)
  const entrants = findField(tournament.status, registrations).length
  const pool = calculateRpsPool(tournament, registrations, usePointsPerRouble(tournament))
  const usual = (places?: number) => defaultPrizes(entrants, pool, places)
  const isFollowing = payouts.length === 0
  const shown = isFollowing ? usual() : toPrizePlaces(payouts, pool)

  const { replacePayouts, latestOf } = usePayoutWriter(prizesKey)
  const [sent, setSent] = useState<Draft>()
  const [store, isStoring] = useWrite(
    async (pressed: Draft) => {
      const shares = pressed.places.map(({ place, percentage }) => ({ place, percentage }))
      await replacePayouts(tournament.id, shares, pressed.from)
      // What was typed meanwhile is for the next press.
      setDraft((now) => (now === pressed ? undefined : now))
      return shares.length
    },
    { done: saved, failed: 'Не удалось сохранить структуру призового фонда' },
  )
  const isSent = isStoring && (!draft || draft === sent)
  useUnsavedWork(Boolean(draft) && !isSent)
  const [recount, isCounting] = useWrite(
    async () => {
      if (!(await confirmRecount(tournament))) return undefined
      await calculateRatings({ tournament_id: tournament.id })
      return 'Рейтинги обновлены'
    },
    { done: (text) => text, failed: 'Рейтинги не пересчитаны' },
  )

  return {
    entrants,
    pool,
    isFollowing,
    /** What is being edited, otherwise what is stored or usual. */
    places: draft ? splitPool(draft.places, pool) : shown,
    isOver,
    isEdited: Boolean(draft),
    /** Somebody else has stored another table meanwhile. */
    isOutdated: draft && !isStoring && !sameShares(latestOf(draft.from), latestOf(payouts)),
    /** What stands there is being stored. */
    isStoring: isSent,
    /** Once it is over, points follow only when they are counted again. */
    isCounted: !tournament.is_recount_due,
    recount,
    isCounting,
    /** Whether the table follows the field can't be changed now. */
    isLocked: isOver || isStoring || Boolean(draft) || !shown.length,
    usual,
    edit: (places = shown) => setDraft({ places, from: draft?.from ?? payouts }),
    /** Begins anew from what is stored now. */
    reload: () => setDraft({ places: shown, from: payouts }),
    discard: () => setDraft(undefined),
    async save() {
      if (!draft || !(await confirmShares(draft.places))) return
      setSent(draft)
      store(draft)
    },
    /** Switched off, the table stays as it is, whoever registers. */
    async follow(isOn: boolean) {
      const question = {
        title: 'Вернуть автоматический расчёт?',
        text: 'Проценты, заданные вручную, сменит обычная таблица для этого числа игроков.',
        action: 'Вернуть',
      }
      if (!isOn || (await confirm(question))) store({ places: isOn ? [] : shown, from: payouts })
    },
  }
}

export type PrizeTableState = ReturnType<typeof usePrizeTable>
