/*
 * Reads the automatic posts that failed for a club, newest first, each with its tournament, and
 * keeps them as a live query.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/**
 * Exported so that other code can address the same cached list.
 */
export const failedPostsKey = (clubId: string) => ['club', clubId, 'failed posts']

const readPosts = (clubId: string) =>
  unwrap(
    backendClient
      .from('club_failed_posts')
      .select('kind, reason, failed_at, tournament:tournaments(id, name)')
      .eq('clan_id', clubId)
      .order('failed_at', { ascending: false }),
  )

/** Automatic posts that the channel has refused, with the reason. */
export const useFailedPosts = (clubId: string) =>
  useLiveQuery({
    queryKey: failedPostsKey(clubId),
    queryFn: () => readPosts(clubId),
    follows: `club:${clubId}:posts`,
  })

/**
 * Derived from the query, so a change to the selected columns changes this type too.
 */
export type FailedPost = Awaited<ReturnType<typeof readPosts>>[number]
