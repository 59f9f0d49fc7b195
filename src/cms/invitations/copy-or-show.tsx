import { Textarea } from '@mantine/core'
import { notifications } from '@mantine/notifications'
import { toast } from '@/ui/feedback/toast.ts'

const toBlob = (text: string, type: string) => new Blob([text], { type })

/**
 * Copies a text, formatted as well where there is `html` for it. Where browsers refuse to copy, the text stays on the screen
 * until it has been taken by hand.
 */
export async function copyOrShow(text: string, done: [title: string, text: string], html?: string) {
  try {
    // Each program takes the one that it understands.
    if (html && globalThis.ClipboardItem)
      await navigator.clipboard.write([
        new ClipboardItem({
          'text/plain': toBlob(text, 'text/plain'),
          'text/html': toBlob(html, 'text/html'),
        }),
      ])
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
