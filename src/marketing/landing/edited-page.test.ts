/*
 * Checks that leaveOutSamples drops both sets of samples and keeps the one text that differs.
 */
import { expect, it } from 'vitest'
import { ownTexts } from '@/core/site/edited-page.ts'
import { nameSites } from '@/core/site/platform-name.ts'
import { HOME_BEGINNING, HOME_PAGE, leaveOutSamples } from './edited-page.ts'

it('shows what editors have written, and no sample, also when the platform has been named meanwhile', () => {
  for (const name of ['', 'Ночь']) {
    // Both sets were composed at import, so they keep the name of that moment.
    nameSites(() => name)
    for (const samples of [ownTexts(HOME_PAGE), HOME_BEGINNING])
      expect(leaveOutSamples({ ...samples, hero_cta_text: 'Начать' })).toEqual({ hero_cta_text: 'Начать' })
  }
})
