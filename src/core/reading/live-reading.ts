import { hashKey, type QueryClient, type QueryKey } from '@tanstack/react-query'
import { deviceNow, startStopwatch } from '../device/clocks.ts'
import { isRefusal } from '../writing/write.ts'
import { ChangedRows, mergeRows, type NewRows, type RowWithId } from './changed-rows.ts'
import {
  type ChangedIds,
  followSubject,
  getMissedChanges,
  isHeardLate,
  LONGEST_ABSENCE_S,
  type Subject,
} from './live-changes.ts'

interface Following {
  subjects: readonly Subject[]
  gatherMs: number
  pollMs: number
  /** Whether a change of these rows has to be read. */
  concerns?(ids: string[]): boolean
}

/** A transaction counts from its beginning, and a reading may have been on its way for a while. */
const MARGIN_MS = 60_000

/** More ids than this don't fit into an address: after a large import the whole is read. */
const MOST_NAMED = 150

/** How a live query is kept current: one for each key, shared by all screens that show it. */
class LiveReading {
  #changed = new ChangedRows()
  /** How long ago everything that had changed was in the data, or known; no answer when nothing was read on this page. */
  #silence: (() => number) | undefined
  #followers = 0
  /** Reads soon; changes that come close together are read at once. */
  #readSoon: (() => void) | undefined
  /** What could not be asked or read. */
  #tryLater: (() => void) | undefined
  #stop: (() => void) | undefined

  follow(queries: QueryClient, queryKey: QueryKey, following: Following): () => void {
    this.#followers++
    this.#stop ??= this.#start(queries, queryKey, following)
    return () => {
      this.#followers--
      if (this.#followers) return
      this.#stop?.()
      this.#stop = undefined
    }
  }

  #start(queries: QueryClient, queryKey: QueryKey, { subjects, gatherMs, pollMs, concerns }: Following) {
    const joined = new Set<Subject>()
    let isLive = false
    let gathering: ReturnType<typeof setTimeout> | undefined
    let polling: ReturnType<typeof setInterval> | undefined
    let asking = 0

    const readSoon = () => {
      gathering ??= setTimeout(() => {
        gathering = undefined
        // A reading that is under way ends first: were each change to begin it anew, a busy list would stand still.
        queries.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false })
      }, gatherMs)
    }
    this.#readSoon = readSoon
    const hasChanged = (ids: ChangedIds) => {
      if (ids && concerns?.([...ids]) === false) return
      this.#changed.add(ids)
      readSoon()
    }
    /** Asks for what happened while nobody listened. */
    const catchUp = async () => {
      const sinceAsked = startStopwatch()
      // What a page kept from an earlier visit is as old as it says.
      const keptAt = queries.getQueryState(queryKey)?.dataUpdatedAt || deviceNow()
      const absence = ((this.#silence?.() ?? deviceNow() - keptAt) + MARGIN_MS) / 1000
      asking++
      try {
        // It is below zero once the device's clock was set back.
        if (absence < 0 || absence > LONGEST_ABSENCE_S) hasChanged(null)
        else for (const ids of await getMissedChanges(subjects, absence)) hasChanged(ids)
        this.#noteHeard(sinceAsked)
        isLive = joined.size === subjects.length
      } catch {
        // Unreachable as well: the next attempt asks for a longer time.
        tryLater()
      } finally {
        asking--
      }
    }
    /** Nobody tells again of what was missed, so this goes on until everything has been heard and read. */
    const tryAgain = () => {
      if (asking) return
      if (!isLive) return catchUp()
      if (this.#changed.isWaiting) return readSoon()
      clearInterval(polling)
      polling = undefined
    }
    const tryLater = () => {
      if (this.#tryLater === tryLater) polling ??= setInterval(tryAgain, pollMs)
    }
    this.#tryLater = tryLater
    const stops = subjects.map((subject) =>
      followSubject(subject, {
        changed: hasChanged,
        joined() {
          joined.add(subject)
          if (joined.size === subjects.length) catchUp()
        },
        lost: () => {
          joined.delete(subject)
          if (isLive) this.#silence = startStopwatch()
          isLive = false
          tryLater()
          // The line may have been silent for a while before it was given up.
          catchUp()
        },
      }),
    )
    // What was read on an earlier page may have changed since.
    if (this.#silence && subjects.some(isHeardLate)) catchUp()
    return () => {
      this.#readSoon = undefined
      this.#tryLater = undefined
      if (isLive) this.#silence = startStopwatch()
      for (const stop of stops) stop()
      clearTimeout(gathering)
      clearInterval(polling)
    }
  }

  #noteHeard(since: () => number) {
    if (!this.#silence || since() < this.#silence()) this.#silence = since
  }

  /** Also for changes of one's own, whose rows are known before the database tells of them. */
  noteChanged(ids: ChangedIds) {
    this.#changed.add(ids)
  }

  /** Reads the whole, or into data that is there already only the rows that changed. */
  async read<T>(
    signal: AbortSignal,
    shown: T | undefined,
    readAll: () => Promise<T>,
    readRows?: (ids: string[]) => Promise<unknown>,
    newRows?: NewRows<RowWithId>,
  ): Promise<T> {
    const sinceStart = startStopwatch()
    const { ids, done } = this.#changed.take()
    const readsRows = readRows && shown && ids && ids.length <= MOST_NAMED
    let data: T
    try {
      data = readsRows
        ? (mergeRows(shown as RowWithId[], ids, (await readRows(ids)) as RowWithId[], newRows) as T)
        : await readAll()
    } catch (error) {
      if (!isRefusal(error)) this.#tryLater?.()
      throw error
    }
    // A newer reading has begun and nobody takes this one: it has to read the same rows again.
    if (signal.aborted) return data
    done()
    if (this.#changed.isWaiting) this.#readSoon?.()
    if (!readsRows) this.#noteHeard(sinceStart)
    return data
  }
}

const readings = new Map<string, LiveReading>()

export function liveReadingOf(queryKey: QueryKey): LiveReading {
  const key = hashKey(queryKey)
  const reading = readings.get(key) ?? new LiveReading()
  readings.set(key, reading)
  return reading
}
