import { beforeEach, expect, it, vi } from 'vitest'
import { loadDeviceSettings, saveDeviceSettings } from './settings.ts'

const DEFAULTS = { felt: 'green', sound: true }
const load = () => loadDeviceSettings('table', DEFAULTS)

let stored: string | null
let isFull: boolean

beforeEach(() => {
  isFull = false
  vi.stubGlobal('localStorage', {
    getItem: () => stored,
    setItem: (_: string, text: string) => {
      if (isFull) throw new Error('full')
      stored = text
    },
  })
})

it.each([
  [null, DEFAULTS],
  ['{"felt":"red","from":"a newer version"}', { felt: 'red', sound: true, from: 'a newer version' }],
  ['{"felt":', DEFAULTS],
])('reads %s', (text, settings) => {
  stored = text
  expect(load()).toEqual(settings)
  // The very same object has to come back while the text stays, since `useSyncExternalStore`
  // compares snapshots by identity.
  expect(load()).toBe(load())
})

it('holds what a full device could not store until another window has stored something', () => {
  stored = '{"felt":"red"}'
  isFull = true
  expect(() => saveDeviceSettings('table', DEFAULTS, { sound: false })).toThrow('full')
  expect(load()).toEqual({ felt: 'red', sound: false })
  // The changed text outdates what was held in memory, so the unsaved `sound: false` gives way to
  // the default.
  stored = '{"felt":"blue"}'
  expect(load()).toEqual({ felt: 'blue', sound: true })
})
