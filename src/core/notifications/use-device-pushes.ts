/*
 * A query under the signed-in person's id holds whether this device is subscribed, and a single
 * write turns that around. Which way it goes depends on what the query last read, so its key is
 * handed to the write as `reloads`. The write returns the text to be told, and `done` passes it on
 * as it is.
 */
import { useQuery } from '@tanstack/react-query'
import { useAuth } from '../session/session.tsx'
import { useWrite } from '../writing/use-write.ts'
import { Refused } from '../writing/write.ts'
import { isPushSubscribed, isPushSupported, subscribePush, unsubscribePush } from './push-subscription.ts'

interface Texts {
  on: string
  off: string
  /** The person, or his browser, doesn't want any. */
  denied: string
  failed: string
}

/** Whether this device gets the signed-in person's pushes, and the switch for it. */
export function useDevicePushes(playerId: string | undefined, { on, off, denied, failed }: Texts) {
  const { user } = useAuth()
  const queryKey = ['push-subscription', user?.id]
  // Where pushes aren't supported the query is disabled: with nothing cached, `isOn` is false and
  // `isPending` stays true.
  const { data: isOn = false, isPending } = useQuery({
    queryKey,
    queryFn: isPushSubscribed,
    enabled: isPushSupported(),
    networkMode: 'always',
  })
  const [toggle, isBusy] = useWrite(
    async () => {
      if (!user) throw new Refused('Необходима авторизация')
      if (isOn) {
        if (!(await unsubscribePush())) throw new Refused('Устройство не отписалось. Попробуйте ещё раз')
        return off
      }
      // If it fails although permission is granted, another try may help; without permission the
      // person is told `denied`.
      if (await subscribePush(user.id, playerId)) return on
      throw new Refused(
        Notification.permission === 'granted' ? 'Устройство не подписалось. Попробуйте ещё раз' : denied,
      )
    },
    { done: (told) => told, failed, reloads: [queryKey] },
  )
  return { isOn, isPending, isBusy, toggle }
}
