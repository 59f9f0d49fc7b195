/*
 * Checks that autofill keeps typed words and that the markup picks its fallbacks, using plain
 * objects and no backend.
 */
import { expect, it } from 'vitest'
import { findClubAddress } from '@/club/club-address.ts'
import { autofillClubSeo, DEFAULT_CLUB_SEO, generateClubSchemaMarkup } from './texts.ts'

/**
 * Without a logo, autofill has no picture to offer, so og_image is expected to stay ''.
 */
const club = { name: 'Туз', logo_url: null, subdomain: 'ace', custom_domain: null }

it('only empty fields are filled', () => {
  const typed = { ...DEFAULT_CLUB_SEO, og_title: 'Наш клуб', favicon_url: '' }
  expect(autofillClubSeo(typed, club)).toMatchObject({
    meta_title: 'Туз — Покерный клуб',
    og_title: 'Наш клуб',
    og_image: '',
    favicon_url: '',
    schema_markup: null,
  })
})

it('the markup takes the next best picture and text, and the address the club is known by', () => {
  const values = { ...DEFAULT_CLUB_SEO, og_image: '/card.png', og_description: 'Играем' }
  // Stands in for the browser's location. The custom domain wins over the subdomain 'ace'; with
  // neither of them there is no address, and the markup's url is ''.
  const here = { hostname: 'tavrello.ru', port: '' }
  const own = { ...club, custom_domain: 'ace.ru' }
  expect(findClubAddress(own, here)).toBe('https://ace.ru')
  expect(generateClubSchemaMarkup(values, { ...club, subdomain: null }, here)).toMatchObject({
    url: '',
    logo: '/card.png',
    description: 'Играем',
  })
})
