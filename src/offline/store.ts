import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import { createLogger } from '@/core/logger.ts'
import { OFFLINE_DB_NAME } from '@/core/writing/device-queue.ts'
import { Refused } from '@/core/writing/write.ts'
import type { OfflineAction } from './action.ts'
import { readWaitingCopy } from './waiting-copy.ts'

const log = createLogger('OfflineStore')

const VERSION = 1

/** What a screen last read, for a time without connection. */
interface KeptReading {
  account_id: string
  /** The query's key as text. */
  query: string
  /** In milliseconds. */
  read_at: number
  /** As JSON. */
  data: string
}

interface OfflineDb extends DBSchema {
  /** Numbered as they come: a clock that is set back must not change their order. */
  offline_actions: { key: number; value: OfflineAction; indexes: { id: string } }
  readings: { key: [string, string]; value: KeptReading; indexes: { read_at: number } }
}

/** The oldest readings give way to new ones, as long as no screen shows them. */
const MOST_READINGS = 500

let opening: Promise<IDBPDatabase<OfflineDb>> | undefined

/** One connection for the life of the page; opened anew after the browser has closed it. */
function openOfflineDb(): Promise<IDBPDatabase<OfflineDb>> {
  const forget = () => {
    opening = undefined
  }
  opening ??= openDB<OfflineDb>(OFFLINE_DB_NAME, VERSION, {
    upgrade(db) {
      const actions = db.createObjectStore('offline_actions', { autoIncrement: true })
      actions.createIndex('id', 'id', { unique: true })
      db.createObjectStore('readings', { keyPath: ['account_id', 'query'] }).createIndex('read_at', 'read_at')
      // There may have been a database that the browser has thrown away.
      for (const action of readWaitingCopy()) actions.add(action)
    },
    terminated() {
      forget()
      openOfflineDb()
    },
    // Another window signs out, or opens a newer version of the application.
    blocking: (_current, _blocked, event) => {
      ;(event.target as IDBDatabase).close()
      forget()
    },
  })
  opening.catch(forget)
  return opening
}

/** Reads and clean-ups go without the store when the browser refuses it. */
async function attempt<T>(failed: string, work: (db: IDBPDatabase<OfflineDb>) => Promise<T>) {
  try {
    return await work(await openOfflineDb())
  } catch (error) {
    log.warn(failed, error)
    return undefined
  }
}

/** What this device keeps for times without connection. Only `queueAction` fails: a lost change has to be told. */
export const OfflineStore = {
  async queueAction(action: OfflineAction): Promise<void> {
    const add = async () => {
      await (await openOfflineDb()).add('offline_actions', action)
    }
    try {
      // Changes go before readings when there is little room.
      await add().catch(() => OfflineStore.clearReadings().then(add))
    } catch (error) {
      log.error('Failed to queue action:', error)
      throw new Refused('Нет связи, а браузер не даёт места, чтобы сохранить действие на устройстве')
    }
  },

  /** Everybody's, oldest first, those that were refused among them. Undefined when the browser doesn't give them out. */
  getActions: (): Promise<OfflineAction[] | undefined> =>
    attempt('Failed to get pending actions:', (db) => db.getAll('offline_actions')),

  /** Those that have arrived go; a refused one stays with the reason, until somebody has read it. */
  settleActions: (outcomes: ReadonlyMap<string, { refusal?: string }>) =>
    attempt('Failed to settle actions:', async (db) => {
      const { store, done } = db.transaction('offline_actions', 'readwrite')
      for (const [id, { refusal }] of outcomes) {
        const cursor = await store.index('id').openCursor(id)
        if (refusal) cursor?.update({ ...cursor.value, refusal })
        else cursor?.delete()
      }
      await done
    }),

  /** What was done by a time that the device had guessed gets the right one. */
  settleGuessed: (correct: (guessed: OfflineAction[]) => OfflineAction[]) =>
    attempt('Failed to correct times:', async (db) => {
      const { store, done } = db.transaction('offline_actions', 'readwrite')
      const guessed = (await store.getAll()).filter(({ isTimeGuessed }) => isTimeGuessed)
      for (const { isTimeGuessed: _, ...action } of correct(guessed)) {
        const key = await store.index('id').getKey(action.id)
        store.put(action, key)
      }
      await done
    }),

  getReading: (accountId: string, query: string) =>
    attempt('Failed to get a reading:', (db) => db.get('readings', [accountId, query])),

  /** `inUse` are the queries that are on screen. */
  keepReading: (reading: KeptReading, inUse: ReadonlySet<string>) =>
    attempt('Failed to keep a reading:', async (db) => {
      const { store, done } = db.transaction('readings', 'readwrite')
      await store.put(reading)
      const oldestFirst = await store.index('read_at').getAllKeys()
      for (const key of oldestFirst.slice(0, -MOST_READINGS)) if (!inUse.has(key[1])) store.delete(key)
      await done
    }),

  /** What was kept for whoever used the device before. */
  forgetOthers: (accountId: string) =>
    attempt('Failed to clear readings:', async (db) => {
      const { store, done } = db.transaction('readings', 'readwrite')
      for (const key of await store.getAllKeys()) if (key[0] !== accountId) store.delete(key)
      await done
    }),

  clearReadings: () => attempt('Failed to clear readings:', (db) => db.clear('readings')),
}
