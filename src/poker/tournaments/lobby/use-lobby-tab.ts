import { useFilterInAddress } from '@/core/site/filter-in-address.ts'

/** «Игроки (12)» */
export const named = (label: string, count: number | undefined) => (count ? `${label} (${count})` : label)

/** The open part of a lobby; another than the first stands in the address. */
export function useLobbyTab() {
  const [part, choose] = useFilterInAddress('part')
  return [part ?? 'satellites', (id: string) => choose(id === 'satellites' ? null : id)] as const
}
