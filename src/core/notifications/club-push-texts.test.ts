/*
 * Checks the wording of club pushes by filling a default template, or one with a club's own words,
 * and comparing the finished text.
 */
import { expect, it } from 'vitest'
import { type ClubPushEvent, fillTemplate, templateOf } from './club-push-texts.ts'

// The name holds `$&`, which a replacement string would expand to the match; `fillTemplate` passes
// a function, so it stays as written.
it.each<[ClubPushEvent, string]>([
  [
    { event: 'tournament_results', tournamentName: 'Турбо $&', position: 3, totalPlayers: 18 },
    'Вы заняли 3 место из 18 в «Турбо $&»!',
  ],
  [{ event: 'rating_change', ratingBefore: 1450, ratingAfter: 1432 }, '1450 → 1432 (-18 RPS) после «»'],
  [{ event: 'rating_change', ratingBefore: 5, ratingAfter: 5 }, '5 → 5 (+0 RPS) после «»'],
  [{ event: 'tournament_gameday', tournamentName: 'Турбо' }, '«Турбо» начнётся в сегодня. Не пропустите!'],
])('words %j', (event, body) => {
  expect(fillTemplate(templateOf(event.event, null), event).body).toBe(body)
})

it('a club words what it likes, and the rest stays', () => {
  // Only `tournament_results` is worded here, so `rating_change` falls back to its default title.
  const words = { tournament_results_title: 'Ура', tournament_results_body: '{name}' }
  const tell = (event: ClubPushEvent['event']) =>
    fillTemplate(templateOf(event, words), { event, tournamentName: 'Турбо' })
  expect(tell('tournament_results')).toEqual({ title: 'Ура', body: 'Турбо' })
  expect(tell('rating_change').title).toBe('📊 Обновление рейтинга')
})
