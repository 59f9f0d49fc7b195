/*
 * Finishes a VK sign-in from the query of the address. A code is exchanged by `handleVkCallback`
 * and leads to the first screen, while an error or a failed exchange sets `failure`, whose text
 * stands for three seconds before `/auth` opens. Each navigation replaces the entry, so Back
 * doesn't return to a used code.
 */
import { useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { WaitingState } from '@/ui/States.tsx'
import { useSite } from '../site/site.ts'
import { failureText } from '../writing/write.ts'
import { clubPage, firstScreen } from './after-sign-in.ts'
import { SignInFrame } from './SignInFrame.tsx'
import { handleVkCallback } from './vk-sign-in.ts'

const READING_TIME_MS = 3000

/** Where VK sends the browser back to. */
export default function VkCallbackPage() {
  const site = useSite()
  const navigate = useNavigate()
  const [query] = useSearchParams()
  const [failure, setFailure] = useState<string | null>(null)

  useEffect(() => {
    const code = query.get('code')
    // Tested before the code: an answer with `error` and no `code` would otherwise go to `/auth`
    // without a word.
    if (query.has('error')) setFailure('VK отказал в доступе. Попробуйте другой способ входа.')
    else if (!code) navigate('/auth', { replace: true })
    else
      handleVkCallback(code, query.get('state') ?? '').then(
        ({ clubId, redirect }) => navigate(firstScreen(site, clubPage(clubId), redirect), { replace: true }),
        (error) => setFailure(failureText(error)),
      )
  }, [query, navigate, site])

  useEffect(() => {
    if (!failure) return
    const leaving = setTimeout(() => navigate('/auth', { replace: true }), READING_TIME_MS)
    return () => clearTimeout(leaving)
  }, [failure, navigate])

  if (failure) return <SignInFrame title={failure} text="Перенаправление..." />
  return <WaitingState text="// Авторизация через VK..." full />
}
