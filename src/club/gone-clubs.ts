interface ReadClubs {
  data: readonly { id: string }[] | undefined
  isSuccess: boolean
  fetchStatus: 'fetching' | 'paused' | 'idle'
}

/**
 * Whether a link names a club that is no longer public. Only an answer of the backend tells: the copy that a device shows
 * until then may be older than the club.
 */
export const isClubGone = ({ data, isSuccess, fetchStatus }: ReadClubs, id: string | null) =>
  Boolean(id) && isSuccess && fetchStatus === 'idle' && !data?.some((club) => club.id === id)
