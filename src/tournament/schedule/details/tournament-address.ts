import { useInAddress } from '@/core/site/in-address.ts'

/** Links in push messages carry the same name. */
export const TOURNAMENT_PARAMETER = 'tournamentId'

/** The tournament whose details are open over the page. */
export const useTournamentInAddress = () => useInAddress(TOURNAMENT_PARAMETER)
