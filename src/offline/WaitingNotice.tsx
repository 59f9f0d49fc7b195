/*
 * Shows the bar only while the device is offline and at least one change waits. Otherwise the
 * component returns false, which React renders as nothing, so being offline with an empty queue
 * goes unmentioned here.
 */
import { NoticeBar } from '@/core/shell/notices/NoticeBar.tsx'
import { useNetworkStatus } from '@/core/shell/notices/use-network-status.ts'
import { useOfflineActions } from './offline-actions.ts'
import { describeWaiting } from './words.ts'

/** On every screen: what was done without a connection is kept. */
export function WaitingNotice() {
  const { isOnline } = useNetworkStatus()
  const { pendingActionsCount: pending } = useOfflineActions()
  return (
    !isOnline &&
    pending > 0 && (
      <NoticeBar isShown isOnline={isOnline}>
        Оффлайн-режим · {describeWaiting(pending)}
      </NoticeBar>
    )
  )
}
