/*
 * Two live reads for the clubs' pages: a short list of tournaments to come and the members of one
 * club. Each names the channel it follows, and the members' read grows with the limit that the
 * caller passes.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

const SHOWN_TOURNAMENTS = 5

/** The city's next tournaments, whichever clubs play them. */
export const useNextTournaments = () =>
  useLiveQuery({
    queryKey: ['next-tournaments'],
    queryFn: () =>
      unwrap(
        backendClient
          .from('tournaments')
          .select('id, name, status, start_time, participation_fee, buy_in, club:clans(name)')
          .is('is_on_portal', true)
          .eq('is_to_come', true)
          .order('start_time')
          .limit(SHOWN_TOURNAMENTS),
      ),
    follows: 'tournaments:published',
    gatherMs: 5000,
  })

export const MEMBERS_PAGE = 50

/** A club's members with their rating and what they are in its family, those who have been there longest first. */
export const useMembers = (clubId: string, limit: number) =>
  useLiveQuery({
    queryKey: ['club', clubId, 'members in short', limit],
    // The limit is part of the query key, so a higher one is a new query; keepPreviousData leaves
    // the shorter list on screen until it answers. Ordering by id after joined_at settles the
    // order of members who joined at the same moment.
    queryFn: () =>
      readAllRows(
        () =>
          backendClient
            .from('clan_members')
            .select('id, hierarchy_role, player:players(id, name, avatar_url, elo_rating)')
            .eq('clan_id', clubId)
            .order('joined_at')
            .order('id'),
        limit,
      ),
    placeholderData: keepPreviousData,
    follows: `club:${clubId}:members`,
    gatherMs: 2000,
  })
