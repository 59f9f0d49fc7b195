/** The whole number that a typed text begins with, 0 when it begins with none: «12.5» is 12. */
export const wholeNumber = (typed: string | number) => Number.parseInt(String(typed), 10) || 0
