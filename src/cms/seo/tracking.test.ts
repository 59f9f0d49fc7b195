/*
 * Pins down the order and the line breaks of the head snippet, and which settings the listing
 * leaves out.
 */
import { expect, it } from 'vitest'
import { valuesOfKeys } from '../../core/forms/key-values.ts'
import { buildTrackingSnippet, listTracking, TRACKING_DEFAULTS, TRACKING_SETTINGS } from './tracking.ts'

/**
 * The switches are on by default, yet they add nothing to the snippet.
 */
const empty = valuesOfKeys(TRACKING_SETTINGS, [], TRACKING_DEFAULTS)

it('puts confirmations before all scripts, and one’s own scripts last', () => {
  expect(buildTrackingSnippet(empty)).toBe('')
  const confirmed = { ...empty, yandex_webmaster_verification: 'a1' }
  expect(buildTrackingSnippet(confirmed)).toBe('<meta name="yandex-verification" content="a1" />\n\n')
  // One's own script is set before the counter here, but still has to come out after it.
  const full = { ...confirmed, custom_head_scripts: '<script></script>', yandex_metrica_id: '5' }
  // The s flag lets a dot match line breaks, as each script spans several lines.
  expect(buildTrackingSnippet(full)).toMatch(
    /^<meta .+\n\n<!-- Yandex.+ym\(5,.+<!-- Custom.+<\/script>\n\n$/s,
  )
})

it('lists what is set, also under names of its own', () => {
  // The switch turned off drops out of the list; the other one shows its default.
  const values = { ...empty, cookie_consent_enabled: 'false', yandex_metrica_id: '5' }
  expect(listTracking(values, [{ key: 'own_counter', value: '7' }])).toBe(
    'yandex_metrica_id: 5\ngdpr_compliant: true\nown_counter: 7',
  )
})
