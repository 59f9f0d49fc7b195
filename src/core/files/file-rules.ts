/** What a place takes, and what it says to anything else. */
export interface FileRules {
  /** Kinds with the ending that their stored files get. */
  kinds: Record<string, string>
  /** In bytes. */
  largest: number
  wrongKind: string
  tooLarge: string
}

export const MEGABYTE = 1024 * 1024

/** What browsers show, and what the file store takes. */
const PICTURE_KINDS = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
  'image/avif': 'avif',
  'image/gif': 'gif',
}

export const PICTURES: FileRules = {
  kinds: PICTURE_KINDS,
  largest: 5 * MEGABYTE,
  wrongKind: 'Выберите изображение',
  tooLarge: 'Максимум 5MB',
}

/** Why a file can't be taken, undefined when it can. */
export function refuseFile(file: { type: string; size: number }, rules: FileRules): string | undefined {
  if (!(file.type in rules.kinds)) return rules.wrongKind
  if (file.size > rules.largest) return rules.tooLarge
  return undefined
}

/**
 * A path that no file had before: what is stored under an address never changes, so browsers may keep it. The
 * name that the file had on somebody's device plays no part. `chance` is a number from 0 to 1.
 */
export const filePath = (folder: string, prefix: string | number, chance: number, ending: string) =>
  `${folder}/${prefix}-${chance.toString(36).slice(2)}.${ending}`
