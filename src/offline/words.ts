import { counted } from '@/ui/text/format.ts'

/** What a person calls the changes that wait on his device. */
export const ACTIONS = ['действие', 'действия', 'действий'] as const

export const describeWaiting = (count: number) =>
  `${counted(count, ['действие ожидает', 'действия ожидают', 'действий ожидают'])} синхронизации`
