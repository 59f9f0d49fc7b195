import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import type { runWrite, Write } from './run-write.ts'
import { useWriter } from './use-write.ts'

/** Time to do something about what stood in its way, such as a lost connection. */
export const SECOND_OFFER_MS = 60_000

interface OfferBackOptions extends Pick<Write<unknown>, 'reloads'> {
  done: string
  failed: string
}

/** The way back by `write`. What didn't get through is offered again, since nobody else knows how it was. */
export function offerAgain<T>(
  label: string,
  run: (write: Write<T>) => ReturnType<typeof runWrite<T>>,
  { failed, ...write }: Write<T> & { failed: string },
): ToastOffer {
  const offer: ToastOffer = {
    label,
    isUndo: true,
    accept: () =>
      run({
        ...write,
        showFailure: (reason) => reason && toast.error(failed, reason, { ...offer, openMs: SECOND_OFFER_MS }),
      }),
  }
  return offer
}

/**
 * «Вернуть», for what somebody may have taken away by mistake: `send` brings it back. Several things may be on their way at
 * once.
 */
export function useOfferBack<Taken>(send: (taken: Taken) => Promise<unknown>, options: OfferBackOptions) {
  const write = useWriter()
  return (taken: Taken) => offerAgain('Вернуть', write, { ...options, send: () => send(taken) })
}
