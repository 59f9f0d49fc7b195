import { Textarea } from '@mantine/core'
import { notifications } from '@mantine/notifications'
import { toast } from '@/ui/feedback/toast.ts'

/** Each program takes the one that it understands. */
const copyBoth = (text: string, html: string) =>
  navigator.clipboard.write([
    new ClipboardItem({
      'text/plain': new Blob([text], { type: 'text/plain' }),
      'text/html': new Blob([html], { type: 'text/html' }),
    }),
  ])

/**
 * Copies a text, formatted as well where there is `html` for it. Where browsers refuse to copy, the text stays on the screen
 * until it has been taken by hand.
 */
export async function copyOrShow(text: string, done: [title: string, text: string], html?: string) {
  try {
    if (html && globalThis.ClipboardItem) await copyBoth(text, html)
    else await navigator.clipboard.writeText(text)
    toast.success(...done)
  } catch {
    notifications.show({
      id: 'text to copy',
      color: 'gray',
      autoClose: false,
      withBorder: true,
      title: 'Информация',
      message: (
        <Textarea
          aria-label="Текст для копирования"
          readOnly
          rows={4}
          value={text}
          onFocus={(event) => event.currentTarget.select()}
        />
      ),
    })
  }
}
