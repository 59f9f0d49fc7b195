import { Textarea } from '@mantine/core'
import { notifications } from '@mantine/notifications'
import { toast } from '@/ui/feedback/toast.ts'

/** Where browsers refuse to copy, the text stays on the screen until it has been taken by hand. */
export async function copyOrShow(text: string, done: [title: string, text: string]) {
  try {
    await navigator.clipboard.writeText(text)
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
