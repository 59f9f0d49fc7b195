/*
 * Each refused name breaks one rule and passes those checked before it: «admin» has a good length
 * and spelling, and fails only as reserved.
 */
import { expect, test } from 'vitest'
import { cleanSubdomain, validateSubdomain } from './subdomain.ts'

test.each([
  ['', null],
  ['ab', 'Минимум 3 символа'],
  ['a'.repeat(33), 'Максимум 32 символа'],
  ['-ace', 'Только латинские буквы, цифры и дефис'],
  ['ace-', 'Только латинские буквы, цифры и дефис'],
  ['admin', 'Зарезервированное имя'],
  ['ace-1', null],
])('%j as a subdomain: %s', (name, fault) => {
  expect(validateSubdomain(name)).toBe(fault)
})

// Capitals are lowered before other signs are dropped; the other way round «ylub» would be left.
test('what is typed becomes a name', () => {
  expect(cleanSubdomain('My Club!')).toBe('myclub')
})
