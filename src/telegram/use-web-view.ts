import { type MouseEvent, useEffect, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { entryOf } from '@/ui/dialogs/history-entry.ts'
import { closeUppermost } from '@/ui/dialogs/use-layer.ts'
import { findInMiniApp } from './addresses.ts'
import { followAccent, isInTelegram, openOutside, setBack } from './web-app.ts'

const WITHOUT_ZOOM =
  'width=device-width, initial-scale=1.0, maximum-scale=1.0, user-scalable=no, viewport-fit=cover'

/** Nothing of the page is enlarged by two fingers, as nothing else is in Telegram. */
export function useNoZoom() {
  useEffect(() => {
    const viewport = document.querySelector<HTMLMetaElement>('meta[name="viewport"]')
    if (!viewport || !isInTelegram) return
    const before = viewport.content
    viewport.content = WITHOUT_ZOOM
    return () => {
      viewport.content = before
    }
  }, [])
}

/** Telegram's own colour; undefined in a browser. */
export function useTelegramAccent() {
  const [accent, setAccent] = useState<string>()
  useEffect(() => followAccent(setAccent), [])
  return accent
}

/** Telegram's Back button leads through the pages that were open here, and from the first one to `start`. */
export function useTelegramBack(start: string | null) {
  const navigate = useNavigate()
  const { key } = useLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: each address is an entry of its own
  useEffect(() => {
    const leave = entryOf() ? () => history.back() : start && (() => navigate(start, { replace: true }))
    setBack(leave ? () => closeUppermost() || leave() : null)
  }, [key, start, navigate])
  // Other pages of the site, such as a club's panel, know nothing of this button.
  useEffect(() => () => setBack(() => history.back()), [])
}

/** Opens a place of the mini app at its top: they all have one path, so the site takes them for one page. */
export function useOpenPlace() {
  const navigate = useNavigate()
  return (place: string) => {
    navigate(place)
    window.scrollTo(0, 0)
  }
}

/** Takes what is pressed to its place in the mini app, and what lies beyond the site out of it, which stays open. */
export function useLinksInMiniApp() {
  const openPlace = useOpenPlace()
  const { search } = useLocation()
  const player = usePlayerInAddress()
  return (event: MouseEvent) => {
    const link = (event.target as Element).closest?.('a')
    if (!link?.href || event.ctrlKey || event.metaKey) return
    const address = new URL(link.href)
    const isOwn = address.origin === location.origin
    const [, playerId] = /^\/player\/([^/]+)/.exec(address.pathname) ?? []
    const place = findInMiniApp(address, search)
    // Who is open already leads on to his page.
    if (isOwn && playerId && playerId !== player.value) player.open(playerId)
    else if (isOwn && place) openPlace(place)
    else if (isInTelegram && /^https?:$/.test(address.protocol) && (!isOwn || link.target === '_blank'))
      openOutside(address.href)
    else return
    event.preventDefault()
  }
}
