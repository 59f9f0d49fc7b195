/*
 * Walks through one sequence of clauses from several lists and compares the numbers with the
 * expected ones. It covers lists that count on together, a list that restarts, a separate series
 * and an unknown list.
 */
import { expect, it } from 'vitest'
import { createNumbering, type ListLevel } from './clause-numbers.ts'

const level = (text: string, format = 'decimal', isDecimal = false): ListLevel => ({
  start: 1,
  format,
  text,
  isDecimal,
})

it('numbers clauses as Word shows them', () => {
  const levels = [level('%1.', 'upperRoman'), level('%1.%2.', 'decimal', true), level('%3)', 'russianLower')]
  const contract = { series: 'contract', levels, restarts: [] }
  const numberOf = createNumbering(
    new Map([
      ['1', contract],
      ['2', contract],
      ['3', { ...contract, restarts: [[0, 1]] }],
      ['4', { series: 'other', levels, restarts: [] }],
    ]),
  )
  // Each entry is a list and a level counted from 0. '2.2' follows '1.2' with «б)» because both
  // lists share a series. The first '3.0' restarts at «I.», the second goes on to «II.».
  const clauses = ['1.0', '1.1', '1.1', '1.2', '2.2', '1.0', '2.1', '3.0', '3.0', '4.1', '9.0']
  const numbers = clauses.map((clause) => {
    const [list = '', level] = clause.split('.')
    return numberOf(list, Number(level))
  })
  // The trailing space comes from '9.0': there is no such list, so its number is empty.
  expect(numbers.join(' ')).toBe('I. 1.1. 1.2. а) б) II. 2.1. I. II. 1.1. ')
})
