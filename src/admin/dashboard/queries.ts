/*
 * Reads the platform's figures through one cached query and derives their type from its result.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { deviceZone } from '@/core/device/time-zone.ts'
import { unwrap } from '@/core/writing/write.ts'

async function loadDashboardStats() {
  // The answer is a list, and its first row holds the figures.
  const [figures] = await unwrap(backendClient.rpc('get_site_figures', { p_zone: deviceZone() }))
  return figures
}

/** The platform in figures; `undefined` only while they are being read. */
export const useSiteFigures = () => useQuery({ queryKey: ['site-figures'], queryFn: loadDashboardStats })

/**
 * Follows the query's result, without its `undefined`.
 */
export type SiteFigures = NonNullable<ReturnType<typeof useSiteFigures>['data']>
