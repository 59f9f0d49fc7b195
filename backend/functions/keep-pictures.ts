import { groupBy } from '../../src/core/group-by.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { callerOf, serviceClient } from './shared/client.ts'
import { keepPicture } from './shared/keep-picture.ts'
import { once } from './shared/once.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/** Each asks a stranger's server. */
const DAILY = { most: 500 }
/** The copies count as files that the caller has stored himself. */
const FILES = { most: 100_000_000, together: 10 }
/** How much the scheduler copies in a day: anybody can write new addresses without end. */
const MOST_BYTES = 1_000_000_000

/**
 * Pages show stored pictures alone. Somebody who types an address gets that of a stored copy; the scheduler has copies
 * made of what came otherwise, such as pictures from Telegram.
 */
async function keepPictures(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы добавлять изображения')
  if (!caller.accountId) {
    await removeFormer()
    return reply({ kept: await keepSome() })
  }
  const address = text((await readJson(request)).address)
  if (!URL.canParse(address)) return refuse(400, 'Это не адрес изображения')
  if (!(await hasLeft(caller, 'pictures', DAILY))) return refuse(429, 'На сегодня хватит. Загрузите файл')
  let isFull = false
  const hasRoomFor = async (bytes: number) => {
    isFull = !(await hasLeft(caller, 'files', FILES, bytes))
    return !isFull
  }
  try {
    return reply({ address: await keepPicture(address, hasRoomFor) })
  } catch (error) {
    if (isFull) return refuse(429, 'За день сохранено слишком много файлов. Продолжите завтра')
    console.warn('[keep-pictures] not kept:', (error as Error).message)
    return refuse(400, 'По этому адресу нет изображения до 5 МБ. Скачайте его и загрузите файлом')
  }
}

export default once(keepPictures)

/** What its player, club or page shows no more, or is gone with, isn't to be seen at its address either. */
async function removeFormer() {
  const files = await unwrap(serviceClient().rpc('find_former_files'))
  for (const [bucket, found] of groupBy(files, (file) => String(file.bucket_id))) {
    const { error } = await serviceClient()
      .storage.from(bucket)
      .remove(found.map(({ name }) => String(name)))
    if (error) throw error
  }
}

const isLeftFor = async (bytes: number) =>
  unwrap(serviceClient().rpc('spend_today', { p_what: 'copies', p_most: MOST_BYTES, p_amount: bytes }))

async function keepSome(): Promise<number> {
  const addresses = await unwrap(serviceClient().rpc('take_outside_pictures'))
  const kept = await Promise.all(
    addresses.map(async (before) => {
      try {
        const after = await keepPicture(before, isLeftFor)
        await unwrap(serviceClient().rpc('replace_outside_picture', { p_before: before, p_after: after }))
        return true
      } catch (error) {
        console.warn(`[keep-pictures] ${before} not kept:`, (error as Error).message)
        return false
      }
    }),
  )
  return kept.filter(Boolean).length
}
