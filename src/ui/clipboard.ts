import { toast } from './toast.ts'

export async function copyText(text: string, done = 'Скопировано') {
  try {
    await navigator.clipboard.writeText(text)
    toast.success(done)
  } catch {
    toast.error('Не удалось скопировать')
  }
}
