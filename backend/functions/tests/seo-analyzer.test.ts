/*
 * Tests how a page is judged for search engines, through a started test backend and by calling the
 * rule functions directly. The first two tests send a page to the seo-analyzer function as a
 * signed-in client: one gets an answer worked out by rules, the other puts a small local server in
 * the place of the connected service. The rest feed readAnswer and the rules with plain values.
 * One backend and one admin client serve the whole run, and the second test changes the
 * environment only after the first has had its answers.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'
import { readAnswer } from '../seo-analyzer.ts'
import { judgePreview, judgeTracking, writeMarkup } from '../shared/seo-rules.ts'

let kit: TestBackend
let admin: TestClient

beforeAll(async () => {
  vi.stubEnv('SEO_ANALYZER_URL', '')
  kit = await startTestBackend()
  admin = await kit.signIn('admin')
})
afterAll(async () => {
  vi.unstubAllEnvs()
  await kit.close()
})

/**
 * A success comes back as the bare data, a failure as its status with the fields of the error's
 * JSON body. No status is added to a success, which is why toEqual can compare it whole.
 */
const ask = async (client: TestClient, body: object) => {
  const { data, error, response } = await client.functions.invoke('seo-analyzer', { body })
  return data ?? { status: response?.status, ...(error && (await response?.json())) }
}

it('judges by rules what a page says by now, and says that it did', async () => {
  const page = { pageSlug: 'about', url: 'https://kortaro.ru/about', content: '', keywords: 'покер клуб' }
  expect(await ask(await kit.signIn('owner'), page)).toMatchObject({ status: 403 })
  // The phrase has 53 characters, so four of them make 212, over the limit of 160, while the
  // title's 57 raise no issue. The text holds «клуб», yet the missing keywords are still reported.
  const stored = await admin.from('cms_seo').upsert(
    {
      page_slug: 'about',
      meta_title: 'Покерные клубы Москвы и всё, что о них стоит знать игроку',
      meta_description: 'Кто открыл клуб, когда играют и как попасть за стол: '.repeat(4),
      og_image: '/card.png',
    },
    { onConflict: 'page_slug' },
  )
  expect(stored.error).toBeNull()
  const answer = await ask(admin, page)
  expect(answer).toMatchObject({
    by_rules: true,
    score: 73,
    analysis: {
      method: expect.stringContaining('не подключён'),
      issues: [
        expect.stringContaining('Description длиннее 160'),
        'В Description нет ключевых запросов',
        'Не указан текст страницы',
      ],
    },
  })
  expect(answer.recommendations.description.length).toBeLessThanOrEqual(160)
  const start = await ask(admin, { ...page, pageSlug: 'home', url: 'https://tavrello.ru' })
  // A word that didn't fit takes its preposition along.
  expect(start.recommendations.title).toMatch(/для покерных клубов$/)
})

it('passes the question on to the connected service, and tells when that fails', async () => {
  const answers = ['{"score":91,"recommendations":{"title":"Клуб"}}', 'no JSON']
  const asked: unknown[] = []
  const service = createServer(async (request, response) => {
    let body = ''
    for await (const part of request) body += part
    asked.push(JSON.parse(body))
    response.end(answers.shift())
  })
  // Port 0 lets the system choose a free one, so the address can be read only once listening has
  // begun.
  await new Promise<void>((ready) => service.listen(0, '127.0.0.1', ready))
  vi.stubEnv('SEO_ANALYZER_URL', `http://127.0.0.1:${(service.address() as AddressInfo).port}`)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const question = { url: 'https://x.ru', content: 'а', pageSlug: 'home', keywords: 'б', competitors: '' }
  expect(await ask(admin, question)).toEqual({ score: 91, recommendations: { title: 'Клуб' } })
  expect(asked).toEqual([question])
  // The second answer in the queue isn't JSON and becomes a 502.
  expect(await ask(admin, question)).toMatchObject({
    status: 502,
    error: expect.stringContaining('не ответил'),
  })
  service.close()
})

it('leaves out of an answer what no screen could show', () => {
  // Each value of the wrong type is dropped alone, and its neighbours stay.
  expect(
    readAnswer({
      score: 'high',
      analysis: { issues: 'none', suggestions: ['Короче'], tone: 'calm' },
      recommendations: { title: 5, keywords: 'покер', schema: 'none', links: ['/rating'] },
    }),
  ).toEqual({
    analysis: { suggestions: ['Короче'], tone: 'calm' },
    recommendations: { keywords: 'покер', links: ['/rating'] },
  })
})

it('advises on previews and ids only where something is wrong', () => {
  const preview = {
    metaTitle: 'Я'.repeat(61),
    metaDescription: 'Клуб',
    ogImage: '/a.png',
    canonicalUrl: 'about',
  }
  expect(Object.keys(judgePreview(JSON.stringify(preview)).recommendations ?? {})).toEqual([
    'Meta Title',
    'Canonical URL',
  ])
  const settings = 'Analyze tracking setup: google_analytics_id: UA-1\nyandex_webmaster_verification: a1'
  expect(judgeTracking(settings).recommendations).toEqual({
    'Google Analytics 4': expect.stringContaining('«UA-1»'),
  })
})

it('writes markup out of what was typed, without empty members', () => {
  // JSON.parse makes __proto__ an own member here; copied by plain assignment it would reach a
  // prototype, which the last line checks on a fresh object.
  const typed = '{"name":"Кубок","offers":{"price":"5000"},"__proto__":{"logo":"x"}}'
  const content = `Generate schema markup for X with the following data: ${typed}. Return only valid JSON.`
  expect(writeMarkup('schema_event', content).recommendations?.schema).toMatchObject({
    '@type': 'SportsEvent',
    name: 'Кубок',
    offers: { '@type': 'Offer', price: '5000', priceCurrency: 'RUB' },
  })
  expect(writeMarkup('schema_event', content).recommendations?.schema).not.toHaveProperty('location')
  expect({}).not.toHaveProperty('logo')
})
