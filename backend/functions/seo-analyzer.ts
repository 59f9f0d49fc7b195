/*
 * Answers an administrator who wants a page's SEO analysed. The request is narrowed to five text
 * fields and then takes one of two ways. With SEO_ANALYZER_URL set, it goes to that service, and
 * readAnswer filters what comes back. Without it, judgeByRules picks a rule by pageSlug and the
 * reply is marked by_rules; an ordinary page is judged against its stored head and texts, which
 * readPage collects.
 */
import type { SeoAnalyzerReply, SeoAnalyzerRequest } from '../../src/cms/seo/analysis.ts'
import { composePageHead } from '../../src/core/seo/page-head.ts'
import { findSitePage } from '../../src/core/seo/pages.ts'
import { PLATFORM_ADDRESS } from '../../src/core/site/settings.ts'
import { getSiteMode } from '../../src/core/site/site-mode.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { type Client, visitorClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { postToService } from './shared/outside.ts'
import { learnPlatform } from './shared/platform.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'
import { judgePage, judgePreview, judgeTracking, NO_SERVICE, writeMarkup } from './shared/seo-rules.ts'

const LONGEST_ANSWER_MS = 45_000
const LONGEST_CONTENT = 50_000

/**
 * Judges how a page presents itself to searches and messengers. It opens no address that it is told: a service does,
 * if one is connected, and the rules take the page's text as the administrator sends it.
 */
async function seoAnalyzer(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  // A refusal comes back as a ready Response, so it is passed on before the body is read.
  if (caller instanceof Response) return caller
  const body = await readJson(request)
  const asked: SeoAnalyzerRequest = {
    url: text(body.url),
    content: text(body.content, LONGEST_CONTENT),
    pageSlug: text(body.pageSlug),
    keywords: text(body.keywords),
    competitors: text(body.competitors),
  }
  const service = process.env.SEO_ANALYZER_URL
  // This stands outside the try: a failure of the rules or of the database is not reported as a
  // silent service, but goes on to the wrapper from once.
  if (!service) return reply({ ...(await judgeByRules(asked)), by_rules: true } satisfies SeoAnalyzerReply)
  try {
    // The await matters: without it a rejected promise would leave the function past this catch,
    // and the caller would get no 502.
    return reply(await askService(service, asked))
  } catch (error) {
    console.warn('[SEO] the service gave no answer:', error)
    return refuse(502, 'Сервис анализа не ответил. Попробуйте позже')
  }
}

export default once(seoAnalyzer)

async function askService(service: string, asked: SeoAnalyzerRequest): Promise<SeoAnalyzerReply> {
  const answer = await postToService(new URL(service), {
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(asked),
    limitMs: LONGEST_ANSWER_MS,
  })
  // The rest of the address may hold a secret.
  if (!answer.ok) throw new Error(`${new URL(service).host} answered ${answer.status}`)
  // A body that is not JSON rejects here and ends in the same 502 as a timeout or a bad status.
  return readAnswer(await answer.json())
}

const isText = (value: unknown) => typeof value === 'string'
/**
 * An empty list passes, since every holds for no elements.
 */
const isList = (value: unknown) => Array.isArray(value) && value.every(isText)
const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The forms that screens rely on. */
const FORMS = new Map<string, (value: unknown) => boolean>([
  ...['issues', 'suggestions', 'content_recommendations'].map((name) => [name, isList] as const),
  ...['title', 'description', 'h1', 'keywords'].map((name) => [name, isText] as const),
  ['schema', isObject],
])

/**
 * A name without an entry in FORMS yields undefined, which ?? turns into true, so it stays; a
 * failed check yields false, which ?? leaves alone. Of { title: 5, issues: ['a'], rating: 7 } only
 * title is dropped.
 */
const readMembers = (members: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(members).filter(([name, value]) => FORMS.get(name)?.(value) ?? true))

/** A member of another form than the screens know is left out, whatever else the service says passes. */
export function readAnswer(answer: unknown): SeoAnalyzerReply {
  if (!isObject(answer)) throw new Error('The answer is no object')
  const { score, analysis, recommendations } = answer
  // Spreading false adds nothing, so a member of the wrong type is simply absent. The two analysis
  // lines exclude each other: it is kept whole as text, or filtered as an object.
  return {
    ...(typeof score === 'number' && { score }),
    ...(typeof analysis === 'string' && { analysis }),
    ...(isObject(analysis) && { analysis: readMembers(analysis) }),
    ...(isObject(recommendations) && { recommendations: readMembers(recommendations) }),
  }
}

async function judgeByRules(asked: SeoAnalyzerRequest): Promise<SeoAnalyzerReply> {
  const { pageSlug, content } = asked
  if (pageSlug === 'preview_analysis') return judgePreview(content)
  if (pageSlug === 'tracking_analysis') return judgeTracking(content)
  // Whoever asks has templates of his own.
  if (pageSlug === 'yandex_optimization') return { analysis: NO_SERVICE }
  if (pageSlug.startsWith('schema_')) return writeMarkup(pageSlug, content)
  // Only this last case reads the database, and it does so as a visitor, so that hidden rows don't
  // count as public.
  return judgePage(asked, await readPage(asked, visitorClient()))
}

/** What visitors and search engines are told of a page by now. */
async function readPage({ url, pageSlug }: SeoAnalyzerRequest, client: Client) {
  // Text that doesn't parse as a URL, such as a bare path, is judged as if it stood at the
  // platform's own address.
  const address = URL.canParse(url) ? new URL(url) : new URL(PLATFORM_ADDRESS)
  const mode = getSiteMode(address)
  await learnPlatform()
  const [head, texts] = await Promise.all([
    unwrap(client.from('cms_seo').select('*').eq('page_slug', pageSlug).maybeSingle()),
    unwrap(
      client
        .from('cms_content')
        .select('content_key, content_value')
        .eq('page_slug', pageSlug)
        .like('content_key', 'seo_%'),
    ),
  ])
  const page = findSitePage(mode, 'slug', pageSlug)
  return {
    page,
    stored: head,
    head: composePageHead({
      mode,
      address: address.href,
      isFindable: true,
      stored: head,
      texts: Object.fromEntries(
        texts.map(({ content_key, content_value }) => [content_key, content_value ?? '']),
      ),
      page,
    }),
  }
}
