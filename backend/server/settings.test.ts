import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it } from 'vitest'
import { isSetting, readAsMeant } from './setting-kinds.ts'
import { readSettingsFile } from './settings-file.ts'

const folder = mkdtempSync(join(tmpdir(), 'tavrello-settings-'))
afterAll(() => rmSync(folder, { recursive: true }))

const readFile = (content: string | Buffer) => {
  const file = join(folder, 'settings')
  writeFileSync(file, content)
  const { written, faults } = readSettingsFile(file)
  return { written, faults: faults.map((fault) => fault.replace(`${file}`, 'it')) }
}

const read = (name: string, text: string) => {
  const environment = { [name]: text }
  readAsMeant(environment)
  return environment[name]
}

it.each([
  ['EMAIL_CONFIRMATION', 'true', 'on'],
  ['DEMO', 'No', 'off'],
  ['PLATFORM_DOMAIN', 'https://Platform.Example/', 'platform.example'],
  ['PORTAL_DOMAIN', 'клубы.рф', 'xn--90ard6a3b.xn--p1ai'],
  ['SITE_URL', 'platform.example; localhost:4000', 'https://platform.example http://localhost:4000'],
  ['BACKEND_URL', 'http://backend:8000/', 'http://backend:8000'],
  ['TELEGRAM_COMMUNITY', '@tavrello', 'https://t.me/tavrello'],
  ['GAME_SERVER_URL', 'https://tables.example/ws/poker', 'wss://tables.example/ws/poker'],
  ['VAPID_SUBJECT', 'you@platform.example', 'mailto:you@platform.example'],
  [
    'DATABASE_URL',
    'postgres://u:p%40@host:5432/db?sslmode=no-verify',
    'postgres://u:p%40@host:5432/db?sslmode=no-verify',
  ],
  ['DATABASE_URL', 'postgres://u:a@b:c/d#e?f%@host/db', 'postgres://u:a%40b%3Ac%2Fd%23e%3Ff%25@host/db'],
  ['DATABASE_URL', 'postgres:///db?host=/run/postgresql', 'postgres:///db?host=/run/postgresql'],
])('reads %s=%s as it is meant, and the same again', (name, typed, meant) => {
  expect(read(name, typed)).toBe(meant)
  expect(read(name, meant)).toBe(meant)
})

it.each([
  ['PORT', '70000'],
  ['DEMO', 'maybe'],
  ['BACKEND_URL', 'foo'],
  ['MAIL_WEBHOOK_URL', 'https://name:secret@mail.example/send'],
  ['PLATFORM_DOMAIN', 'platform.example, portal.example'],
  ['SERVER_ADDRESS', 'platform.example'],
  ['DATABASE_URL', 'localhost/tavrello'],
  ['HANDS_KEPT_DAYS', 'a year'],
  ['VAPID_PRIVATE_KEY', 'BNotAKey'],
  ['VK_APP_ID', '1'],
])('names %s where nobody can tell what %s means, and keeps it to itself', (name, typed) => {
  expect(() => read(name, typed)).toThrow(name)
  expect(() => read(name, typed)).not.toThrow(typed)
})

it('names each line of the file that sets nothing, and reads the others', () => {
  const lines = [
    '# ours',
    'DEM0=off',
    '',
    'SITE_URL: https://club.example',
    'export PORT="4001" # here',
    'HOST',
    'TZ=Europe/Moscow',
  ]
  expect(readFile(lines.join('\r\n'))).toEqual({
    written: { DEM0: 'off', PORT: '4001', TZ: 'Europe/Moscow' },
    faults: [
      'Line 2 of it: Tavrello has no setting DEM0',
      'Line 4 of it is not of the form NAME=value',
      'Line 6 of it is not of the form NAME=value',
    ],
  })
})

it.each(['utf8', 'utf16le'] as const)('reads a file in %s that begins with a mark', (encoding) => {
  expect(readFile(Buffer.from('\uFEFFDEMO=off\r\n', encoding))).toEqual({
    written: { DEMO: 'off' },
    faults: [],
  })
})

it('knows all settings that SERVER.md lists', () => {
  const rows = readFileSync('SERVER.md', 'utf8').match(/^\| `[A-Z].*?(?= \|)/gm) ?? []
  const names = rows.flatMap((row) => row.match(/[A-Z_]+/g) ?? [])
  expect(names).toContain('DEMO')
  expect(names.filter((name) => !isSetting(name))).toEqual([])
})
