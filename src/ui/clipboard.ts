import { toast } from './toast.ts'

/** Whether it worked: browsers refuse it on pages that came without encryption. */
export async function copyText(text: string, done = 'Скопировано'): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    toast.success(done)
    return true
  } catch {
    toast.error('Не удалось скопировать')
    return false
  }
}
