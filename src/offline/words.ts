import { plural } from '@/ui/text/format.ts'

/** What a person calls the changes that wait on his device. */
export const ACTIONS = ['действие', 'действия', 'действий'] as const

/** The words keep their form from five on. */
export const describeWaiting = (count: number) =>
  `${count} ${plural(Math.min(count, 5), ACTIONS)} ожидает синхронизации`
