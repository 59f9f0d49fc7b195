/** Whole parts as even as possible; the first ones carry what is left over, and nothing is lost. */
export const spreadEvenly = (total: number, parts: number): number[] =>
  Array.from({ length: parts }, (_, index) => Math.floor(total / parts) + (index < total % parts ? 1 : 0))
