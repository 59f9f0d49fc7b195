/** Where a seat is drawn: a row of the table from 1 to 3, and the column line where its card begins. */
interface CardPlace {
  row: number
  column: number
}

/** Two columns a card, so that a shorter row can stand in the middle. */
export const CARD_COLUMNS = 2

const inTheMiddle = (cards: number, columns: number, row: number): CardPlace[] =>
  Array.from({ length: cards }, (_, index) => ({
    row,
    column: columns / 2 - cards + 1 + index * CARD_COLUMNS,
  }))

/**
 * The seats of a table as they stand in the hall, seen from above: the croupier sits in the middle of the
 * upper side, seat 1 is on his left hand, and the others follow clockwise.
 */
export function placeSeats(count: number): { columns: number; places: CardPlace[] } {
  const besideCroupier = Math.round((count - 2) / 4)
  const opposite = Math.max(0, count - 2 - 2 * besideCroupier)
  const columns = CARD_COLUMNS * Math.max(4, opposite)
  const upper = inTheMiddle(2 * besideCroupier, columns, 1)
  const places = [
    ...upper.slice(besideCroupier),
    { row: 2, column: columns - CARD_COLUMNS + 1 },
    ...inTheMiddle(opposite, columns, 3).reverse(),
    { row: 2, column: 1 },
    ...upper.slice(0, besideCroupier),
  ]
  return { columns, places }
}
