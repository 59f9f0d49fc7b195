import { formatNumber } from '@/ui/text/format.ts'

/** What stands at a field whose text is too long. It isn't cut, since nobody would notice that its end is missing. */
export const refuseLength = (text: string, most: number) =>
  text.length > most ? `Не больше ${formatNumber(most)} знаков, сейчас ${formatNumber(text.length)}` : null
