/*
 * Reads and writes the gallery table for its editors; after a write, the caller reloads
 * `GALLERY_KEY`.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables, TablesInsert } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'

/** A picture of the platform's gallery, shown or hidden. */
export type CmsGalleryItem = Tables<'cms_gallery'>

/**
 * Shared by the query and the writes: a different key in either would leave the list stale.
 */
export const GALLERY_KEY = ['gallery']

/** All pictures, for their editors; visitors see those of `useSiteGallery`. */
export const useGalleryItems = () =>
  useLiveQuery({
    queryKey: GALLERY_KEY,
    // Pictures with the same `display_order` come newest first, and the id settles what is still
    // equal, so the order doesn't jump between reads.
    queryFn: () =>
      unwrap(
        backendClient
          .from('cms_gallery')
          .select('*')
          .order('display_order')
          .order('created_at', { ascending: false })
          .order('id'),
      ),
    follows: 'site:gallery',
  })

/**
 * An upsert: a picture whose id already exists replaces that row's values, and one without an id
 * is inserted.
 */
export const addPictures = (pictures: TablesInsert<'cms_gallery'>[]) =>
  changedRows(backendClient.from('cms_gallery').upsert(pictures))

/**
 * Touches the columns in `changes` and no others.
 */
export const changePicture = (id: string, changes: Partial<CmsGalleryItem>) =>
  changedRows(backendClient.from('cms_gallery').update(changes).eq('id', id))
