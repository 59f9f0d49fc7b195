import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import type { Write } from './run-write.ts'
import { useWriter } from './use-write.ts'

/** Time to do something about what stood in its way, such as a lost connection. */
const SECOND_OFFER_MS = 60_000

interface OfferBackOptions extends Pick<Write<unknown>, 'reloads'> {
  done: string
  failed: string
}

/**
 * «Вернуть», for what somebody may have taken away by mistake: `send` brings it back. Several things may be on their way at
 * once, and what didn't get through is offered again, since nobody else has it any more.
 */
export function useOfferBack<Taken>(
  send: (taken: Taken) => Promise<unknown>,
  { failed, ...options }: OfferBackOptions,
) {
  const write = useWriter()
  const offerBack = (taken: Taken): ToastOffer => ({
    label: 'Вернуть',
    isUndo: true,
    accept: () =>
      write({
        ...options,
        send: () => send(taken),
        showFailure: (reason) =>
          reason && toast.error(failed, reason, { ...offerBack(taken), openMs: SECOND_OFFER_MS }),
      }),
  })
  return offerBack
}
