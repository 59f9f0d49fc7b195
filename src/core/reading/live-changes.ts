import { backendClient } from '../backend/backend-client.ts'
import { getStoredSession } from '../backend/stored-session.ts'
import { unwrap } from '../writing/write.ts'
import { channelOf, shortSubject } from './feeds.ts'
import { followChanges } from './live-channel.ts'

/**
 * What can change below a tournament, a club, a player …; the database tells everybody in `live_changes`, and in
 * `own_changes` what not everybody may hear: `own` is for one player or account alone, `admin` for administrators, and what
 * concerns a hidden club for its people.
 */
export type Subject =
  | `admin:${'tournaments' | 'players'}`
  | 'tournaments:published'
  | 'players:all'
  | `tournament:${string}:${'record' | 'clock' | 'entries' | 'counts' | 'queue' | 'knockouts' | 'bounties' | 'levels' | 'payouts' | 'results' | 'announcements'}`
  | `club:${string}:${'record' | 'tournaments' | 'members' | 'staff' | 'invitations' | 'content' | 'rating' | 'pushes' | 'posts'}`
  | `online:${'all' | 'tables' | 'hands' | 'credits' | 'wallets' | 'bans'}`
  | `online:${string}:${'record' | 'entries' | 'play'}`
  | `player:${string}:${'record' | 'entries' | 'queue' | 'results' | 'online'}`
  | `page:${string}:${'content' | 'seo'}`
  | `own:${string}:${'clubs' | 'invitations' | 'wallet' | 'tickets' | 'voice'}`
  | `settings:${string}:record`
  | `integrations:${string}:record`
  | 'site:gallery'

/** The rows that changed, null when they were too many to name. */
export type ChangedIds = string[] | null

interface SubjectFollower {
  changed(ids: ChangedIds): void
  /** Changes are heard from now on; those before it were not. */
  joined(): void
  /** The connection is gone; the client goes on trying. */
  lost(): void
}

/** Few visitors stay until something changes, so they are connected late, and then told what they missed. A clock can't wait. */
const VISITORS_WAIT_MS = 15_000
export const isHeardLate = (subject: Subject) => !getStoredSession() && !/^(tournament|online):/.test(subject)

/** One channel for all that screens follow of a tournament, a club, a player. Call the result to stop. */
export function followSubject(subject: Subject, follower: SubjectFollower): () => void {
  const names: unknown[] = [subject, shortSubject(subject)]
  const { name, feeds } = channelOf(subject)
  return followChanges(
    name,
    feeds,
    {
      joined: () => follower.joined(),
      lost: () => follower.lost(),
      changed({ new: row }) {
        if (names.includes(row.subject)) follower.changed((row.ids as ChangedIds | undefined) ?? null)
      },
    },
    isHeardLate(subject) ? VISITORS_WAIT_MS : undefined,
  )
}

interface Question {
  subjects: readonly Subject[]
  seconds: number
  answer: (changes: ChangedIds[]) => void
  fail: (error: unknown) => void
}

/** How long the database remembers. */
export const LONGEST_ABSENCE_S = 9 * 60
const GATHER_QUESTIONS_MS = 30

let questions: Question[] = []

async function askAll() {
  const asked = questions
  questions = []
  try {
    const changes = await unwrap(
      backendClient.rpc('get_live_changes', {
        p_subjects: [...new Set(asked.flatMap(({ subjects }) => subjects))],
        p_seconds: Math.max(...asked.map(({ seconds }) => seconds)),
      }),
    )
    for (const { subjects, answer } of asked)
      answer(
        changes.filter(({ subject }) => subjects.includes(subject as Subject)).map(({ ids }) => ids ?? null),
      )
  } catch (error) {
    for (const { fail } of asked) fail(error)
  }
}

/** What changed in the last seconds. All screens that ask at the same moment share one request. */
export function getMissedChanges(subjects: readonly Subject[], seconds: number): Promise<ChangedIds[]> {
  if (!questions.length) setTimeout(askAll, GATHER_QUESTIONS_MS)
  return new Promise((answer, fail) => {
    questions.push({ subjects, seconds: Math.ceil(seconds), answer, fail })
  })
}
