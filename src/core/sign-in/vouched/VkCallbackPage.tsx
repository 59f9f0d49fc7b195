/*
 * Finishes a VK sign-in from the `code` and `state` in the address, then goes on through
 * `signInAddress`. One effect handles the answer and either leaves or records a failure; the
 * second shows that failure for three seconds before leaving too.
 */
import { useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { failureText } from '../../writing/write.ts'
import { clubPage } from '../after-sign-in.ts'
import { signInAddress } from '../next-page.ts'
import { SignInFrame } from '../SignInFrame.tsx'
import { handleVkCallback, readPageOfState } from './vk-sign-in.ts'

const READING_TIME_MS = 3000

/** Where VK sends the browser back to. The sign-in page leads on from there. */
export default function VkCallbackPage() {
  const navigate = useNavigate()
  const [query] = useSearchParams()
  const [failure, setFailure] = useState<string | null>(null)
  const state = query.get('state') ?? ''
  // A string or null, so it compares by value and doesn't restart the effect below on each render.
  // That matters because `handleVkCallback` uses up the stored state, and a second run would be
  // refused.
  const next = readPageOfState(state)

  useEffect(() => {
    const code = query.get('code')
    // Replacing the history entry keeps Back from returning to this address with its used code.
    const leave = (page: string | null | undefined) => navigate(signInAddress(page), { replace: true })
    if (query.has('error')) setFailure('VK отказал в доступе. Попробуйте другой способ входа.')
    else if (!code) leave(next)
    else
      handleVkCallback(code, state).then(
        (clubId) => leave(next ?? clubPage(clubId)),
        (error) => setFailure(failureText(error)),
      )
  }, [query, navigate, state, next])

  useEffect(() => {
    if (!failure) return
    const leaving = setTimeout(() => navigate(signInAddress(next), { replace: true }), READING_TIME_MS)
    return () => clearTimeout(leaving)
  }, [failure, next, navigate])

  if (failure) return <SignInFrame title={failure} text="Перенаправление..." />
  return <WaitingState text="// Авторизация через VK..." full />
}
