import { toast } from '../feedback/toast.ts'

/** Whether it worked: browsers refuse it on pages that came without encryption. `null` says nothing about success. */
export async function copyText(text: string, done: string | null = 'Скопировано'): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    if (done) toast.success(done)
    return true
  } catch {
    toast.error('Не удалось скопировать')
    return false
  }
}
