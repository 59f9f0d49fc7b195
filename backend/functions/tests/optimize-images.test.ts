/*
 * Checks that `optimize-images` makes a smaller WebP copy of a gallery picture and puts its
 * address where the old one was shown, and that it explains each refusal. Both tests upload
 * through `store` and call the function through `optimize`, as the administrator unless another
 * client is given.
 */
import { readFile } from 'node:fs/promises'
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, signIn, close } = await startTestBackend()
afterAll(close)
const [admin, owner] = await Promise.all([signIn('admin'), signIn('owner')])
const photo = await readFile('public/demo/hall.jpg')

const store = async (path: string, content: Buffer) => {
  const options = { contentType: 'image/jpeg' }
  const { error } = await admin.storage.from('gallery').upload(path, content, options)
  expect(error).toBeNull()
}
/**
 * Returns either the result or the text of the error, so a refusal can be compared directly.
 */
const optimize = async (path: string, by = admin) => {
  const { data, error } = await by.functions.invoke('optimize-images', { body: { bucket: 'gallery', path } })
  return error ? (await error.context.json()).error : data
}

it('stores a smaller copy and shows it wherever the picture stood', async () => {
  await store('gallery/hall.jpg', photo)
  const before = admin.storage.from('gallery').getPublicUrl('gallery/hall.jpg').data.publicUrl
  const { data: row } = await admin
    .from('cms_gallery')
    .insert({ title: 'Зал', image_url: before })
    .select('id')
    .single()
  const { success, optimizedUrl, originalSize, optimizedSize } = await optimize('gallery/hall.jpg')
  expect(success).toBe(true)
  expect(optimizedSize).toBeLessThan(originalSize)
  // Reads as a visitor, so the new address has to be in the row that the public sees.
  const shown = await clients.visitor
    .from('cms_gallery')
    .select('image_url')
    .eq('id', String(row?.id))
    .single()
  expect(shown.data?.image_url).toBe(optimizedUrl)
  const picture = await fetch(optimizedUrl)
  expect(picture.headers.get('content-type')).toBe('image/webp')
  // The reported size must be that of the file really served.
  expect((await picture.arrayBuffer()).byteLength).toBe(optimizedSize)
})

it('says why it can’t', async () => {
  // The first 500 bytes of a JPEG are too few to decode, though the upload itself succeeds.
  await store('gallery/broken.jpg', photo.subarray(0, 500))
  expect(await optimize('gallery/broken.jpg')).toBe('Изображение не читается')
  expect(await optimize('gallery/gone.jpg')).toBe('Такого изображения нет')
  // A path that leads out of the bucket gets the same answer as a missing picture.
  expect(await optimize('../legal-docs/offer.png')).toBe('Такого изображения нет')
  expect(await optimize('gallery/hall.jpg', owner)).toMatch(/администратор/)
})
