/*
 * Checks the words, the prize points and the file name made from a result, with a bare card and a
 * full one.
 */
import { expect, test } from 'vitest'
import { describeCard, describeForSharing, getPictureName, getPrizeRps } from './card.ts'

test('the card in words says what is known, and nothing else', () => {
  const card = { playerName: 'Анна Вербицкая', position: 2, eloRating: 1310 }
  // The last line, with the platform's name, is cut off; the blank line before it stays.
  expect(describeCard(card, 'https://tavrello.ru').split('\n').slice(0, -1)).toEqual([
    '🥈 Анна Вербицкая',
    'Позиция: 2',
    'ELO: 1310',
    '',
  ])
  const whole = {
    ...card,
    totalPlayers: 40,
    eloChange: -12,
    tournamentName: 'Ночной',
    clubName: 'Полночь',
    prizeRps: 90,
  }
  // Here the medal line and the blank one go too.
  expect(describeCard(whole, 'https://tavrello.ru').split('\n').slice(1, -2)).toEqual([
    'Позиция: 2/40',
    'ELO: 1310 (-12)',
    'Турнир: Ночной',
    'Клуб: Полночь',
    'Приз: 90 RPS',
  ])
  expect(describeForSharing(whole)).toEqual({
    title: 'Анна Вербицкая — 🥈 2 место',
    text: 'Анна Вербицкая занял 2 место в Ночной | ELO: 1310',
  })
  expect(getPictureName('Анна Вербицкая')).toBe('poker-result-Анна_Вербицкая.png')
  // 905 roubles make 90 points, rounded down; nothing won gives undefined.
  expect([getPrizeRps(null), getPrizeRps(0), getPrizeRps(905)]).toEqual([undefined, undefined, 90])
})
