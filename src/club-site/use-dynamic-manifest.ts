import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type AppContent, buildManifest, type ClubApp, findAppIcon, servedManifest } from './app-manifest.ts'

/** This browser installs a page only when its manifest came from the server. */
const isYandexBrowser = () => /yabrowser/i.test(navigator.userAgent)

async function readAppContent(clubId: string): Promise<AppContent> {
  const rows = await unwrap(
    backendClient
      .from('club_content')
      .select('content_key, content_value')
      .eq('clan_id', clubId)
      .eq('content_type', 'pwa')
      .eq('is_active', true),
  )
  return Object.fromEntries(rows.map((row) => [row.content_key, row.content_value]))
}

/** What a club has set for its app. */
export const useAppContent = (clubId: string | undefined) =>
  useQuery({
    queryKey: ['club', clubId, 'app content'],
    queryFn: () => readAppContent(clubId ?? ''),
    enabled: Boolean(clubId),
  })

const keepOne = (selector: string, create: () => HTMLElement) => {
  const found = document.head.querySelector<HTMLElement>(selector)
  if (found) return found
  const created = create()
  document.head.append(created)
  return created
}

const link = (rel: string) =>
  keepOne(`link[rel="${rel}"]`, () =>
    Object.assign(document.createElement('link'), { rel }),
  ) as HTMLLinkElement

const meta = (name: string) =>
  keepOne(`meta[name="${name}"]`, () =>
    Object.assign(document.createElement('meta'), { name }),
  ) as HTMLMetaElement

/** Sets an attribute until the result is called. */
function lend(element: HTMLElement, name: string, value: string) {
  const before = element.getAttribute(name) ?? ''
  element.setAttribute(name, value)
  return () => element.setAttribute(name, before)
}

/** The page's manifest is this one until the result is called. */
function applyRuntimeManifest(manifest: object) {
  const address = URL.createObjectURL(new Blob([JSON.stringify(manifest)], { type: 'application/json' }))
  const giveBack = lend(link('manifest'), 'href', address)
  return () => {
    giveBack()
    URL.revokeObjectURL(address)
  }
}

/** While a club's page is open, the browser installs the club's app in place of the site's. Gives the app's name. */
export function useDynamicManifest(app: ClubApp): string | undefined {
  const { clubId, clubName, primaryColor, logoUrl, startUrl } = app
  const { data: content, isPending } = useAppContent(clubId)
  const isReady = Boolean(clubName) && !(clubId && isPending)
  useEffect(() => {
    if (!isReady) return
    const club = { clubId, clubName, primaryColor, logoUrl, startUrl }
    const manifest = buildManifest(club, content ?? {}, location.origin)
    const icon = findAppIcon(club, content ?? {}, location.origin)
    const giveBack = [
      lend(meta('theme-color'), 'content', primaryColor),
      icon && lend(link('apple-touch-icon'), 'href', icon),
      isYandexBrowser()
        ? lend(link('manifest'), 'href', servedManifest(clubId))
        : applyRuntimeManifest(manifest),
    ]
    return () => {
      for (const undo of giveBack) if (undo) undo()
    }
  }, [isReady, clubId, clubName, primaryColor, logoUrl, startUrl, content])
  return isReady ? content?.pwa_name || clubName : undefined
}
