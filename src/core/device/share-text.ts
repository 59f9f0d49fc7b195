import { copyText } from '@/ui/copying/clipboard.ts'

let share: ((text: string) => void) | undefined

/** An app around the page may have a better way to pass something on than the browser. */
export function shareTextBy(app: typeof share) {
  share = app
}

/** Such an app takes texts, and may keep no files. */
export const isSharedByApp = () => Boolean(share)

interface Sharing {
  /** Opens the device's own choice of apps under this title, if it has one. */
  title?: string
  /** Said once the clipboard has taken the text. */
  done: string
}

/** Passes a text on to others; what can't be sent from here is copied. */
export async function shareText(text: string, { title, done }: Sharing) {
  if (share) return share(text)
  if (!title || !navigator.share) return void copyText(text, done)
  // Whoever closes the choice has changed his mind.
  await navigator.share({ title, text }).catch(() => undefined)
}
