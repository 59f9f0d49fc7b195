/*
 * Keeps the list of rating profiles in the query cache, backed by the `cms_settings` table and a
 * copy in `localStorage`. Reading prefers the table, then the local copy if reading fails, then a
 * freshly made default profile. Saving, duplicating and importing all end in `store`, whose
 * resulting list replaces the cached one without another read. Which profile is active is state of
 * the component that calls the hook, not part of what is stored.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { createLogger } from '@/core/logger.ts'
import { useAuth } from '@/core/session/session.tsx'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import type { Saved } from '../use-rating-settings.ts'
import {
  copyProfile,
  DEFAULT_PROFILE_ID,
  makeDefaultProfile,
  profileFileName,
  type RatingProfile,
  readProfile,
  readProfileFile,
  toProfileFile,
  toProfileRow,
  withProfile,
} from './rating-profiles.ts'

const log = createLogger('RatingProfiles')

const LOCAL_COPY = 'ratingProfiles'
const profilesKey = ['rating profiles']

/**
 * A device that has stored nothing yet gives an empty list; text that is not JSON throws.
 */
const readLocalCopy = (): RatingProfile[] => JSON.parse(localStorage.getItem(LOCAL_COPY) ?? '[]')

/**
 * An empty table is no error: it skips the local copy and leads straight to the default profile.
 * `mayStore` decides whether that default is also written, so that a mere reader doesn't try to.
 */
async function readProfiles(mayStore: boolean): Promise<RatingProfile[]> {
  try {
    const rows = await unwrap(
      backendClient
        .from('cms_settings')
        .select('*')
        .eq('category', 'rating_profiles')
        .order('created_at', { ascending: false }),
    )
    if (rows.length) return rows.map(readProfile)
  } catch (error) {
    log.error('Error loading profiles:', error)
    const kept = readLocalCopy()
    // An empty local copy is passed over, so the list still gets the default profile.
    if (kept.length) return kept
  }
  const profile = makeDefaultProfile(new Date(backendNow()))
  if (mayStore) await store(profile, [])
  return [profile]
}

/**
 * Upserts by `setting_key`, so saving a known id replaces its row. If that fails, the profile goes
 * into the local copy and the result still counts as a success, marked with `fallback`. Either way
 * the caller gets the list to show. An error of `localStorage` itself is passed on to the caller.
 */
async function store(profile: RatingProfile, shown: readonly RatingProfile[]) {
  try {
    await unwrap(
      backendClient
        .from('cms_settings')
        .upsert(toProfileRow(profile), { onConflict: 'setting_key' })
        .select('id'),
    )
  } catch (error) {
    log.error('Error saving profile:', error)
    // Here the list is built from the local copy, not from `shown`, so after a failed write the
    // screen shows what this device holds.
    const profiles = withProfile(readLocalCopy(), profile)
    localStorage.setItem(LOCAL_COPY, JSON.stringify(profiles))
    return { saved: { success: true, fallback: true } as Saved, profiles }
  }
  const profiles = withProfile(shown, profile)
  // The local copy follows each successful write, ready for a time when the table can't be read.
  localStorage.setItem(LOCAL_COPY, JSON.stringify(profiles))
  return { saved: { success: true } as Saved, profiles }
}

/** The platform's rating profiles. Administrators store them; what others save stays on their device. */
export function useRatingProfiles() {
  const queries = useQueryClient()
  const { isAdmin } = useAuth()
  const { data: profiles = [], isPending } = useQuery({
    queryKey: profilesKey,
    queryFn: () => readProfiles(isAdmin),
  })
  const [chosenId, setChosenId] = useState(DEFAULT_PROFILE_ID)
  // If the chosen id is not in the list, the default profile takes over. While the list is empty
  // there is no active profile.
  const activeProfile =
    profiles.find(({ id }) => id === chosenId) ?? profiles.find((profile) => profile.is_default)

  const show = (list: RatingProfile[]) => queries.setQueryData(profilesKey, list)
  const find = (id: string) => profiles.find((profile) => profile.id === id)

  async function saveProfile(profile: RatingProfile): Promise<Saved> {
    try {
      // The new `updated_at` reaches the shown list and the local copy; `toProfileRow` leaves it
      // out of the row.
      const stored = await store({ ...profile, updated_at: new Date(backendNow()).toISOString() }, profiles)
      show(stored.profiles)
      return stored.saved
    } catch (error) {
      return { success: false, error }
    }
  }

  return {
    profiles,
    activeProfile,
    isLoading: isPending,
    setActiveProfile: ({ id }: RatingProfile) => setChosenId(id),
    saveProfile,

    async deleteProfile(id: string): Promise<Saved> {
      try {
        // Checked before the request goes out. An id that isn't in the list passes this check and
        // is left to the database.
        if (find(id)?.is_default) throw new Error('Нельзя удалить профиль по умолчанию')
        const profile = backendClient.from('cms_settings').delete().eq('setting_key', id)
        // The category filter keeps an id from touching other rows of `cms_settings`, a table that
        // is not for profiles alone.
        await changedRows(profile.eq('category', 'rating_profiles'))
        const left = profiles.filter((other) => other.id !== id)
        localStorage.setItem(LOCAL_COPY, JSON.stringify(left))
        show(left)
        // Deleting the active profile moves the choice to the default one, or else to the first
        // that is left.
        if (id === chosenId) setChosenId((left.find((other) => other.is_default) ?? left[0])?.id ?? '')
        return { success: true }
      } catch (error) {
        log.error('Error deleting profile:', error)
        return { success: false, error }
      }
    },

    async duplicateProfile(id: string, name: string): Promise<Saved> {
      const source = find(id)
      if (!source) return { success: false, error: new Error('Профиль не найден') }
      // Saved like an edited profile: the copy has an id of its own, so `withProfile` appends it.
      // The choice stays where it was.
      return saveProfile(copyProfile(source, name, new Date(backendNow())))
    },

    /** Downloads the profile, and gives what the file says. */
    exportProfile(id: string) {
      const profile = find(id)
      if (!profile) return undefined
      const file = toProfileFile(profile, new Date(backendNow()))
      saveFile(profileFileName(profile.name), JSON.stringify(file, null, 2), 'application/json')
      return file
    },

    async importProfile(file: File): Promise<Saved> {
      try {
        return await saveProfile(readProfileFile(await file.text(), new Date(backendNow())))
      } catch (error) {
        log.error('Error importing profile:', error)
        // An unreadable file rejects the promise, whereas a failed save resolves with `success:
        // false`. Callers have to handle both.
        throw error
      }
    },

    reloadProfiles: () => queries.invalidateQueries({ queryKey: profilesKey }),
  }
}
